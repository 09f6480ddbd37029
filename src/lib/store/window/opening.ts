import { AppState } from 'react-native';
import { getToken } from '../../api';
import { kvGet, kvSet } from '../../db';
import { PERF_LOCAL } from '../../perf-switch';
import type { ChatRecord, MessageRecord } from '../../records';
import { refetchChat } from '../chats/refetch-chat';
import { sync } from '../chats/sync';
import { connectChat, disconnectChat } from '../live/chat-socket';
import { hideNoticeOf } from '../live/live-events';
import { afterPaint } from '../session/after-paint';
import { atSignOut } from '../session/session-memory';
import { forChat, publish, state, useStore } from '../state';
import { captureChatEntry } from './chat-entry';
import { withWindow } from './commit-window';
import { hasStoredHistory, storedRows } from './history-cache';
import { liveBuffer, revision, warmWindows } from './history-revision';
import { refreshWindow } from './paging';
import { OPEN_COUNTS, warmChats } from './warm-up';
import { cachedVisit, restoreWindow } from './window';
import { endWindowRequests, makeWindowRequest } from './window-request';
import { isSafeSeq, storedWindow } from './window-rules';

/** Clears the chat's system notifications after the screen's transition. */
const NOTIFICATIONS_DELAY_MS = 280;

/** The longest time that requests wait for the chat screen. */
const LONGEST_HOLD_MS = 3_000;

/** A promise if the message was just posted and has no `seq` yet. */
type Target = number | Promise<number | undefined>;

/** A jump for a chat's screen that is about to come back into view. */
export const pendingJump: { chatId: string | null; seq: Target; reply: boolean } = {
  chatId: null,
  seq: 0,
  reply: false,
};

/** Jumps to a message when the chat's screen is back in view. `reply`: also starts a reply. */
export const jumpOnReturn = (chatId: string, seq: Target, reply = false): void =>
  void Object.assign(pendingJump, { chatId, seq, reply });

/** One opening of a chat. */
interface Opening {
  chatId: string;
  /** The message asked for. */
  seq: number | undefined;
  /** Requests wait for it while the screen moves in. */
  hold: Promise<unknown> | undefined;
  isCurrent: () => boolean;
  /** Resolves when the window is loaded or has failed. */
  loading?: Promise<void>;
}

/** Incremented by every opening and closing; each ends the one before. */
let openGeneration = 0;
/** The opening that the chat screen has taken over; only that screen may close it. */
let enteredGeneration = -1;
let opening: Opening | undefined;
let callOffResume: (() => void) | undefined;

/** Ends an opening that is under way; the chat stays the open one. */
export function endOpening(): void {
  callOffResume?.();
  openGeneration += 1;
}

const memberChat = (chatId: string): ChatRecord | undefined => {
  const chat = state().chats[chatId];
  return chat?.role ? chat : undefined;
};

/**
 * Makes a chat the open one and shows it, at once if the device has its messages. `rows`: stored
 * messages already loaded for it. Resolves when the window is loaded or has failed; never rejects.
 */
export async function openChat(
  chatId: string,
  hold?: Promise<unknown>,
  seq?: number,
  rows?: readonly MessageRecord[],
): Promise<void> {
  endOpening();
  hideNoticeOf(chatId);
  const generation = openGeneration;
  const token = getToken();
  const isCurrent = () =>
    openGeneration === generation && getToken() === token && state().openChatId === chatId;
  const { openChatId: previous } = state();
  if (previous !== null && previous !== chatId) {
    disconnectChat(previous);
    liveBuffer.delete(previous);
  }
  pressedPrefetch = undefined;
  const mine: Opening = { chatId, seq, hold, isCurrent };
  opening = mine;
  mine.loading = enter(mine, rows);
  if (AppState.currentState === 'active' && !PERF_LOCAL) {
    afterPaint(() => {
      if (!isCurrent()) return;
      void import('../../shell/push').then((push) => push.clearChatNotifications(chatId));
    }, NOTIFICATIONS_DELAY_MS);
  }
  if (!memberChat(chatId)) await sync(true);
  await mine.loading;
}

// Loads the window when the open chat arrives with a sync, or the user joins it.
useStore.subscribe((now, before) => {
  const { chats, openChatId: id } = now;
  if (id === null || chats === before.chats || before.openChatId !== id) return;
  if (!chats[id]?.role || before.chats[id]?.role) return;
  const waiting = opening;
  void Promise.resolve().then(() => {
    if (waiting?.isCurrent()) waiting.loading = enter(waiting);
  });
});

async function enter(mine: Opening, rows?: readonly MessageRecord[]): Promise<void> {
  const { chatId, isCurrent } = mine;
  const isShown = showKnown(mine, rows);
  const chat = memberChat(chatId);
  if (!chat) return;
  const entry = state().entry[chatId]!;
  if (isShown) makeWindowRequest(chatId);
  else await restoreWindow(chat, { entry, seq: entry.seq, skipStored: rows !== undefined });
  if (!isCurrent() || !memberChat(chatId)) return;
  const counts = kvGet<Record<string, number>>(OPEN_COUNTS) ?? {};
  kvSet(OPEN_COUNTS, { ...counts, [chatId]: (counts[chatId] ?? 0) + 1 });
  void Promise.resolve(mine.hold).then(() => {
    if (!isCurrent()) return;
    callOffResume?.();
    callOffResume = afterPaint(() => resume(mine));
  });
}

/** Publishes the opening, with the window if one can be shown without waiting. */
function showKnown({ chatId, seq }: Opening, rows?: readonly MessageRecord[]): boolean {
  const before = state();
  const chat = memberChat(chatId);
  const entry = captureChatEntry(before.chats[chatId], seq);
  let known = chat && cachedVisit(before, chat, entry);
  if (chat && !known && rows && hasStoredHistory(chat)) known = storedWindow(chat, rows, entry);
  const opened = {
    ...forChat(chatId, { entry, windowError: undefined }, before),
    openChatId: chatId,
    openingWindow: !known,
    showsUnsent: false,
  };
  if (known) {
    const { window, anchor } = known;
    const shown = withWindow({ ...before, ...opened }, chatId, window, anchor, { visit: true });
    publish({ ...opened, ...shown });
  } else publish(opened);
  warmWindows.delete(chatId);
  return !!known;
}

/** The network part of an opening, which comes last. */
function resume({ chatId, isCurrent }: Opening): void {
  if (!isCurrent() || !memberChat(chatId)) return;
  connectChat(chatId);
  if (!state().windowError[chatId]) void refreshWindow(chatId);
  void refetchChat(chatId);
  warmChats();
}

/**
 * Closes the open chat. Once a chat screen has taken it over, only that screen can close it, with
 * the `generation` it entered under.
 */
export function closeChat(chatId: string, generation?: number): void {
  if (state().openChatId === chatId) {
    if (enteredGeneration === openGeneration && generation !== openGeneration) return;
    endOpening();
    publish({ openChatId: null, openingWindow: false });
  }
  endWindowRequests(chatId);
  disconnectChat(chatId);
}

interface Prefetch {
  id: string;
  seq: number | undefined;
  auth: string | null;
  epoch: number;
  messages: Promise<MessageRecord[]>;
}

/** Stored messages, loading since the user touched a row of the chat list. */
let pressedPrefetch: Prefetch | undefined;

const matchesPressed = (
  prefetch: Prefetch | undefined,
  chatId: string,
  seq: number | undefined,
): prefetch is Prefetch =>
  prefetch?.id === chatId &&
  prefetch.seq === seq &&
  prefetch.auth === getToken() &&
  prefetch.epoch === revision(chatId);

/** Starts loading the stored messages that an opening will show, unless they are in memory. */
export function prepareChatOpen(chatId: string): Prefetch | undefined {
  const chat = memberChat(chatId);
  if (!chat || !hasStoredHistory(chat)) return undefined;
  const entry = captureChatEntry(chat);
  if (cachedVisit(state(), chat, entry)) return undefined;
  const { seq } = entry;
  if (!matchesPressed(pressedPrefetch, chatId, seq)) {
    const messages = storedRows(chatId, seq);
    const auth = getToken();
    pressedPrefetch = { id: chatId, seq, auth, epoch: revision(chatId), messages };
  }
  return pressedPrefetch;
}

/** An opening that the chat list started and the chat screen has not taken over yet. */
interface Handoff {
  id: string;
  generation: number;
  release: () => void;
}

let listHandoff: Handoff | undefined;
let listOpenCount = 0;

function releaseListHandoff(): void {
  listHandoff?.release();
  listHandoff = undefined;
}

atSignOut(() => {
  releaseListHandoff();
  listOpenCount += 1;
  pressedPrefetch = undefined;
});

/**
 * Starts opening a chat before its screen is there. Returns false if another press came later, or
 * if the user isn't a member.
 */
export async function openChatFromList(chatId: string): Promise<boolean> {
  listOpenCount += 1;
  const mine = listOpenCount;
  const token = getToken();
  const prefetch = prepareChatOpen(chatId);
  const rows = await prefetch?.messages;
  const chat = memberChat(chatId);
  if (mine !== listOpenCount || getToken() !== token || !chat) return false;

  releaseListHandoff();
  let release = () => {};
  const hold = new Promise<void>((resolve) => {
    const timer = setTimeout(resolve, LONGEST_HOLD_MS);
    release = () => {
      clearTimeout(timer);
      resolve();
    };
  });
  const isFresh = matchesPressed(prefetch, chatId, captureChatEntry(chat).seq);
  void openChat(chatId, hold, undefined, isFresh ? rows : undefined);
  listHandoff = { id: chatId, generation: openGeneration, release };
  return true;
}

/**
 * Called by the chat screen: takes over the list's opening, or opens the chat. `ready` resolves
 * when the screen has moved in; `seq` is a message to jump to.
 */
export function enterChat(
  chatId: string,
  ready?: Promise<unknown>,
  seq?: number,
): { isCurrent: () => boolean; release: () => void } {
  const handoff = listHandoff;
  const isHandedOver =
    !isSafeSeq(seq) &&
    handoff?.id === chatId &&
    !!opening?.isCurrent() &&
    handoff.generation === openGeneration;
  if (isHandedOver) {
    listHandoff = undefined;
    void Promise.resolve(ready).then(handoff.release);
  } else void openChat(chatId, ready, seq);
  const generation = openGeneration;
  enteredGeneration = generation;
  const { isCurrent } = opening!;
  return {
    isCurrent,
    release: () => {
      if (isCurrent()) closeChat(chatId, generation);
    },
  };
}
