import { setPrefs, usePrefs } from '@/lib/prefs';

/** The people whose messages the user doesn't see in a chat, on this device. */
export const setHiddenSenders = (chatId: string, senders: readonly string[]): void =>
  setPrefs({ hiddenSenders: { ...usePrefs.getState().hiddenSenders, [chatId]: [...senders] } });

export function hideSender(chatId: string, senderId: string): void {
  const hidden = new Set(usePrefs.getState().hiddenSenders[chatId]);
  setHiddenSenders(chatId, [...hidden.add(senderId)]);
}
