import { useEffect, useRef } from 'react';
import { usePrefs } from '@/lib/prefs';
import type { MessageRecord } from '@/lib/records';
import { canSave, saveToPhone } from '@/lib/share';

/** Saves each photo of others to the gallery when it comes to the front, if the user wants that. */
export function useAutoSave(
  message: MessageRecord | null,
  isLocked: boolean,
  myId: string | undefined,
): void {
  const isOn = usePrefs(({ autoSave }) => autoSave);
  const saved = useRef(new Set<string>());
  useEffect(() => {
    if (!isOn || !myId || message?.kind !== 'image' || !canSave(message, isLocked)) return;
    if (message.sender.id === myId || saved.current.has(message.id)) return;
    saved.current.add(message.id);
    saveToPhone(message).catch(() => undefined); // not started by a press, so no notice
  }, [isOn, message, isLocked, myId]);
}
