import { useState } from 'react';
import { once } from '@/lib/doubt';
import type { DeviceClass } from '@/lib/records';
import { useChange } from '../../kit';
import { loadDevices } from './load-devices';

export interface ChangeForm {
  /** The class whose form is open; one at a time. */
  deviceClass: DeviceClass | null;
  reason: string;
  isSending: boolean;
  open: (deviceClass: DeviceClass) => void;
  close: () => void;
  write: (reason: string) => void;
  send: () => void;
}

/** The server reviews one request for each class at a time. */
const askForChange = (wish: { device_class: DeviceClass; reason: string }) =>
  once(
    'POST /me/device-changes',
    { body: wish },
    {
      about: `change ${wish.device_class}`,
      before: loadDevices,
      made: async (before) => {
        const isAsked = ({ changes }: typeof before) =>
          changes.some((one) => one.device_class === wish.device_class);
        return (!isAsked(before) && isAsked(await loadDevices())) || null;
      },
    },
  );

/** The form that asks the staff to allow a change of a device, with a reason. */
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
