import { dateNow, steadyNow } from '@/platform/time';
import { getToken } from '../../api';
import { ApiError } from '../../api-error';
import { ask, inTime } from '../../ask';
import { kvSet, saveChatChanges } from '../../db';
import { expireChatMute } from '../../mute';
import { invalidatePrivateRequests, setPrivateRequestAccess } from '../../private-requests';
import type { ChatRecord, SyncAnswer } from '../../records';
import { completeChat, isNamed } from '../../records/complete';
import type { Incomplete } from '../../records/incomplete';
import { sameJson } from '../../same-json';
import { chatListOutdated, synced, windowOutdated } from '../events';
import { liveEvents } from '../live/live-events';
import { forgetStamps, newestChangedSince } from '../live/live-stamps';
import { atSignOut } from '../session/session-memory';
import { keepSwitches } from '../session/switches';
import { publish, state, type StoreState, UNKNOWN_FEATURES } from '../state';
import { warmChats } from '../window/warm-up';
import { reconcileAccess } from './chat-access';
import { updateChatIndex } from './chat-index';
import { requestRightsDiffer } from './chats';
import { type FetchMoment, fetchMoment, mergeFetchedChat } from './fetched-chat';
import { scheduleMuteExpiry } from './mute-expiry';
import { forgetPrefChanges } from './pref-changes';
import { acknowledgeRead, resendRead } from './read-receipts';
import { reconcileRead } from './reconcile-read';

const REST_MS = 5_000;

let running: Promise<void> | undefined;
let lastSyncAt = 0;
let hasFailed = false;

/** Lets the next sync run at once. */
export const restartSyncClock = (): void => {
  lastSyncAt = 0;
  hasFailed = false;
};
atSignOut(restartSyncClock);

export const hasSynced = (): boolean => lastSyncAt > 0;

/** Whether the latest sync failed: the chat list may be old, or empty. */
export const hasSyncFailed = (): boolean => hasFailed;

/**
 * Syncs the whole chat list; never rejects. Without `force`, it joins a running sync, and does
 * nothing shortly after a success. With `force`, it waits for a sync that began after the call.
 */
export function sync(force = false): Promise<void> {
  if (running) {
    return force ? running.then(() => (running ? sync(true) : start())) : running;
  }
  if (!force && steadyNow() - lastSyncAt < REST_MS) return Promise.resolve();
  return start();
}

const PATIENCE_MS = 8_000;

/** After a change: waits for the synced chat list, but not long, and without an error. */
export const syncIfSoon = (): Promise<void> =>
  inTime(sync(true), PATIENCE_MS).catch(() => undefined);

chatListOutdated.on(() => void sync(true));

function start(): Promise<void> {
  const run = reconcile()
    .catch((error: unknown) => {
      hasFailed = true;
      if (error instanceof ApiError && error.code === 'offline' && state().online) {
        publish({ online: false });
      }
    })
    .finally(() => {
      running = undefined;
    });
  running = run;
  return run;
}

/** Returns the held object itself if nothing changed, so that nothing is written or rendered. */
function merge(
  incoming: Incomplete<ChatRecord>,
  held: ChatRecord | undefined,
  moment: FetchMoment,
  now: number,
): ChatRecord {
  acknowledgeRead(incoming.id, incoming.last_read_seq);
  if (held && sameJson(held, incoming, true)) return expireChatMute(held, now); // most chats
  const whole = completeChat(incoming)!;
  const isLatest = !newestChangedSince(incoming.id, moment.liveStamp);
  const fetched = mergeFetchedChat(whole, held, moment);
  const merged = expireChatMute(reconcileRead(fetched, held, isLatest), now);
  return held && sameJson(held, merged) ? held : merged;
}

/** The account's switches and academies that differ from the held ones. */
function changedSettings(answer: SyncAnswer): Partial<StoreState> {
  const held = state();
  const change: Partial<StoreState> = {};
  const isUnknown = held.features === UNKNOWN_FEATURES;
  if (answer.features && (isUnknown || !sameJson(answer.features, held.features))) {
    change.features = answer.features;
  }
  if (answer.device_controls && !sameJson(answer.device_controls, held.device_controls)) {
    change.device_controls = answer.device_controls;
  }
  if ('has_earnings' in answer && answer.has_earnings !== held.has_earnings) {
    change.has_earnings = answer.has_earnings;
  }
  if (Object.keys(change).length > 0) keepSwitches({ ...held, ...change });
  const { academies } = answer;
  if (academies && !sameJson(academies, held.academies)) {
    change.academies = academies;
    kvSet('academies', academies);
  }
  if (!held.online) change.online = true;
  return change;
}

async function reconcile(): Promise<void> {
  const token = getToken();
  if (token === null) return;
  const moment = fetchMoment();
  const { chats: asked } = state();
  const answer = await ask('GET /sync');
  if (getToken() !== token) return;
  const isFirst = !hasSynced();
  lastSyncAt = steadyNow();
  const now = dateNow();
  hasFailed = false;
  liveEvents.flush();

  const { chats: held } = state();
  const listed = new Set<string>();
  const changed: ChatRecord[] = [];
  const readable = answer.chats.filter(isNamed);
  for (const chat of readable) {
    if (listed.has(chat.id)) continue;
    listed.add(chat.id);
    const merged = merge(chat, held[chat.id], moment, now);
    if (merged !== held[chat.id]) changed.push(merged);
    if (isFirst) resendRead(merged, chat.last_read_seq ?? 0);
  }
  // A damaged entry may be any held chat, so none is removed: unsent messages would be lost.
  const isWhole = readable.length === answer.chats.length;
  // A chat added during the request isn't in the answer, such as saved messages on first use.
  const removed = Object.keys(held).filter((id) => isWhole && asked[id] && !listed.has(id));
  const invalidated = changed.filter((chat) => reconcileAccess(held[chat.id], chat, chat.id));
  for (const id of removed) {
    forgetPrefChanges(id);
    forgetStamps(id);
    reconcileAccess(held[id], undefined, id);
  }

  const change = changedSettings(answer);
  const listChanged = changed.length > 0 || removed.length > 0;
  if (listChanged) {
    saveChatChanges(changed, removed);
    Object.assign(change, updateChatIndex(state(), changed, removed));
  }
  if (Object.keys(change).length > 0) publish(change);

  setPrivateRequestAccess(state().chats, true);
  for (const chat of changed) {
    const before = held[chat.id];
    if (before && requestRightsDiffer(before, chat)) invalidatePrivateRequests(chat.id);
  }
  removed.forEach(invalidatePrivateRequests);
  if (listChanged) scheduleMuteExpiry();
  warmChats();
  for (const chat of invalidated) if (chat.role) windowOutdated.emit(chat.id);
  synced.emit();
}
