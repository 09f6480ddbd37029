import type { MessageRecord } from '../../records';
import { sessionMap } from '../session/session-memory';

interface WarmWindow {
  /** Where the chat would have been opened; absent at the bottom. */
  seq: number | undefined;
  lastSeq: number;
  /** The position in the change feed that the messages reflect. */
  cursor: string;
  messages: MessageRecord[];
}

/** Stored messages of the most opened chats, loaded ahead. */
export const warmWindows = sessionMap<string, WarmWindow>();

const revisions = sessionMap<string, number>();

/**
 * Counts how often a chat's known history became invalid (cleared, purged, hidden). Work begun
 * under an earlier revision drops its result.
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
 * For windows that got an own message while no socket was open: the last message before it. Private
 * messages may be missing in between, which `seq` doesn't show; the next page begins here.
 */
export const provenEnds = sessionMap<string, number>();

/** The last private message that arrived live. */
export const privateArrivals = sessionMap<string, MessageRecord>();
