import { sessionMap } from '../session/session-memory';

/** Parts of a chat that live events or own messages change. "newest": only its `last_seq`. */
export type LivePart = 'preview' | 'newest' | 'room' | 'support';

/** The number of the latest change to each part, to recognise answers requested before it. */
const stamps = sessionMap<string, Partial<Record<LivePart, number>>>();
let counter = 0;

export function stampChange(chatId: string, part: LivePart): void {
  counter += 1;
  stamps.set(chatId, { ...stamps.get(chatId), [part]: counter });
}

/** Read it before requesting a chat record. */
export const stampNow = (): number => counter;

export const changedSince = (chatId: string, part: LivePart, stamp: number): boolean =>
  (stamps.get(chatId)?.[part] ?? 0) > stamp;

export const newestChangedSince = (chatId: string, stamp: number): boolean =>
  changedSince(chatId, 'preview', stamp) || changedSince(chatId, 'newest', stamp);

export const forgetStamps = (chatId: string): void => {
  stamps.delete(chatId);
};
