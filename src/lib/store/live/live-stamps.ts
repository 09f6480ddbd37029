import { sessionMap } from '../session/session-memory';

/** What live events, or the user's own messages, change of a chat. "newest": only the number of its newest message. */
export type LivePart = 'preview' | 'newest' | 'room' | 'support';

/**
 * Each such change gets a number, so that an answer requested before the change is known to be older than it.
 */
const stamps = sessionMap<string, Partial<Record<LivePart, number>>>();
let counter = 0;

export function stampChange(chatId: string, part: LivePart): void {
  counter += 1;
  stamps.set(chatId, { ...stamps.get(chatId), [part]: counter });
}

/** To be noted before a chat record is requested. */
export const stampNow = (): number => counter;

export const changedSince = (chatId: string, part: LivePart, stamp: number): boolean =>
  (stamps.get(chatId)?.[part] ?? 0) > stamp;

export const newestChangedSince = (chatId: string, stamp: number): boolean =>
  changedSince(chatId, 'preview', stamp) || changedSince(chatId, 'newest', stamp);

export const forgetStamps = (chatId: string): void => {
  stamps.delete(chatId);
};
