import { dateNow } from '@/platform/time';
import { getToken } from '../../api';
import { kvGet, kvSet, loadAfter, loadBefore } from '../../db';
import { isPrivateSequence } from '../../private-messages';
import type { ChatRecord, HistoryPageRecord, MessageRecord } from '../../records';
import { forgetDeniedChat } from '../chats/chats';
import { messagesMissing } from '../events';
import { liveEvents } from '../live/live-events';
import { notifyMessageUpdates } from '../live/message-updates';
import { sessionSet } from '../session/session-memory';
import { forChat, publish, state } from '../state';
import { logStorageFailure } from '../storage-failure';
import {
  applyChanges,
  changeCursor,
  type PagingRun,
  rereadWindow,
  restartFeed,
} from './change-feed';
import { commitWindow } from './commit-window';
import {
  cachePublicHistory,
  hasStoredHistory,
  usesMixedHistory,
  writeHistoryCache,
} from './history-cache';
import { fromServer, HISTORY_PAGE_SIZE, historyPage, isFullPage } from './history-page';
import { checkRace, historyRaceSnapshot, liveEdgeRaced } from './history-race';
import { provenEnds } from './history-revision';
import { mergeHistoryPage } from './page-merge';
import { heldMessage } from './timeline-merge';
import { currentWindowRequest, followWindowRequest } from './window-request';
import type { ChatEnd } from './window-rules';

type End = 'older' | 'newer';

/** Loads the page before the open chat's window. */
export const loadOlder = (chatId: string): Promise<void> => pageHistory(chatId, 'older');

/** Loads the page after it. */
export const loadNewer = (chatId: string): Promise<void> => pageHistory(chatId, 'newer');

/** Updates the window with changes made elsewhere and new messages. */
export const refreshWindow = (chatId: string): Promise<void> => pageHistory(chatId, 'sync');

messagesMissing.on((chatId) => void loadNewer(chatId));

interface InFlight {
  window: object | undefined;
  direction: End | 'sync';
  /** The user reached the window's end meanwhile. */
  extendAfter: boolean;
  /** Another sync was requested meanwhile; this call's answer may be too old for it. */
  syncAgain: boolean;
}

/** By chat and end of the window. */
const inFlight = new Map<string, InFlight>();

/** Chats whose window could not be updated. */
export const outdatedWindows = sessionSet<string>();

/**
 * Extends the open chat's window at one end, or with "sync" updates it. Never rejects; a failed
 * call can be repeated.
 */
async function pageHistory(chatId: string, direction: End | 'sync'): Promise<void> {
  const { chats, hasNewer, hasOlder, msgs, openChatId, openingWindow } = state();
  const held = msgs[chatId];
  const chat = chats[chatId];
  if (!chat?.role || getToken() === null || openingWindow || openChatId !== chatId || !held) return;
  const first = firstSeq(held);
  const edge = direction === 'older' ? first : endOf(chatId, held);
  if (direction === 'older' && !(edge && hasOlder[chatId])) return;
  if (direction === 'newer' && !hasNewer[chatId]) return;

  const end: End = direction === 'older' ? 'older' : 'newer';
  const key = `${chatId}:${end}`;
  const window = currentWindowRequest(chatId);
  const earlier = inFlight.get(key);
  if (earlier && earlier.window === window) {
    earlier.syncAgain ||= direction === 'sync';
    earlier.extendAfter ||= earlier.direction === 'sync' && direction === 'newer';
    return;
  }
  const call: InFlight = { window, direction, extendAfter: false, syncAgain: false };
  inFlight.set(key, call);

  const isCurrent = followWindowRequest(chatId);
  const isActive = () => {
    if (!isCurrent()) return false;
    const now = state().msgs[chatId] ?? [];
    return direction === 'older' ? firstSeq(now) === edge : !edge || !!heldMessage(now, edge);
  };
  const run: PagingRun = { chatId, isCurrent, isActive, missesNewer: false };
  try {
    if (direction === 'sync') {
      outdatedWindows.add(chatId);
      await syncWindow(run, chat, first, edge);
      if (isCurrent()) outdatedWindows.delete(chatId);
    } else await extendWindow(run, chat, direction, edge);
  } catch (error) {
    if (isActive()) forgetDeniedChat(chatId, error);
  }

  if (inFlight.get(key) === call) {
    inFlight.delete(key);
    if (state().pagingEdge[chatId] === end) publish(forChat(chatId, { pagingEdge: undefined }));
  }
  if ((run.missesNewer || call.extendAfter) && isCurrent()) void loadNewer(chatId);
  const wasOvertaken = direction === 'sync' && currentWindowRequest(chatId) !== window;
  if (call.syncAgain || wasOvertaken) void refreshWindow(chatId);
}

const isAccepted = (message: MessageRecord) => message.seq != null;

/** The message up to which the window is known to have no gaps. */
function endOf(chatId: string, held: readonly MessageRecord[]): number {
  const proven = provenEnds.get(chatId);
  if (proven !== undefined && heldMessage(held, proven)) return proven;
  return held.findLast(isAccepted)?.seq ?? 0;
}

const firstSeq = (messages: readonly MessageRecord[]) => messages.find(isAccepted)?.seq ?? 0;

async function extendWindow(run: PagingRun, chat: ChatRecord, end: End, edge: number) {
  const { chatId, isActive } = run;
  if (edge && !isPrivateSequence(edge) && hasStoredHistory(chat)) {
    const stored = await storedPage(chat, end, edge);
    if (!isActive()) return;
    if (stored) {
      mergeHistoryPage(chatId, stored, end);
      if (end === 'older' && missesChanges(chatId, firstSeq(stored.messages))) {
        void refreshWindow(chatId);
      }
      return;
    }
  }
  publish(forChat(chatId, { pagingEdge: end }));
  const before = historyRaceSnapshot(chatId);
  const place = end === 'older' ? { before: edge } : { after: edge || undefined };
  const page = await historyPage(chatId, place);
  liveEvents.flush();
  if (!isActive()) return;
  cachePublicHistory(chat, page.messages, page.has_private);
  if (!edge) showFirstPage(run, before, page);
  else if (end === 'older') mergeHistoryPage(chatId, page, end);
  else mergeHistoryPage(chatId, newerPage(run, before, page), end);
}

/** The next page from the stored history; null if it holds less than a page but more exists. */
async function storedPage(
  chat: ChatRecord,
  end: End,
  edge: number,
): Promise<HistoryPageRecord | null> {
  const load = end === 'older' ? loadBefore : loadAfter;
  const rows = await load(chat.id, edge, HISTORY_PAGE_SIZE).catch(() => []);
  const { cleared_seq, last_seq } = state().chats[chat.id] ?? chat;
  const cleared = cleared_seq || 0;
  const messages = rows.filter((row) => row.seq! > cleared);
  if (messages.length === 0) return null;
  const has_older = messages[0]!.seq! > cleared + 1;
  const has_newer = messages.at(-1)!.seq! < last_seq;
  const hasMore = end === 'older' ? has_older : has_newer;
  const page = { messages, has_older, has_newer };
  return isFullPage(page) || !hasMore ? page : null;
}

/** For a window without any accepted message: the page becomes the window. */
function showFirstPage(run: PagingRun, before: ChatEnd, page: HistoryPageRecord): void {
  const { window, raced } = checkRace(run.chatId, before, fromServer(page));
  run.missesNewer ||= raced;
  commitWindow(run.chatId, window, null, { pins: page.pins, preservePosition: true, raced });
}

/** The page after the window. Sets `has_newer` if messages have arrived behind the last page. */
function newerPage(run: PagingRun, before: ChatEnd, page: HistoryPageRecord): HistoryPageRecord {
  const hasNewer = page.has_newer ?? isFullPage(page);
  const last = page.messages.at(-1)?.seq;
  if (!hasNewer) provenEnds.delete(run.chatId);
  else if (last && provenEnds.has(run.chatId)) provenEnds.set(run.chatId, last);
  if (hasNewer) return page;
  if (!liveEdgeRaced(run.chatId, before, page.messages, state().msgs[run.chatId])) return page;
  run.missesNewer = true;
  return { ...page, has_newer: true };
}

/** Without a change feed: changes to messages from `from` on are known up to the time `at`. */
interface KnownChanges {
  at: number;
  from: number;
}

const changedKey = (chatId: string) => `changed:${chatId}`;

/** Whether stored messages from `first` on may have changes that the device doesn't know. */
function missesChanges(chatId: string, first: number): boolean {
  const known = kvGet<KnownChanges>(changedKey(chatId));
  return known !== null && !(first >= known.from);
}

async function syncWindow(run: PagingRun, chat: ChatRecord, first: number, edge: number) {
  const { chatId, isActive } = run;
  const wasMixed = usesMixedHistory(chat);
  const wasAtEnd = !state().hasNewer[chatId];
  const before = historyRaceSnapshot(chatId);
  const cursor = changeCursor(chatId);
  const place = { after: edge || undefined };
  const sentAt = dateNow();
  const known = kvGet<KnownChanges>(changedKey(chatId));
  const knownAt = known && !missesChanges(chatId, first) ? known.at : 1; // 1: from the beginning
  const page = await historyPage(chatId, {
    ...place,
    change_cursor: cursor,
    ...(first && { changed_since: knownAt, min_seq: first }),
  });
  liveEvents.flush();
  if (!isActive()) return;
  const hasFeed = typeof page.change_cursor === 'string' || page.change_reset === true;
  if (hasFeed && (cursor === '' || page.change_reset)) return restartFeed(run);

  cachePublicHistory(chat, page.messages, page.has_private);
  // Without a feed, `changed` holds the changes since `changed_since`.
  const changed = hasFeed ? [] : (page.changed ?? []);
  if (!hasFeed) {
    writeHistoryCache(chatId, changed, 'update').catch(logStorageFailure);
    notifyMessageUpdates(chatId, changed);
    if (first) kvSet(changedKey(chatId), { at: sentAt, from: first } satisfies KnownChanges);
  }

  const held = state().msgs[chatId] ?? [];
  const changedHere = changed.filter(({ seq }) => seq != null && heldMessage(held, seq));
  if (!edge) {
    showFirstPage(run, before, page);
  } else if (!wasMixed && page.has_private) {
    // The window was read from the device, which stores no private messages.
    const reread = await rereadWindow(run, isActive);
    if (reread) cachePublicHistory(chat, reread.messages, reread.has_private);
  } else if (state().hasNewer[chatId] && !provenEnds.has(chatId)) {
    run.missesNewer ||= wasAtEnd;
    mergeHistoryPage(chatId, { messages: [], pins: page.pins }, 'reconcile', changedHere);
  } else {
    mergeHistoryPage(chatId, newerPage(run, before, page), 'newer', changedHere);
  }
  if (hasFeed) await applyChanges(run, page, place);
}
