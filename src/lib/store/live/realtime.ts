import { AppState, type AppStateStatus, type NativeEventSubscription } from 'react-native';
import { isDesktop } from '@/platform/desktop';
import { followNetwork } from '@/platform/network';
import { followFreed, hasTabs } from '@/platform/sqlite-tabs';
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
import { listening } from '../notices';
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
/** A call has found no connection although the socket seems to have one: what waits must not wait for a minute. */
const DOUBT_SYNC_MS = 10_000;
/** Chats with more members are also synced by the clock. */
const LARGE_CHAT = 500;

/** Who needs the connection while the app is in the background: a direct call, an open voice room. */
export const realtimeHold = { call: false, room: false };

export const isRealtimeHeld = (): boolean => realtimeHold.call || realtimeHold.room;

let appStateChanges: NativeEventSubscription | undefined;
let leaveNetwork: (() => void) | undefined;
let pauseTimer: ReturnType<typeof setTimeout> | undefined;
/** When the sockets are to close; nothing while the app is in front. */
let pauseAt = Infinity;
let safetyTimer: ReturnType<typeof setInterval> | undefined;
let doubtTimer: ReturnType<typeof setInterval> | undefined;
const farewells = new Set<() => void>();

/** For what must end with the session while the server still listens to it. */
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
    // A phone may have stood still before it was time: what looks like a connection may have been cut long ago.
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

/** Sends what a closed tab left behind. By the way of a sync: a chat that this tab doesn't know yet is no lost one. */
async function finishLeft(): Promise<void> {
  if (hasTabs && (await adoptLeft()) && areSocketsOn()) void sync(true);
}

/** Closes the sockets until the app is back: a phone would let them starve. */
export function pauseRealtime(): void {
  if (!areSocketsOn() || isRealtimeHeld() || AppState.currentState === 'active') return;
  closeSockets();
}

function closeSockets(): void {
  closeHub(1000, 'background');
  disconnectAllChats();
}

/** Catches up on what happened while nobody listened. */
export function syncAfterReconnect(): void {
  if (getToken() !== null) flushPendingReads();
  // A sync also sends what waits in the outbox, which must not wait for the next one to be due.
  void sync(outboxWaiting().length > 0).then(refreshPrivateRequestsAfterReconnect);
}

listening.hear(syncAfterReconnect);

/** Whether something may change without a live event telling of it. */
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

/** A desktop's window is at work in the background too. */
const isSeen = () => isDesktop || AppState.currentState === 'active';

function safetySync(): void {
  void finishLeft();
  if (isSeen() && (hasUnfinished() || needsSafetySync(state(), isHubOpen()))) void sync();
}
