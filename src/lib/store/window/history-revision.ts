import type { MessageRecord } from '../../records';
import { sessionMap } from '../session/session-memory';

interface WarmWindow {
  /** Where the chat would have been opened; absent at the bottom. */
  seq: number | undefined;
  lastSeq: number;
  /** The place in the change feed up to which the messages were up to date. */
  cursor: string;
  messages: MessageRecord[];
}

/** Stored messages of the chats opened most, read before anybody asks. */
export const warmWindows = sessionMap<string, WarmWindow>();

const revisions = sessionMap<string, number>();

/**
 * Counts how often a chat's known history became invalid (cleared, purged, hidden). Whatever began under one
 * revision drops its result under another.
 */
export const revision = (chatId: string): number => revisions.get(chatId) ?? 0;

export function invalidateHistory(chatId: string): void {
  revisions.set(chatId, revision(chatId) + 1);
  warmWindows.delete(chatId);
  liveBuffer.delete(chatId);
}

/** Changes that arrive while the open chat has no window yet, by `seq`. */
export const liveBuffer = sessionMap<string, Map<number, MessageRecord>>();

/** The highest public `seq` known to follow the window's newest end without a gap. */
export const publicEdge = sessionMap<string, number>();

/**
 * For windows that an own message has joined while nobody listened: the last message before it. Private messages
 * may be missing in between, which no number tells; the next page begins here.
 */
export const provenEnds = sessionMap<string, number>();

/** The last private message that arrived live. */
export const privateArrivals = sessionMap<string, MessageRecord>();
