import type { MessageRecord } from '../../records';
import { state } from '../state';
import { privateArrivals, provenEnds, publicEdge } from './history-revision';
import { type ChatEnd, hasMovedOn, type HistoryWindow, lastPublicSeq } from './window-rules';

/** To be noted before the server is asked for messages. */
export const historyRaceSnapshot = (chatId: string): ChatEnd => ({
  publicHead: state().chats[chatId]?.last_seq ?? 0,
  privateArrival: privateArrivals.get(chatId),
});

/** For an answer that says that nothing newer exists: whether that is still true. */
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

/** A window just read. `raced`: it reached the live end, which has moved on; the next page brings the rest. */
export function checkRace(
  chatId: string,
  before: ChatEnd,
  window: HistoryWindow,
): { window: HistoryWindow; raced: boolean } {
  provenEnds.delete(chatId);
  const raced = !window.hasNewer && liveEdgeRaced(chatId, before, window.messages);
  return raced ? { window: { ...window, hasNewer: true }, raced } : { window, raced };
}
