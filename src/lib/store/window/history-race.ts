import type { MessageRecord } from '../../records';
import { state } from '../state';
import { privateArrivals, provenEnds, publicEdge } from './history-revision';
import { type ChatEnd, hasMovedOn, type HistoryWindow, lastPublicSeq } from './window-rules';

/** Call it before requesting messages. */
export const historyRaceSnapshot = (chatId: string): ChatEnd => ({
  publicHead: state().chats[chatId]?.last_seq ?? 0,
  privateArrival: privateArrivals.get(chatId),
});

/** For an answer without newer messages: whether some have arrived since the request. */
export function liveEdgeRaced(
  chatId: string,
  before: ChatEnd,
  page: readonly MessageRecord[],
  existing: readonly MessageRecord[] = [],
): boolean {
  if (hasMovedOn(before, historyRaceSnapshot(chatId), page, existing)) return true;
  publicEdge.set(chatId, Math.max(before.publicHead, lastPublicSeq(page), lastPublicSeq(existing)));
  return false;
}

/**
 * Checks a window just loaded. `raced`: it reached the newest message, but more have arrived since;
 * the next page has them.
 */
export function checkRace(
  chatId: string,
  before: ChatEnd,
  window: HistoryWindow,
): { window: HistoryWindow; raced: boolean } {
  provenEnds.delete(chatId);
  const raced = !window.hasNewer && liveEdgeRaced(chatId, before, window.messages);
  return raced ? { window: { ...window, hasNewer: true }, raced } : { window, raced };
}
