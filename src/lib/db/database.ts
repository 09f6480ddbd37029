import { type Database, openDatabase } from '@/platform/sqlite';
import { PERF_LOCAL } from '../perf-switch';
import { createWriteQueue } from './write-queue';

/** `when` is asked as the batch's turn comes: a statement that is no longer wanted is left out. */
export interface Statement {
  sql: string;
  params: (string | number | null)[];
  when?: () => boolean;
}

// synchronous = FULL: a message in the outbox survives a power cut.
const SCHEMA = `
PRAGMA journal_mode = WAL;
PRAGMA synchronous = FULL;
CREATE TABLE IF NOT EXISTS kv (k TEXT PRIMARY KEY, v TEXT);
CREATE TABLE IF NOT EXISTS chats (id TEXT PRIMARY KEY, data TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS messages (id TEXT PRIMARY KEY, chat_id TEXT NOT NULL, seq INTEGER, data TEXT NOT NULL);
CREATE INDEX IF NOT EXISTS messages_chat ON messages (chat_id, seq);
CREATE TABLE IF NOT EXISTS outbox (id TEXT PRIMARY KEY, chat_id TEXT NOT NULL, data TEXT NOT NULL, created_at INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS private_request_outbox (id TEXT PRIMARY KEY, account_id TEXT NOT NULL, chat_id TEXT NOT NULL, data TEXT NOT NULL, created_at INTEGER NOT NULL, parts INTEGER NOT NULL, ready INTEGER NOT NULL);
`;

type Opened = (rows: { k: string; v: string }[]) => void;
let onOpened: Opened = () => undefined;

/** The settings take the key-value rows as the database opens. */
export const receiveSettings = (receive: Opened): void => {
  onOpened = receive;
};

const SETTINGS = 'SELECT k, v FROM kv';

async function open(): Promise<Database> {
  const database = await openDatabase(PERF_LOCAL ? 'pondo-perf.db' : 'pondo.db');
  try {
    const readSettings = () => database.getAllAsync<{ k: string; v: string }>(SETTINGS);
    // Both at once, as nothing is drawn before the settings are read. Only a first start has no table for them yet.
    const reading = readSettings().catch(() => undefined);
    await database.execAsync(SCHEMA);
    onOpened((await reading) ?? (await readSettings()));
    return database;
  } catch (error) {
    await database.closeAsync().catch(() => undefined);
    throw error;
  }
}

let opening: Promise<Database> | undefined;

/** Opens the database once and shares it; after a failure the next call tries again. */
export function prepareStorage(): Promise<Database> {
  opening ??= open().catch((error: unknown) => {
    opening = undefined;
    throw error;
  });
  return opening;
}

async function runBatch(batch: Statement[]): Promise<void> {
  const database = await prepareStorage();
  const wanted = batch.filter((statement) => statement.when?.() ?? true);
  const [first] = wanted;
  if (!first) return;
  if (wanted.length === 1) {
    await database.runAsync(first.sql, first.params);
    return;
  }
  await database.withTransactionAsync(async () => {
    const prepared = new Map<string, Awaited<ReturnType<Database['prepareAsync']>>>();
    try {
      for (const { sql, params } of wanted) {
        let statement = prepared.get(sql);
        if (!statement) {
          statement = await database.prepareAsync(sql);
          prepared.set(sql, statement);
        }
        await statement.executeAsync(params);
      }
    } finally {
      // On phones a statement that failed reports it again here; the others must be closed all the same.
      await Promise.allSettled(
        Array.from(prepared.values(), (statement) => statement.finalizeAsync()),
      );
    }
  });
}

// Everything but the outbox is a cache: a batch lost here comes back with the server's next answer.
const queue = createWriteQueue<Statement>(runBatch, () => undefined);

export const queueWrite = queue.enqueue;
export const dropWrites = queue.drop;

/** One batch, run after all that were started before it; more than one statement is one transaction. */
export const writeNow = queue.immediate;

/** Settles when everything queued so far is written. */
export const flushWrites = queue.flush;

/** The rows' JSON values; a row that can't be read counts as missing. */
export function parseRows<T>(rows: { data: string }[]): T[] {
  const parsed: T[] = [];
  for (const row of rows) {
    try {
      parsed.push(JSON.parse(row.data) as T);
    } catch {
      // the server has it
    }
  }
  return parsed;
}
