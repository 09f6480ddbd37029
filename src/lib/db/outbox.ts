import {
  askBeforeClosing,
  awaitReturn,
  isOutOfReach,
  letGo,
  take,
  takeRows,
} from '@/platform/sqlite-tabs';
import type { OutboxEntryRecord } from '../records';
import { completeUnsent } from '../records/complete';
import { parseRows, prepareStorage, type Statement, writeNow } from './database';

/** What the user wrote and the server has not accepted, in the order it was written. */
const entries = new Map<string, OutboxEntryRecord>();

/** Whatever this run has had in memory: its row may outlive it a little, and is not news. */
const known = new Set<string>();

let clears = 0;

export function forgetOutbox(): void {
  clears += 1;
  for (const id of entries.keys()) letGo(id);
  entries.clear();
}

export const UNSENT = 'SELECT data FROM outbox ORDER BY created_at, rowid';

const readUnsent = async () =>
  completeUnsent(parseRows(await (await prepareStorage()).getAllAsync(UNSENT)));

/** Of the rows read, those that are this tab's to send. */
export const ownUnsent = (rows: OutboxEntryRecord[]): Promise<OutboxEntryRecord[]> =>
  takeRows(readUnsent, rows);

/** To be asked for before reading the table: its rows count only if nothing was cleared meanwhile. */
export function outboxReader(): (rows: OutboxEntryRecord[]) => void {
  const before = clears;
  return (rows) => {
    if (clears !== before) return;
    const newer = [...entries];
    entries.clear();
    for (const row of rows) {
      entries.set(row.id, row);
      known.add(row.id);
    }
    for (const [id, entry] of newer) entries.set(id, entry);
  };
}

/** Takes over what was written in another tab that is closed now, and gives the number of messages. */
export async function adoptUnsent(): Promise<number> {
  const receive = outboxReader();
  const readNews = async () => (await readUnsent()).filter(({ id }) => !known.has(id));
  if ((await readNews()).length === 0) return 0;
  await awaitReturn();
  const news = await takeRows(readNews);
  receive(news);
  return news.length;
}

let isWarned = false;

/** Where a page has no storage at all, messages are sent from memory: the user would sooner have that than none. */
async function write(statement: Statement): Promise<void> {
  try {
    await writeNow(statement);
  } catch (error) {
    if (!isOutOfReach(error)) throw error;
    if (!isWarned) askBeforeClosing(() => entries.size > 0);
    isWarned = true;
  }
}

/** Settles when the entry is on disk; only then may the message be sent. */
export async function outboxAdd(entry: OutboxEntryRecord): Promise<void> {
  const before = entries.get(entry.id);
  entries.set(entry.id, entry);
  known.add(entry.id);
  void take(entry.id);
  try {
    await write({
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

const deleteRow = (id: string) => write({ sql: 'DELETE FROM outbox WHERE id = ?', params: [id] });

/** `keepUntilWritten`: the entry stays in memory until its row is gone, so that a failure loses nothing. */
export async function outboxRemove(id: string, keepUntilWritten = false): Promise<void> {
  const held = entries.get(id);
  if (!keepUntilWritten) entries.delete(id);
  await deleteRow(id);
  if (keepUntilWritten && entries.get(id) === held) entries.delete(id);
  if (!entries.has(id)) letGo(id);
}

/** For a message that the server has: its row goes once the history holds it, so that a crash shows it all the same. */
export async function outboxAccepted(id: string, stored: Promise<unknown>): Promise<void> {
  entries.delete(id);
  await stored;
  await deleteRow(id);
  letGo(id);
}

/** In the order written: a text may enter before an earlier file that was still being copied. */
export const outboxAll = (chatId?: string): OutboxEntryRecord[] =>
  [...entries.values()]
    .filter((entry) => chatId === undefined || entry.chat_id === chatId)
    .sort((a, b) => a.created_at - b.created_at);

/** What goes out by itself as soon as it can: all but what the server has refused. */
export const outboxWaiting = (chatId?: string): OutboxEntryRecord[] =>
  outboxAll(chatId).filter(({ refusal }) => refusal === undefined);

export const outboxGet = (id: string): OutboxEntryRecord | undefined => entries.get(id);
