/*
 * Reads and writes the chat history stored on the device. The loaders share one query helper for a
 * single chat, cut its rows at the first gap in the numbering and return the stored messages in
 * ascending order, so a caller gets an unbroken stretch. Saves and updates are queued under a key
 * per message and leave out private messages; clearing a chat drops those queued writes before it
 * deletes the rows.
 */
import { isPrivateMessage, PRIVATE_SEQUENCE_START } from '../private-messages';
import type { MessageRecord } from '../records';
import { completeMessages } from '../records/complete';
import { dropWrites, parseRows, queueWrite, readRows, type Statement, writeNow } from './database';
import { outboxAll } from './outbox';

const PAGE = 40;

/** The leading rows whose numbers follow each other without a gap. */
function contiguousRun<Row extends { seq: number | null }>(
  rows: readonly Row[],
  start: number,
  step: 1 | -1,
): Row[] {
  // The row at index i must have the number start + step * i: downward from 50, the rows 50, 49,
  // 47 stop at index 2, which keeps two. If the first row isn't `start`, the result is empty.
  const gap = rows.findIndex((row, index) => row.seq !== start + step * index);
  return rows.slice(0, gap < 0 ? rows.length : gap);
}

/**
 * `condition` becomes part of the SQL text, so values belong in `params`, with the chat id first
 * for the leading placeholder.
 */
async function select(condition: string, params: (string | number)[]): Promise<MessageRecord[]> {
  const rows = await readRows<{ data: string }>(
    `SELECT data FROM messages WHERE chat_id = ? AND ${condition}`,
    params,
  );
  return completeMessages(parseRows(rows));
}

const downward = (rows: MessageRecord[], from: number) => contiguousRun(rows, from, -1).reverse();

/** The newest stored messages up to the first gap, then the unsent ones. */
export async function loadMessages(chatId: string, limit = PAGE): Promise<MessageRecord[]> {
  const rows = await select('seq IS NOT NULL ORDER BY seq DESC LIMIT ?', [chatId, limit]);
  // Starts at the newest row itself, so only gaps below it cut the list; the 0 merely stands in
  // when there are no rows.
  const stored = downward(rows, rows[0]?.seq ?? 0);
  const unsent = outboxAll(chatId).map((entry) => ({ ...entry, status: 'failed' as const }));
  return [...stored, ...unsent];
}

export const loadBefore = async (
  chatId: string,
  seq: number,
  limit = PAGE,
): Promise<MessageRecord[]> =>
  downward(await select('seq < ? ORDER BY seq DESC LIMIT ?', [chatId, seq, limit]), seq - 1);

export const loadAfter = async (
  chatId: string,
  seq: number,
  limit = PAGE,
): Promise<MessageRecord[]> =>
  contiguousRun(await select('seq > ? ORDER BY seq LIMIT ?', [chatId, seq, limit]), seq + 1, 1);

/** The stored messages around `seq`; none if that message isn't stored. */
export async function loadAround(
  chatId: string,
  seq: number,
  before: number,
  after: number,
): Promise<MessageRecord[]> {
  const rows = await select('seq BETWEEN ? AND ? ORDER BY seq', [
    chatId,
    seq - before,
    seq + after,
  ]);
  const at = rows.findIndex((row) => row.seq === seq);
  if (at < 0) return [];
  // With 7, 9, 10, 11 and 13 stored, a call around 10 gives 9, 10, 11.
  return [
    ...downward(rows.slice(0, at).reverse(), seq - 1),
    ...contiguousRun(rows.slice(at), seq, 1),
  ];
}

/** The message without the fields that only this device knows. */
export const storedForm = ({ status: _status, local_uri: _uri, ...message }: MessageRecord) =>
  message;

export function saveMessages(chatId: string, messages: readonly MessageRecord[]): void {
  for (const message of messages) {
    if (message.seq == null || isPrivateMessage(message)) continue;
    queueWrite(`message:${chatId}:save:${message.id}`, {
      sql: 'INSERT OR REPLACE INTO messages (id, chat_id, seq, data) VALUES (?, ?, ?, ?)',
      params: [message.id, chatId, message.seq, JSON.stringify(storedForm(message))],
    });
  }
}

/** Updates stored messages; doesn't add missing ones. */
export function updateExisting(chatId: string, messages: readonly MessageRecord[]): void {
  for (const message of messages) {
    if (isPrivateMessage(message)) continue;
    queueWrite(`message:${chatId}:update:${message.id}`, {
      sql: 'UPDATE messages SET data = ? WHERE chat_id = ? AND id = ?',
      params: [JSON.stringify(storedForm(message)), chatId, message.id],
    });
  }
}

export const deletionOfHistory = (chatId: string): Statement => ({
  sql: 'DELETE FROM messages WHERE chat_id = ?',
  params: [chatId],
});

/** Deletes a chat's stored history, but not its unsent messages. */
export async function clearMessages(chatId: string): Promise<void> {
  // Must come before the deletion: a save still in the queue could otherwise run after it and
  // bring a message back.
  dropWrites((key) => key.startsWith(`message:${chatId}:`));
  await writeNow(deletionOfHistory(chatId));
}

/**
 * Either sign is enough: a number in the private range, or the flag in the JSON, where SQLite
 * reads true as 1. A row without a number is matched by the flag alone.
 */
export const purgePrivateHistory = (chatId: string): Promise<void> =>
  writeNow({
    sql: `DELETE FROM messages WHERE chat_id = ? AND (seq >= ? OR json_extract(data, '$.private') = 1)`,
    params: [chatId, PRIVATE_SEQUENCE_START],
  });
