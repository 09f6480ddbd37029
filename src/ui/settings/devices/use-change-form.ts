import { useState } from 'react';
import { ask } from '@/lib/ask';
import type { DeviceClass } from '@/lib/records';
import { useChange } from '../../kit';

export interface ChangeForm {
  /** Whose change is being written; one at a time. */
  deviceClass: DeviceClass | null;
  reason: string;
  isSending: boolean;
  open: (deviceClass: DeviceClass) => void;
  close: () => void;
  write: (reason: string) => void;
  send: () => void;
}

/** A wish whose answer was lost is under review all the same, and another one is refused then. */
async function askForChange(wish: { device_class: DeviceClass; reason: string }): Promise<void> {
  try {
    await ask('POST /me/device-changes', { body: wish });
  } catch (error) {
    const now = await ask('GET /me/device-links').catch(() => null);
    if (!now?.changes.some((change) => change.device_class === wish.device_class)) throw error;
  }
}

/** Staff decide whether a device may be changed, and want to know why. */
export function useChangeForm(onSent: () => void): ChangeForm {
  const [form, setForm] = useState<{ deviceClass: DeviceClass | null; reason: string }>(CLOSED);
  const [isSending, change] = useChange();
  const { deviceClass, reason } = form;
  return {
    ...form,
    isSending,
    open: (next) => setForm({ deviceClass: next, reason: '' }),
    close: () => setForm(CLOSED),
    write: (text) => setForm({ deviceClass, reason: text }),
    send: () => {
      if (deviceClass === null) return;
      void change(() => askForChange({ device_class: deviceClass, reason: reason.trim() }), {
        done: () => {
          setForm(CLOSED);
          onSent();
        },
      });
    },
  };
}

const CLOSED = { deviceClass: null, reason: '' };
