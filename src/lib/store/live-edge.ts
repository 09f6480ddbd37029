import type { HistoryPageRecord, MessageRecord } from '../records';
import { fromServer } from './history-page';
import { privateArrivals, publicEdge } from './history-revision';
import { state } from './state';
import { hasMovedOn, type HistoryWindow, lastPublicSeq, type LiveEdge } from './window-rules';

/** To be noted before the server is asked for messages. */
export const historyRaceSnapshot = (chatId: string): LiveEdge => ({
  publicHead: state().chats[chatId]?.last_seq ?? 0,
  privateArrival: privateArrivals.get(chatId),
});

/** For an answer that says that nothing newer exists: whether that is still true. */
export function liveEdgeRaced(
  chatId: string,
  before: LiveEdge,
  page: readonly MessageRecord[],
  existing: readonly MessageRecord[] = [],
): boolean {
  if (hasMovedOn(before, historyRaceSnapshot(chatId), page, existing)) return true;
  publicEdge.set(chatId, Math.max(before.publicHead, lastPublicSeq(page), lastPublicSeq(existing)));
  return false;
}

/** An answer as a window. `raced`: newer messages arrived meanwhile; the next page brings them. */
export function windowFromPage(
  chatId: string,
  before: LiveEdge,
  page: HistoryPageRecord,
  aroundAnchor: boolean,
): { window: HistoryWindow; raced: boolean } {
  const window = fromServer(page, aroundAnchor);
  const raced = !window.hasNewer && liveEdgeRaced(chatId, before, page.messages);
  return { window: { ...window, hasNewer: window.hasNewer || raced }, raced };
}
