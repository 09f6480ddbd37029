import { isPrivateMessage, timelineOrder } from '../../private-messages';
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
 * Adds the public messages that have joined the held window since the request, so that they stay on
 * screen. Not beside private ones: those have no number that shows whether one is missing.
 */
function withArrivals(chatId: string, before: ChatEnd, window: HistoryWindow): HistoryWindow {
  const { messages, hasNewer } = window;
  if (hasNewer || provenEnds.has(chatId)) return window;
  const last = messages.at(-1);
  const beyond = (state().msgs[chatId] ?? []).filter(
    (message) => message.seq !== null && (!last || timelineOrder(message, last) > 0),
  );
  const known = Math.max(before.publicHead, lastPublicSeq(messages));
  const arrived = beyond.filter(({ seq }) => seq! > known);
  if (arrived.length === 0 || beyond.some(isPrivateMessage)) return window;
  return { ...window, messages: [...messages, ...arrived] };
}

/**
 * Checks a window just loaded. `raced`: it reached the newest message, but more have arrived since;
 * the next page has them.
 */
export function checkRace(
  chatId: string,
  before: ChatEnd,
  loaded: HistoryWindow,
): { window: HistoryWindow; raced: boolean } {
  const window = withArrivals(chatId, before, loaded);
  provenEnds.delete(chatId);
  const raced = !window.hasNewer && liveEdgeRaced(chatId, before, window.messages);
  return raced ? { window: { ...window, hasNewer: true }, raced } : { window, raced };
}
