import { AppState, type AppStateStatus, type NativeEventSubscription } from 'react-native';
import { isDesktop } from '@/platform/desktop';
import { followNetwork } from '@/platform/network';
import { hasTabs } from '@/platform/sqlite-tabs';
import { followFreed } from '@/platform/tab-claims';
import { steadyNow } from '@/platform/time';
import { keepTimers } from '@/platform/timers';
import { getToken } from '../../api';
import { flushWrites, outboxWaiting } from '../../db';
import { isPrivateMessage } from '../../private-messages';
import { refreshPrivateRequestsAfterReconnect } from '../../private-requests';
import { refreshMuteExpirations } from '../chats/mute-expiry';
import { flushPendingReads, stopReadTimers } from '../chats/read-receipts';
import { sync } from '../chats/sync';
import { adoptLeft, tidyOnce } from '../delivery/outbox-run';
import { hasUnfinished } from '../delivery/unfinished';
import { hubOpened } from '../events';
import { state, type StoreState } from '../state';
import { endOpening } from '../window/opening';
import { refreshWindow } from '../window/paging';
import { closeHub, connectHub, isHubOpen } from './account-socket';
import { connectChat, disconnectAllChats } from './chat-socket';
import { liveEvents } from './live-events';
import { areSocketsOn, switchSockets } from './socket-line';

/** Long enough for a glance at another app without losing the connection. */
const BACKGROUND_PAUSE_MS = 5_000;
const PAUSING_MS = 1_000;
const SAFETY_SYNC_MS = 60_000;
/** For requests that fail although the socket seems open: waiting messages can't wait a minute. */
const DOUBT_SYNC_MS = 10_000;
/** Chats with more members are also synced regularly. */
const LARGE_CHAT = 500;

/** What keeps the connection open in the background: a direct call, an open voice room. */
export const realtimeHold = { call: false, room: false };

export const isRealtimeHeld = (): boolean => realtimeHold.call || realtimeHold.room;

let appStateChanges: NativeEventSubscription | undefined;
let leaveNetwork: (() => void) | undefined;
let pauseTimer: ReturnType<typeof setTimeout> | undefined;
/** When the sockets are to close; Infinity while the app is in front. */
let pauseAt = Infinity;
let safetyTimer: ReturnType<typeof setInterval> | undefined;
let doubtTimer: ReturnType<typeof setInterval> | undefined;
const farewells = new Set<() => void>();

/** Registers a callback for what the server must still be told before the session ends. */
export const beforeRealtimeStops = (farewell: () => void): void => {
  farewells.add(farewell);
};

export function startRealtime(): void {
  void tidyOnce();
  switchSockets(true);
  followFreed(() => void finishLeft());
  connectHub();
  appStateChanges?.remove();
  appStateChanges = AppState.addEventListener('change', onAppState);
  leaveNetwork?.();
  leaveNetwork = followNetwork(() => {
    if (isSeen()) resumeRealtime();
  });
  clearInterval(safetyTimer);
  safetyTimer = setInterval(safetySync, SAFETY_SYNC_MS);
  clearInterval(doubtTimer);
  doubtTimer = setInterval(() => {
    if (!state().online && isHubOpen()) void sync(true);
  }, DOUBT_SYNC_MS);
}

export function stopRealtime(): void {
  farewells.forEach((farewell) => farewell());
  cancelPause();
  switchSockets(false);
  endOpening();
  liveEvents.clear();
  appStateChanges?.remove();
  leaveNetwork?.();
  clearInterval(safetyTimer);
  clearInterval(doubtTimer);
  closeHub();
  stopReadTimers();
  disconnectAllChats();
}

function onAppState(next: AppStateStatus): void {
  if (next === 'active') {
    // The phone may have slept through the pause, so a socket that looks open may be dead.
    if (steadyNow() >= pauseAt && !isRealtimeHeld()) closeSockets();
    cancelPause();
    resumeRealtime();
    return;
  }
  if (next !== 'inactive' && next !== 'background') return;
  liveEvents.flush();
  flushWrites().catch(() => undefined);
  if (next === 'background' && !isDesktop) {
    clearTimeout(pauseTimer);
    pauseTimer = setTimeout(pauseRealtime, BACKGROUND_PAUSE_MS);
    pauseAt = steadyNow() + BACKGROUND_PAUSE_MS;
    keepTimers(BACKGROUND_PAUSE_MS + PAUSING_MS);
  }
}

function cancelPause(): void {
  clearTimeout(pauseTimer);
  pauseAt = Infinity;
}

function resumeRealtime(): void {
  refreshMuteExpirations();
  connectHub();
  const { openChatId } = state();
  if (openChatId !== null) {
    connectChat(openChatId);
    void refreshWindow(openChatId);
  }
  syncAfterReconnect();
  void finishLeft();
}

/**
 * Sends what a closed tab left behind. Syncs first: messages to a chat that this tab doesn't know
 * yet would be dropped.
 */
async function finishLeft(): Promise<void> {
  if (hasTabs && (await adoptLeft()) && areSocketsOn()) void sync(true);
}

/** Closes the sockets until the app is back, since phones cut them in the background. */
export function pauseRealtime(): void {
  if (!areSocketsOn() || isRealtimeHeld() || AppState.currentState === 'active') return;
  closeSockets();
}

function closeSockets(): void {
  closeHub(1000, 'background');
  disconnectAllChats();
}

/** Fetches what was missed without a connection. */
export function syncAfterReconnect(): void {
  if (getToken() !== null) flushPendingReads();
  // With waiting messages, the sync is forced, since it also sends them.
  void sync(outboxWaiting().length > 0).then(refreshPrivateRequestsAfterReconnect);
}

hubOpened.on(syncAfterReconnect);

/** Whether something may change without a live event. */
const needsSafetySync = (
  { chats, msgs }: Pick<StoreState, 'chats' | 'msgs'>,
  isListening: boolean,
): boolean =>
  !isListening ||
  Object.values(chats).some(
    (chat) =>
      (chat.member_count ?? 0) > LARGE_CHAT ||
      !!(chat.private_chat || chat.private_msg || chat.support || chat.parent),
  ) ||
  Object.values(msgs).some((window) => window.some(isPrivateMessage));

/** A desktop window also works in the background. */
const isSeen = () => isDesktop || AppState.currentState === 'active';

function safetySync(): void {
  void finishLeft();
  if (isSeen() && (hasUnfinished() || needsSafetySync(state(), isHubOpen()))) void sync();
}
