import type { MessageRecord } from '../records';
import type { SignOutReason } from './state';

/** Events that let one part of the store reach another that it can't import without a cycle. */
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

/** The user may no longer see a chat's history, or only the messages that `isKept` accepts. */
export const historyPurged =
  notice<[chatId: string, isKept: ((message: MessageRecord) => boolean) | null]>();

/** The open chat's window shows outdated messages. */
export const windowOutdated = notice<[chatId: string]>();

/** Messages are missing between the open chat's window and those that have just arrived. */
export const messagesMissing = notice<[chatId: string]>();

/** The chat list must be fetched again. */
export const chatListOutdated = notice();

/** The chat list has been synced, so the server can be reached. */
export const synced = notice();

/** The account socket is open. It doesn't report what happened before. */
export const listening = notice();

/** The server has ended the session. */
export const sessionRevoked = notice<[reason: SignOutReason]>();
