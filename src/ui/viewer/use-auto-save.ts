import { useEffect, useRef } from 'react';
import { usePrefs } from '@/lib/prefs';
import type { MessageRecord } from '@/lib/records';
import { canSave, saveToPhone } from '@/lib/share';

/** Where the user wants it so, the photos of others go to the gallery as they come in front, each once. */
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
    saveToPhone(message).catch(() => undefined); // nobody has asked for it just now
  }, [isOn, message, isLocked, myId]);
}
