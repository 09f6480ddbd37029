import { kvGet, kvSet } from '../../db';
import type { HistoryPageRecord } from '../../records';
import { liveEvents } from '../live/live-events';
import { notifyHistoryReset, notifyMessageUpdates } from '../live/message-updates';
import { state } from '../state';
import { commitWindow } from './commit-window';
import { cachePublicHistory, writeHistoryCache } from './history-cache';
import { fromServer, historyPage, type HistoryQuery, isFullPage } from './history-page';
import { checkRace, historyRaceSnapshot } from './history-race';
import { mergeMessages } from './window-merge';
import type { Check } from './window-request';
import { type HistoryWindow, trimChatWindow } from './window-rules';

/** One call that works on the open chat's window. */
export interface PagingRun {
  chatId: string;
  /** Whether session, membership, history and window are unchanged since the start. */
  isCurrent: Check;
  /** Like `isCurrent`, but the window must also still hold the message the run started from. */
  isActive: Check;
  /** New messages arrived meanwhile; the next newer page has them. */
  missesNewer: boolean;
}

const cursorKey = (chatId: string) => `history-cursor:${chatId}`;

/** The position in the chat's change feed up to which all changes are applied; '' at first. */
export const changeCursor = (chatId: string): string => kvGet<string>(cursorKey(chatId)) ?? '';

/** Extends a window by a page at an end where the held one reaches further; null if it doesn't. */
async function grownToHeld(chatId: string, window: HistoryWindow): Promise<HistoryWindow | null> {
  const { messages, hasOlder, hasNewer } = window;
  const held = (state().msgs[chatId] ?? []).filter((message) => message.seq != null);
  const [first, last] = [messages[0], messages.at(-1)];
  if (!first || !last) return null;
  if (hasOlder && held.some((message) => message.created_at < first.created_at)) {
    const page = await historyPage(chatId, { before: first.seq! });
    if (page.messages.length === 0) return null;
    const { hasOlder: more } = fromServer(page);
    return { messages: [...page.messages, ...messages], hasOlder: more, hasNewer };
  }
  if (hasNewer && held.some((message) => message.created_at > last.created_at)) {
    const page = await historyPage(chatId, { after: last.seq! });
    if (page.messages.length === 0) return null;
    const more = page.has_newer ?? isFullPage(page);
    return { messages: [...messages, ...page.messages], hasOlder, hasNewer: more };
  }
  return null;
}

/**
 * Loads pages until the window covers the held one, within its limit, so that no row vanishes while
 * the user reads it.
 */
async function coveringHeld(chatId: string, start: HistoryWindow): Promise<HistoryWindow> {
  let window = start;
  for (;;) {
    const grown = await grownToHeld(chatId, window);
    if (!grown || trimChatWindow(grown.messages, true).trimmed) return window;
    window = grown;
  }
}

/** Loads the window again in place, without moving the list. Null if the answer is unusable. */
export async function rereadWindow(
  run: PagingRun,
  isUsable: (page: HistoryPageRecord) => boolean,
  query: HistoryQuery = {},
): Promise<HistoryPageRecord | null> {
  const { chatId } = run;
  const before = historyRaceSnapshot(chatId);
  const anchor = state().windowAnchor[chatId] ?? undefined;
  const page = await historyPage(chatId, { around: anchor, ...query });
  if (!isUsable(page)) return null;
  const covering = await coveringHeld(chatId, fromServer(page, anchor !== undefined));
  liveEvents.flush();
  if (!isUsable(page)) return null;
  const { window, raced } = checkRace(chatId, before, covering);
  run.missesNewer ||= raced;
  commitWindow(chatId, window, null, { pins: page.pins, preservePosition: true, raced });
  return page;
}

/**
 * Starts the change feed anew. The changes until now are unknown, so the window is loaded again and
 * replaces the stored history.
 */
export async function restartFeed(run: PagingRun): Promise<void> {
  const { chatId, isCurrent } = run;
  const isUsable = ({ change_cursor, change_reset }: HistoryPageRecord) =>
    isCurrent() && typeof change_cursor === 'string' && !change_reset;
  const page = await rereadWindow(run, isUsable, { change_cursor: '' });
  const { chats, msgs } = state();
  const chat = chats[chatId];
  if (!page || !chat) return;
  cachePublicHistory(chat, [], page.has_private);
  await writeHistoryCache(chatId, msgs[chatId] ?? [], 'replace', isCurrent);
  if (!isCurrent()) return;
  kvSet(cursorKey(chatId), page.change_cursor);
  notifyHistoryReset(chatId);
}

/**
 * Applies the changes of a page and all that follow. The cursor moves only once the changes before
 * it are on disk, so that none is skipped.
 */
export async function applyChanges(
  run: PagingRun,
  firstPage: HistoryPageRecord,
  place: HistoryQuery,
): Promise<void> {
  const { chatId, isCurrent } = run;
  let page = firstPage;
  while (isCurrent()) {
    if (page.change_reset) return restartFeed(run);
    const { changed = [], change_cursor: cursor } = page;
    if (typeof cursor !== 'string') return;
    mergeMessages(chatId, changed);
    notifyMessageUpdates(chatId, changed);
    await writeHistoryCache(chatId, changed, 'update', isCurrent);
    if (!isCurrent() || cursor === changeCursor(chatId)) return;
    kvSet(cursorKey(chatId), cursor);
    if (!page.change_has_more) return;
    page = await historyPage(chatId, { ...place, change_cursor: cursor });
    liveEvents.flush();
  }
}
