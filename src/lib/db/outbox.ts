import type { OutboxEntryRecord } from '../records';
import { writeNow } from './database';

/** What the user wrote and the server has not accepted, in the order it was written. */
const entries = new Map<string, OutboxEntryRecord>();

let clears = 0;

export function forgetOutbox(): void {
  clears += 1;
  entries.clear();
}

/** To be asked for before reading the table: its rows count only if nothing was cleared meanwhile. */
export function outboxReader(): (rows: OutboxEntryRecord[]) => void {
  const before = clears;
  return (rows) => {
    if (clears !== before) return;
    const newer = [...entries];
    entries.clear();
    for (const row of rows) entries.set(row.id, row);
    for (const [id, entry] of newer) entries.set(id, entry);
  };
}

/** Settles when the entry is on disk; only then may the message be sent. */
export async function outboxAdd(entry: OutboxEntryRecord): Promise<void> {
  const before = entries.get(entry.id);
  entries.set(entry.id, entry);
  try {
    await writeNow({
      sql: 'INSERT OR REPLACE INTO outbox (id, chat_id, data, created_at) VALUES (?, ?, ?, ?)',
      params: [entry.id, entry.chat_id, JSON.stringify(entry), entry.created_at],
    });
  } catch (error) {
    if (entries.get(entry.id) === entry) {
      if (before) entries.set(entry.id, before);
      else entries.delete(entry.id);
    }
    throw error;
  }
}

/** `keepUntilWritten`: the entry stays in memory until its row is gone, so that a failure loses nothing. */
export async function outboxRemove(id: string, keepUntilWritten = false): Promise<void> {
  const held = entries.get(id);
  if (!keepUntilWritten) entries.delete(id);
  await writeNow({ sql: 'DELETE FROM outbox WHERE id = ?', params: [id] });
  if (keepUntilWritten && entries.get(id) === held) entries.delete(id);
}

/** For a message that the server has: its row goes once the history holds it, so that a crash shows it all the same. */
export async function outboxAccepted(id: string, stored: Promise<unknown>): Promise<void> {
  entries.delete(id);
  await stored;
  await writeNow({ sql: 'DELETE FROM outbox WHERE id = ?', params: [id] });
}

/** In the order written: a text may enter before an earlier file that was still being copied. */
export const outboxAll = (chatId?: string): OutboxEntryRecord[] =>
  [...entries.values()]
    .filter((entry) => chatId === undefined || entry.chat_id === chatId)
    .sort((a, b) => a.created_at - b.created_at);

export const outboxGet = (id: string): OutboxEntryRecord | undefined => entries.get(id);
