import type { MessageRecord } from '../records';
import type { SignOutReason } from './state';

/**
 * What parts of the store tell others that they don't know. Calls go one way, from what decides to what keeps; this
 * is the way back.
 */
interface Notice<News extends unknown[]> {
  tell: (...news: News) => void;
  hear: (listener: (...news: News) => void) => void;
}

function notice<News extends unknown[] = []>(): Notice<News> {
  const listeners: ((...news: News) => void)[] = [];
  return {
    tell: (...news) => listeners.forEach((listener) => listener(...news)),
    hear: (listener) => void listeners.push(listener),
  };
}

/** The user may no longer see a chat's history: nothing of it, or only what `isKept` accepts. */
export const historyPurged =
  notice<[chatId: string, isKept: ((message: MessageRecord) => boolean) | null]>();

/** What the open chat's window shows is no longer so. */
export const windowOutdated = notice<[chatId: string]>();

/** Between the open chat's window and what has just arrived, messages are missing. */
export const messagesMissing = notice<[chatId: string]>();

/** Only the server can tell what has become of the chat list. */
export const chatListOutdated = notice();

/** The chat list is in step with the server, which can be reached. */
export const synced = notice();

/** The account socket listens from now on, not to what happened before. */
export const listening = notice();

/** The server has ended the session. */
export const sessionRevoked = notice<[reason: SignOutReason]>();
