import { isRefusal } from '../../api-error';
import { clearMessages } from '../../db';
import { isPrivateSequence } from '../../private-messages';
import type { ChatRecord, MessageRecord } from '../../records';
import { forgetDeniedChat } from '../chats/chats';
import { windowOutdated } from '../events';
import { liveEvents } from '../live/live-events';
import { forChat, publish, state, type StoreState } from '../state';
import { logStorageFailure } from '../storage-failure';
import { changeCursor } from './change-feed';
import type { ChatEntryRecord } from './chat-entry';
import { commitWindow, unsentMessages } from './commit-window';
import {
  cachePublicHistory,
  hasStoredHistory,
  orderHistoryStorage,
  storedRows,
  usesMixedHistory,
} from './history-cache';
import { fromServer, HISTORY_PAGE_SIZE, historyPage } from './history-page';
import { checkRace, historyRaceSnapshot } from './history-race';
import { invalidateHistory, warmWindows } from './history-revision';
import { loadNewer, refreshWindow } from './paging';
import { mergeIntoTimeline, mergeMessages } from './window-merge';
import { type Check, makeWindowRequest } from './window-request';
import {
  anchorIn,
  heldWindow,
  type HistoryWindow,
  isSafeSeq,
  lastPublicSeq,
  type LocatedWindow,
  storedWindow,
  windowOf,
} from './window-rules';

type Source = 'sqlite' | 'network';

/** A window that can be shown without waiting: the held one, or the one read ahead. */
export function cachedVisit(
  held: StoreState,
  chat: ChatRecord,
  entry: ChatEntryRecord,
): LocatedWindow | undefined {
  const { id } = chat;
  const hasOlder = held.hasOlder[id];
  // Without `hasOlder`, the chat wasn't loaded yet, and only unsent messages are held.
  const visit =
    hasOlder !== undefined &&
    heldWindow(
      { messages: held.msgs[id] ?? [], hasOlder, hasNewer: held.hasNewer[id] ?? false },
      entry,
    );
  if (visit) return visit;
  const warm = warmWindows.get(id);
  if (!warm || warm.seq !== entry.seq || !hasStoredHistory(chat)) return undefined;
  if (warm.cursor !== changeCursor(id)) return undefined;
  if (entry.seq === undefined && warm.lastSeq !== chat.last_seq) return undefined;
  return storedWindow(chat, warm.messages, entry);
}

/** Replaces the window. Pages requested for the previous one are dropped. */
function putInPlace(...commit: Parameters<typeof commitWindow>): void {
  makeWindowRequest(commit[0]);
  commitWindow(...commit);
}

interface Place {
  /** The message to show; without it, the bottom. */
  seq?: number;
  /** Set when the chat is being opened: then something is shown even if the message is missing. */
  entry?: ChatEntryRecord;
  /** Ask the server even if the device has the messages. */
  skipStored?: boolean;
  /** Also ask the server if the device has less than a page. */
  isWhole?: boolean;
}

/** Messages that arrive while the user reads further up are stored without those before them. */
const isCutShort = ({ messages, hasOlder }: HistoryWindow): boolean =>
  hasOlder && messages.filter(({ seq }) => seq !== null).length < HISTORY_PAGE_SIZE;

/** The stored window around a place; undefined if it is missing or no longer wanted. */
async function findStored(
  chat: ChatRecord,
  isWanted: Check,
  { seq, entry }: Place = {},
): Promise<LocatedWindow | undefined> {
  const { id } = chat;
  if (!hasStoredHistory(chat) || isPrivateSequence(seq)) return undefined;
  const rows = await storedRows(id, seq);
  if (!isWanted()) return undefined;
  liveEvents.flush();
  if (!isWanted()) return undefined;
  const anchor = entry?.anchor === 'unread' ? 'unread' : 'seq';
  return storedWindow(state().chats[id] ?? chat, rows, { seq, anchor });
}

/**
 * Loads the window around a place and shows it. Null if the message is missing or the result is no
 * longer wanted. Throws the server call's error.
 */
async function readWindow(
  chat: ChatRecord,
  isWanted: Check,
  place: Place = {},
): Promise<Source | null> {
  const { id } = chat;
  const { seq, entry, skipStored, isWhole } = place;
  const visit = entry !== undefined;
  const unread = entry?.anchor === 'unread';

  const stored = skipStored ? undefined : await findStored(chat, isWanted, place);
  if (!isWanted()) return null;
  if (stored && !(isWhole && isCutShort(stored.window))) {
    putInPlace(id, stored.window, stored.anchor, { visit });
    return 'sqlite';
  }

  const before = historyRaceSnapshot(id);
  let page = await historyPage(id, { around: seq });
  if (!isWanted()) return null;
  let anchor = anchorIn(page.messages, seq, unread);
  if (seq !== undefined && anchor === null) {
    if (!visit) return null;
    if (unread) {
      const first = page.messages.find(({ seq, kind }) => seq != null && kind !== 'deleted');
      anchor = first?.seq ?? null;
    }
    if (anchor === null) page = await historyPage(id);
  }
  if (!isWanted()) return null;
  liveEvents.flush();
  if (!isWanted()) return null;
  cachePublicHistory(state().chats[id] ?? chat, page.messages, page.has_private);
  const { window, raced } = checkRace(id, before, fromServer(page, anchor !== null));
  putInPlace(id, window, anchor, { pins: page.pins, visit, raced });
  if (raced) void loadNewer(id);
  return 'network';
}

/**
 * Without a connection, shows the newest messages on the device; later ones follow once it is back.
 * Returns false if there are none, or if a certain message was requested.
 */
async function showOlder(
  chat: ChatRecord,
  isWanted: Check,
  { anchor, lastSeq }: ChatEntryRecord,
): Promise<boolean> {
  const { id } = chat;
  if (anchor === 'seq' || !isWanted() || !state().openingWindow) return false;
  const rows = hasStoredHistory(chat) ? await storedRows(id, undefined) : [];
  liveEvents.flush();
  if (!isWanted() || !state().openingWindow) return false;
  const { chats, hasNewer, hasOlder, msgs } = state();
  const stored = windowOf(chats[id] ?? chat, rows);
  const held = hasOlder[id] === undefined ? [] : (msgs[id] ?? []);
  const last = lastPublicSeq(held);
  const isHeld = last >= lastPublicSeq(stored.messages);
  if (isHeld && last === 0) return false;
  const heldHere = {
    messages: held,
    hasOlder: !!hasOlder[id],
    hasNewer: !!hasNewer[id] || last < lastSeq,
  };
  putInPlace(id, isHeld ? heldHere : stored, null);
  return true;
}

/** Shows the open chat around a place. A failure sets `windowError`, for the screen's retry. */
export async function restoreWindow(
  chat: ChatRecord,
  place: Place & { entry: ChatEntryRecord },
): Promise<Source | null> {
  const { id } = chat;
  const isWanted = makeWindowRequest(id);
  if (state().windowError[id]) publish(forChat(id, { windowError: undefined }));
  try {
    return await readWindow(chat, isWanted, place);
  } catch (error) {
    if (isWanted()) forgetDeniedChat(id, error);
    if (!isRefusal(error) && (await showOlder(chat, isWanted, place.entry))) return 'sqlite';
    if (isWanted()) {
      publish(forChat(id, { windowError: error as Error }));
      showUnsentAlone(id);
    }
    return null;
  }
}

/** Shows the unsent messages alone if the open chat's history is missing. True if this is new. */
function showUnsentAlone(chatId: string): boolean {
  const { chats, entry: entries, me, msgs, openChatId, openingWindow, showsUnsent } = state();
  const entry = entries[chatId];
  if (openChatId !== chatId || !openingWindow || showsUnsent || !entry) return false;
  const held = msgs[chatId] ?? [];
  const unsent = unsentMessages(chatId, held);
  if (unsent.length === 0) return false;
  const accepted = held.filter(({ seq }) => seq !== null);
  const shown = {
    msgs: mergeIntoTimeline(accepted, unsent, chats[chatId], me?.id),
    windowAnchor: null,
    // After writing, the user is at the bottom, and stays there when the history arrives.
    ...(entry.anchor === 'unread' && {
      entry: { ...entry, anchor: 'bottom' as const, seq: undefined },
    }),
  };
  publish({ ...forChat(chatId, shown), showsUnsent: true });
  return true;
}

/** Shows a new message of the user at once. */
export function showWritten(chatId: string, message: MessageRecord): void {
  mergeMessages(chatId, [message]);
  if (showUnsentAlone(chatId)) void reopenWindow(chatId);
}

/** Loads the open chat's window anew, where the chat was opened. */
async function reopenWindow(chatId: string, how: Pick<Place, 'skipStored'> = {}): Promise<void> {
  const { chats, entry: entries, openChatId } = state();
  const chat = chats[chatId];
  const entry = entries[chatId];
  if (openChatId !== chatId || !chat?.role || !entry) return;
  const source = await restoreWindow(chat, { entry, seq: entry.seq, ...how });
  if (source === 'sqlite') void refreshWindow(chatId);
}

/** After a failure: asks the server, whatever the device has stored. */
export const retryChatWindow = (chatId: string): Promise<void> =>
  reopenWindow(chatId, { skipStored: true });

/** A jump replaces an opening still under way. If the jump fails, the opening starts again. */
function resumeOpening(chatId: string, isWanted: Check): void {
  if (isWanted() && state().openingWindow) void reopenWindow(chatId);
}

/**
 * Loads a window around a message to jump to. Returns "loaded" if the window holds it already, null
 * if it can't be shown. Throws the server call's error.
 */
export async function openAround(chatId: string, seq: number): Promise<'loaded' | Source | null> {
  const { chats, msgs, openingWindow } = state();
  const chat = chats[chatId];
  if (!chat?.role || !isSafeSeq(seq) || seq <= (chat.cleared_seq || 0)) return null;
  const isWanted = makeWindowRequest(chatId);
  if (!openingWindow && anchorIn(msgs[chatId] ?? [], seq) !== null) return 'loaded';
  try {
    const source = await readWindow(chat, isWanted, { seq });
    if (source === 'sqlite') void refreshWindow(chatId);
    if (source === null) resumeOpening(chatId, isWanted);
    return source;
  } catch (error) {
    if (isWanted()) forgetDeniedChat(chatId, error);
    if (!isWanted()) return null;
    resumeOpening(chatId, isWanted);
    throw error;
  }
}

/** Loads the newest messages, unless the window has them. Returns false on failure. */
export async function openLatest(chatId: string): Promise<boolean> {
  const { chats, hasNewer, openingWindow } = state();
  const chat = chats[chatId];
  if (!chat?.role) return false;
  const isWanted = makeWindowRequest(chatId);
  if (!openingWindow && !hasNewer[chatId]) return true;
  try {
    return (await readWindow(chat, isWanted, { isWhole: true })) !== null;
  } catch (error) {
    if (isWanted()) forgetDeniedChat(chatId, error);
    const stored = isWanted() ? await findStored(chat, isWanted) : undefined;
    if (stored && isWanted()) {
      putInPlace(chatId, stored.window, stored.anchor); // offline, a few are better than none
      return true;
    }
    resumeOpening(chatId, isWanted);
    return false;
  }
}

/** Moves the held window to a message; null is the bottom. Returns false if the window lacks it. */
export function reanchorWindow(chatId: string, seq: number | null): boolean {
  const { hasNewer, msgs, openChatId, openingWindow, windowRevision } = state();
  const held = msgs[chatId];
  if (openChatId !== chatId || openingWindow || !held) return false;
  if (seq === null ? hasNewer[chatId] : anchorIn(held, seq) === null) return false;
  publish(
    forChat(chatId, {
      windowRevision: (windowRevision[chatId] ?? 0) + 1,
      windowAnchor: seq,
    }),
  );
  return true;
}

/** Drops a chat's window except unsent messages, so that the next opening loads it again. */
function forgetWindow(chatId: string): void {
  const held = state().msgs[chatId];
  if (!held) return;
  const msgs = held.filter(({ seq }) => seq === null);
  publish(forChat(chatId, { msgs, hasOlder: undefined, hasNewer: undefined }));
}

/**
 * For a chat whose data crash its screen: deletes its history from the device, so that the next
 * opening asks the server. Unsent messages stay.
 */
export async function forgetHistory(chatId: string): Promise<void> {
  invalidateHistory(chatId);
  forgetWindow(chatId);
  await orderHistoryStorage(() => clearMessages(chatId)).catch(logStorageFailure);
}

/** Reloads the open chat's window at its position, after the user's access has changed. */
async function renewWindow(chatId: string): Promise<void> {
  const { chats, entry: entries, openChatId, openingWindow, windowAnchor } = state();
  const chat = chats[chatId];
  const entry = entries[chatId];
  if (openChatId !== chatId || !chat?.role || !entry) return;
  const seq = openingWindow ? entry.seq : (windowAnchor[chatId] ?? undefined);
  await restoreWindow(chat, { entry, seq });
}

function dropOutdated(chatId: string): void {
  if (state().openChatId === chatId) void renewWindow(chatId);
  else forgetWindow(chatId);
}

windowOutdated.on(dropOutdated);

/** Windows read before the account was known lack its private messages. */
export function rereadMixedWindows(): void {
  const { chats, msgs } = state();
  for (const id of Object.keys(msgs)) {
    if (chats[id] && usesMixedHistory(chats[id])) dropOutdated(id);
  }
}
