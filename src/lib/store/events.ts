import type { MessageRecord } from '../records';
import type { SignOutReason } from './state';

/** Lets one part of the store call another that it can't import without a cycle. */
interface StoreEvent<Details extends unknown[]> {
  emit: (...details: Details) => void;
  on: (listener: (...details: Details) => void) => void;
}

function event<Details extends unknown[] = []>(): StoreEvent<Details> {
  const listeners: ((...details: Details) => void)[] = [];
  return {
    emit: (...details) => listeners.forEach((listener) => listener(...details)),
    on: (listener) => void listeners.push(listener),
  };
}

/** The user may no longer see a chat's history, or only the messages that `isKept` accepts. */
export const historyPurged =
  event<[chatId: string, isKept: ((message: MessageRecord) => boolean) | null]>();

/** The open chat's window shows outdated messages. */
export const windowOutdated = event<[chatId: string]>();

/** Messages are missing between the open chat's window and those that have just arrived. */
export const messagesMissing = event<[chatId: string]>();

/** The chat list must be fetched again. */
export const chatListOutdated = event();

/** The chat list has been synced, so the server can be reached. */
export const synced = event();

/** The account socket is open. It doesn't report what happened before. */
export const hubOpened = event();

/** The server has ended the session. */
export const sessionRevoked = event<[reason: SignOutReason]>();
