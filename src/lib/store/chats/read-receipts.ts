import { AppState } from 'react-native';
import { getToken } from '../../api';
import { ask } from '../../ask';
import { followSetting, kvGet, kvSet } from '../../db';
import { isPrivateSequence } from '../../private-messages';
import type { ChatRecord } from '../../records';
import { historyPurged } from '../events';
import { sessionMap } from '../session/session-memory';
import { state } from '../state';
import { isSafeSeq } from '../window/window-rules';
import { forgetDeniedChat, patchChat } from './chats';

const STORED = 'pending-read-receipts';

/** Messages come into view one after another; the server is told once. */
const SEND_DELAY_MS = 350;

/** Read positions that the server hasn't confirmed. They are kept across restarts. */
const pendingReads = sessionMap<string, number>();
const readTimers = new Map<string, ReturnType<typeof setTimeout>>();
/** Chat id -> the token under which a receipt is on its way. */
const readsInFlight = new Map<string, string>();

const store = () => kvSet(STORED, Object.fromEntries(pendingReads));

const isReadPosition = (seq: unknown): seq is number => isSafeSeq(seq) && !isPrivateSequence(seq);

export const pendingRead = (chatId: string): number => pendingReads.get(chatId) ?? 0;

function addPendingReads(stored: unknown): void {
  for (const [chatId, seq] of Object.entries(stored ?? {})) {
    if (isReadPosition(seq) && seq > pendingRead(chatId)) pendingReads.set(chatId, seq);
  }
}

export const restorePendingReads = (): void => addPendingReads(kvGet(STORED));

// Another tab may close before it sends its read positions, so each tab takes them over.
followSetting(STORED, addPendingReads);

function stopTimer(chatId: string): void {
  clearTimeout(readTimers.get(chatId));
  readTimers.delete(chatId);
}

export const stopReadTimers = (): void => [...readTimers.keys()].forEach(stopTimer);

function forgetRead(chatId: string): void {
  stopTimer(chatId);
  if (pendingReads.delete(chatId)) store();
}

historyPurged.on((chatId, isKept) => {
  if (!isKept) forgetRead(chatId);
});

/** For a new account. The stored copy is deleted with all settings. */
export const forgetAllReads = (): void => pendingReads.clear();

/**
 * Extends a read position over the user's own messages after it: they may get their `seq` only
 * after the others were seen.
 */
function pastOwn(chatId: string, seq: number): number {
  const { me, msgs } = state();
  let end = seq;
  for (const message of msgs[chatId] ?? [])
    if (message.seq === end + 1 && message.sender.id === me?.id) end += 1;
  return end;
}

/** Marks the chat as read up to a message: shown at once, sent to the server soon. */
export function markRead(chatId: string, seen: number): void {
  const chat = state().chats[chatId];
  const token = getToken();
  if (!isReadPosition(seen) || AppState.currentState !== 'active') return;
  const seq = pastOwn(chatId, seen);
  if (!chat?.role || seq <= (chat.last_read_seq || 0) || token === null) return;
  queueRead(chatId, seq, token);
  patchChat(chatId, { last_read_seq: seq, last_seq: Math.max(chat.last_seq || 0, seq) });
}

export function queueRead(chatId: string, seq: number, token: string): void {
  if (seq > pendingRead(chatId)) {
    pendingReads.set(chatId, seq);
    store();
  }
  stopTimer(chatId);
  const send = () => {
    readTimers.delete(chatId);
    void flushRead(chatId, token);
  };
  readTimers.set(chatId, setTimeout(send, SEND_DELAY_MS));
}

/** Sends the pending read position. It stays pending until the server confirms it. */
export async function flushRead(chatId: string, token: string): Promise<void> {
  const seq = pendingReads.get(chatId);
  const isCurrent = () => getToken() === token;
  if (!seq || !isCurrent() || !state().chats[chatId]?.role) return;
  if (readsInFlight.get(chatId) === token) return;
  readsInFlight.set(chatId, token);
  try {
    const answer = await ask('POST /chats/:id/read', { id: chatId, body: { seq } });
    if (isCurrent()) acknowledgeRead(chatId, answer?.last_read_seq);
  } catch (error) {
    if (isCurrent()) forgetDeniedChat(chatId, error);
  }
  if (readsInFlight.get(chatId) === token) readsInFlight.delete(chatId);
  const next = pendingRead(chatId);
  if (isCurrent() && next > seq && !readTimers.has(chatId)) queueRead(chatId, next, token);
}

export const hasPendingReads = (): boolean => pendingReads.size > 0;

/** Sends read positions from offline use, or whose request failed. */
export function flushPendingReads(): void {
  const token = getToken();
  if (token === null) return;
  for (const chatId of pendingReads.keys()) void flushRead(chatId, token);
}

/**
 * After a start: sends a read position that the chat record holds but the server lacks. The pending
 * one may not have been stored.
 */
export function resendRead({ id, role, last_seq, last_read_seq }: ChatRecord, told: number): void {
  const token = getToken();
  const seq = Math.min(last_read_seq, last_seq);
  if (role && token !== null && seq > told && seq > pendingRead(id)) queueRead(id, seq, token);
}

/** Drops the pending read position once the server has reached it. */
export function acknowledgeRead(chatId: string, seq: unknown): void {
  const pending = pendingReads.get(chatId);
  if (pending !== undefined && isReadPosition(seq) && seq >= pending) forgetRead(chatId);
}
