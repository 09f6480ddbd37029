import { kvGet, kvSet } from '../db';
import type { HistoryPageRecord } from '../records';
import { commitWindow } from './commit-window';
import { cachePublicHistory, writeHistoryCache } from './history-cache';
import { historyPage, type HistoryQuery } from './history-page';
import { historyRaceSnapshot, windowFromPage } from './live-edge';
import { liveEvents } from './live-events';
import { notifyHistoryReset, notifyMessageUpdates } from './message-updates';
import { state } from './state';
import { mergeMessages } from './window-merge';
import type { Check } from './window-request';

/** One call that works on the open chat's window. */
export interface PagingRun {
  chatId: string;
  /** Session, membership, history and window are still those it began with. */
  isCurrent: Check;
  /** And the window still reaches the place it began at. */
  isActive: Check;
  /** Messages arrived meanwhile that only the next newer page brings. */
  missesNewer: boolean;
}

const cursorKey = (chatId: string) => `history-cursor:${chatId}`;

/** The place in the chat's change feed up to which everything is applied; empty when there is none yet. */
export const changeCursor = (chatId: string): string => kvGet<string>(cursorKey(chatId)) ?? '';

/** Reads the window again where it stands, without moving the list. Null when the answer is of no use. */
export async function rereadWindow(
  run: PagingRun,
  isUsable: (page: HistoryPageRecord) => boolean,
  query: HistoryQuery = {},
): Promise<HistoryPageRecord | null> {
  const { chatId } = run;
  const before = historyRaceSnapshot(chatId);
  const anchor = state().windowAnchor[chatId] ?? undefined;
  const page = await historyPage(chatId, { around: anchor, ...query });
  liveEvents.flush();
  if (!isUsable(page)) return null;
  const { window, raced } = windowFromPage(chatId, before, page, anchor !== undefined);
  run.missesNewer ||= raced;
  commitWindow(chatId, window, null, { pins: page.pins, preservePosition: true });
  return page;
}

/**
 * Starts over with the feed: what changed can't be told, so the window is read again and takes the place of the
 * stored history.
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
 * Applies the changes that came with a page, and all that follow. The cursor moves only when the changes before
 * it are on disk, so that none is ever skipped.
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
