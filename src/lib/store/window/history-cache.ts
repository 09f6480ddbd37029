import { getToken } from '../../api';
import {
  deletionOfHistory,
  flushWrites,
  kvGet,
  kvSet,
  loadAround,
  loadMessages,
  saveMessages,
  type Statement,
  storedForm,
  updateExisting,
  writeNow,
} from '../../db';
import { isPrivateMessage, isProtectedChat } from '../../private-messages';
import type { ChatRecord, MessageRecord } from '../../records';
import { withoutPendingEdit } from '../pending-edits';
import { sessionSet } from '../session/session-memory';
import { state } from '../state';
import { logStorageFailure } from '../storage-failure';
import { revision } from './history-revision';

let lastTask: Promise<unknown> | undefined;

/** Runs writes, purges and clears of the stored history one after another, in call order. */
export function orderHistoryStorage<Result>(task: () => Promise<Result>): Promise<Result> {
  const run = lastTask ? lastTask.then(task, task) : task();
  lastTask = run;
  const end = () => {
    if (lastTask === run) lastTask = undefined;
  };
  run.then(end, end);
  return run;
}

// Replaces a stored copy unless the new one has a lower `rev`. -1 stands for a missing `rev`.
const UPDATE = `UPDATE messages AS cached SET data = incoming.value FROM json_each(?) AS incoming
WHERE cached.chat_id = ? AND cached.id = json_extract(incoming.value, '$.id')
AND COALESCE(json_extract(cached.data, '$.rev'), -1) <= json_extract(incoming.value, '$.rev')`;

// "WHERE true": without it, SQLite reads the ON of the conflict clause as that of a join.
const SAVE = `INSERT INTO messages (id, chat_id, seq, data)
SELECT json_extract(value, '$.id'), ?, json_extract(value, '$.seq'), value FROM json_each(?) WHERE true
ON CONFLICT(id) DO UPDATE SET chat_id = excluded.chat_id, seq = excluded.seq, data = excluded.data
WHERE COALESCE(json_extract(messages.data, '$.rev'), -1) <= COALESCE(json_extract(excluded.data, '$.rev'), -1)`;

/**
 * Writes messages to the stored history: "save" adds and replaces, "update" changes only stored
 * ones, "replace" deletes all others of the chat. Chats without membership and protected ones are
 * never stored, nor are private and unsent messages.
 */
export function writeHistoryCache(
  chatId: string,
  shown: readonly MessageRecord[],
  mode: 'save' | 'update' | 'replace' = 'save',
  isValid: () => boolean = () => true,
): Promise<void> {
  const chat = state().chats[chatId];
  if (!chat?.role || isProtectedChat(chat, chatId)) return Promise.resolve();
  const messages = shown.map(withoutPendingEdit);
  const unrevised = messages.filter((message) => message.rev == null);
  if (mode === 'save') saveMessages(chatId, unrevised);
  if (mode === 'update') updateExisting(chatId, unrevised);

  const rows = messages.filter(
    (message) =>
      message.seq != null &&
      !isPrivateMessage(message) &&
      (mode === 'replace' || message.rev != null),
  );
  if (rows.length === 0 && mode !== 'replace') return Promise.resolve();

  const token = getToken();
  const epoch = revision(chatId);
  const when = () => getToken() === token && revision(chatId) === epoch && isValid();
  const json = JSON.stringify(rows.map(storedForm));
  const write: Statement =
    mode === 'update'
      ? { sql: UPDATE, params: [json, chatId], when }
      : { sql: SAVE, params: [chatId, json], when };
  return orderHistoryStorage(async () => {
    await flushWrites(); // earlier queued writes must not land after this one
    await writeNow(...(mode === 'replace' ? [{ ...deletionOfHistory(chatId), when }] : []), write);
  });
}

/**
 * Chats whose visible history holds private messages. Those are never stored, so the stored history
 * has holes: it is written, but not read.
 */
const mixedHistoryChats = sessionSet<string>();

const mixedHistoryKey = (chatId: string) => `mixed-history:${chatId}`;

export const usesMixedHistory = (chat: ChatRecord): boolean =>
  !!chat.private_msg ||
  mixedHistoryChats.has(chat.id) ||
  kvGet<boolean>(mixedHistoryKey(chat.id)) === true;

export const forgetMixedHistory = (chatId: string): void => {
  mixedHistoryChats.delete(chatId);
};

/** Stores messages from the server. `hasPrivate`: whether the whole history holds private ones. */
export function cachePublicHistory(
  chat: ChatRecord,
  messages: readonly MessageRecord[],
  hasPrivate?: boolean,
): void {
  if (hasPrivate || messages.some(isPrivateMessage)) mixedHistoryChats.add(chat.id);
  else if (hasPrivate === false) mixedHistoryChats.delete(chat.id);
  if (isProtectedChat(chat, chat.id)) return;
  const key = mixedHistoryKey(chat.id);
  if (hasPrivate !== undefined && hasPrivate !== !!kvGet(key)) kvSet(key, hasPrivate);
  writeHistoryCache(chat.id, messages).catch(logStorageFailure);
}

/** Whether the chat's stored history may be shown. */
export const hasStoredHistory = (chat: ChatRecord): boolean =>
  !!chat.role && !isProtectedChat(chat, chat.id) && !usesMixedHistory(chat);

/** The stored messages around a place, or the newest ones; none when they can't be read. */
export const storedRows = (
  chatId: string,
  seq: number | undefined,
  before = 19,
  after = 20,
): Promise<MessageRecord[]> =>
  (seq === undefined
    ? loadMessages(chatId, before + 1 + after)
    : loadAround(chatId, seq, before, after)
  ).catch(() => []);
