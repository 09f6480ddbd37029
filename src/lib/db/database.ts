import { type Database, deleteDatabase, openDatabase } from '@/platform/sqlite';
import { hasStorage, inOneTab } from '@/platform/sqlite-tabs';
import { inOrder } from '../in-order';
import { PERF_LOCAL } from '../perf-switch';
import { createWriteQueue } from './write-queue';

/** `when` is asked as the batch's turn comes: a statement that is no longer wanted is left out. */
export interface Statement {
  sql: string;
  params: (string | number | null)[];
  when?: () => boolean;
  /** For what nobody else can give back: the key under which it is written later if the storage doesn't take it now. */
  keep?: string;
}

// Tables that a device has already are never changed: what is new about a row goes into its `data`. A new column would
// pass every check and fail in each installed app.
// synchronous = FULL: a message in the outbox survives a power cut. secure_delete: what is deleted is also gone from
// the file, which costs nothing that could be measured.
const SCHEMA = `
PRAGMA journal_mode = WAL;
PRAGMA synchronous = FULL;
PRAGMA secure_delete = ON;
CREATE TABLE IF NOT EXISTS kv (k TEXT PRIMARY KEY, v TEXT);
CREATE TABLE IF NOT EXISTS chats (id TEXT PRIMARY KEY, data TEXT NOT NULL);
CREATE TABLE IF NOT EXISTS messages (id TEXT PRIMARY KEY, chat_id TEXT NOT NULL, seq INTEGER, data TEXT NOT NULL);
CREATE INDEX IF NOT EXISTS messages_chat ON messages (chat_id, seq);
CREATE TABLE IF NOT EXISTS outbox (id TEXT PRIMARY KEY, chat_id TEXT NOT NULL, data TEXT NOT NULL, created_at INTEGER NOT NULL);
CREATE TABLE IF NOT EXISTS private_request_outbox (id TEXT PRIMARY KEY, account_id TEXT NOT NULL, chat_id TEXT NOT NULL, data TEXT NOT NULL, created_at INTEGER NOT NULL, parts INTEGER NOT NULL, ready INTEGER NOT NULL);
`;

type Settings = { k: string; v: string }[];
type Query = Pick<Statement, 'sql' | 'params'>;
type Opened = (rows: Settings) => Promise<Query[]>;
let onOpened: Opened = () => Promise.resolve([]);

/**
 * The settings get the key-value rows as the database opens, and again after a failure. They answer with what to write
 * before anything else is read.
 */
export const receiveSettings = (receive: Opened): void => {
  onOpened = receive;
};

/** In the order in which they were last written, as replacing a row gives it a new place. */
const SETTINGS = 'SELECT k, v FROM kv ORDER BY rowid';

/** Read as the database opens; true until something is written. */
let settingsAtOpen: Settings | undefined;

const FILE = PERF_LOCAL ? 'pondo-perf.db' : 'pondo.db';

/** Whether the file itself is beyond repair: then only a new one helps. */
const isDamaged = (error: unknown): boolean =>
  /image is malformed|file is not a database/.test(String(error));

async function openFile(): Promise<Database> {
  const database = await openDatabase(FILE);
  try {
    const readSettings = () => database.getAllAsync<Settings[number]>(SETTINGS);
    // Both at once, as nothing is drawn before the settings are read. Only a first start has no table for them yet.
    const reading = readSettings().catch(() => undefined);
    await database.execAsync(SCHEMA);
    settingsAtOpen = (await reading) ?? (await readSettings());
    return database;
  } catch (error) {
    await database.closeAsync().catch(() => undefined);
    throw error;
  }
}

async function open(): Promise<Database> {
  try {
    return await openFile();
  } catch (error) {
    if (!isDamaged(error)) throw error;
    const saved = await salvage(await openDatabase(FILE).catch(() => undefined));
    return restore(await openFile(), saved);
  }
}

/** Shares what the work gives; after a failure, or once that is forgotten, the next call tries again. */
function shared<Result>(work: () => Promise<Result>) {
  let running: Promise<Result> | undefined;
  const share = () =>
    (running ??= work().catch((error: unknown) => {
      running = undefined;
      throw error;
    }));
  share.forget = () => {
    running = undefined;
  };
  return share;
}

const openHere = shared(open);

type Call = { read: Query } | { write: Query[] } | { startAfresh: Query[] } | 'settings';

/** Also for what several tabs write: a connection has one transaction at a time. */
const writeInOrder = inOrder();

const callHost = inOneTab(openHere, async (call: Call): Promise<unknown> => {
  const database = await openHere();
  if (call === 'settings') return settingsAtOpen ?? database.getAllAsync(SETTINGS);
  if ('read' in call) return read(call.read);
  settingsAtOpen = undefined;
  if ('write' in call) return writeInOrder(() => orRenew((file) => write(file, call.write)));
  return writeInOrder(async () => {
    await exchange(async (file) => {
      await remove(file);
      return call.startAfresh;
    });
  });
});

async function askHost(call: Call): Promise<unknown> {
  try {
    return await callHost(call);
  } catch (error) {
    prepareStorage.forget(); // a sign-out may have failed to clear the storage
    throw error;
  }
}

/** Opens the database once and shares it, unless another tab has it; after a failure the next call tries again. */
export const prepareStorage = shared(async () => {
  const first = await onOpened((await askHost('settings')) as Settings);
  if (first.length > 0) await askHost({ write: first });
  return hasStorage() ? openHere() : undefined;
});

export async function readRows<Row>(sql: string, params: Statement['params'] = []): Promise<Row[]> {
  await prepareStorage();
  return (await askHost({ read: { sql, params } })) as Row[];
}

/** What the server can't give back, and the chat list, which is to be seen until it does. */
const SAVED_TABLES = ['kv', 'outbox', 'private_request_outbox', 'chats'];

type Row = Record<string, string | number>;

/** No page has more rows. */
const ROWS_OF_A_PAGE = 200;
const MOST_MISSES = 1_000;

/**
 * The rows on sound pages, asked for one by one: a page that can't be read fails every query that touches it. Rows that
 * are often rewritten lie far apart, so the steps over a long gap grow.
 */
async function soundRows(damaged: Database, table: string): Promise<Row[]> {
  const rows: Row[] = [];
  let place = 0;
  for (let misses = 0; misses < MOST_MISSES;) {
    try {
      const next = `SELECT rowid AS place, * FROM ${table} WHERE rowid >= ${place} ORDER BY rowid LIMIT 1`;
      const found = await damaged.getFirstAsync<Row>(next);
      if (!found) break;
      const { place: at, ...row } = found;
      rows.push(row);
      place = Number(at) + 1;
      misses = 0;
    } catch {
      misses += 1;
      place += misses < ROWS_OF_A_PAGE ? 1 : Math.ceil(place / 20);
    }
  }
  return rows;
}

/** Takes out of a damaged file what can still be read of it, and deletes it. Some can't even be opened. */
async function salvage(damaged: Database | undefined): Promise<Query[]> {
  const saved: Query[] = [];
  for (const table of SAVED_TABLES) {
    const rows = await damaged
      ?.getAllAsync<Row>(`SELECT * FROM ${table}`)
      .catch(() => soundRows(damaged, table));
    for (const row of rows ?? []) {
      const names = Object.keys(row);
      const places = names.map(() => '?').join(', ');
      const sql = `INSERT OR REPLACE INTO ${table} (${names.join(', ')}) VALUES (${places})`;
      saved.push({ sql, params: Object.values(row) });
    }
  }
  await remove(damaged);
  return saved;
}

async function remove(database: Database | undefined): Promise<void> {
  await database?.closeAsync().catch(() => undefined);
  await deleteDatabase(FILE);
}

async function restore(database: Database, saved: Query[]): Promise<Database> {
  if (saved.length > 0) await write(database, saved);
  settingsAtOpen = undefined;
  return database;
}

/** Puts a new file in the place of the present one. `clearAway` removes that, and gives what is to be in the new one. */
async function exchange(clearAway: (file: Database) => Promise<Query[]>): Promise<Database> {
  let saved: Query[];
  try {
    saved = await clearAway(await openHere());
  } finally {
    openHere.forget();
    prepareStorage.forget();
  }
  return restore(await openHere(), saved);
}

/** Works with the file, and once more with a new one in its place when it turns out to be damaged. */
async function orRenew<Result>(work: (file: Database) => Promise<Result>): Promise<Result> {
  const file = await openHere();
  try {
    return await work(file);
  } catch (error) {
    if (!isDamaged(error)) throw error;
    return work(await exchange(salvage));
  }
}

/** Reads don't wait for writes, unless the file has to be exchanged, or was meanwhile. */
async function read({ sql, params }: Query): Promise<unknown[]> {
  const first = await openHere();
  try {
    return await first.getAllAsync(sql, params);
  } catch (error) {
    return writeInOrder(async () => {
      if (!isDamaged(error) && first === (await openHere())) throw error;
      return orRenew((file) => file.getAllAsync(sql, params));
    });
  }
}

async function write(database: Database, batch: Query[]): Promise<void> {
  const [first] = batch;
  if (first && batch.length === 1) {
    await database.runAsync(first.sql, first.params);
    return;
  }
  await database.withTransactionAsync(async () => {
    const prepared = new Map<string, Awaited<ReturnType<Database['prepareAsync']>>>();
    try {
      for (const { sql, params } of batch) {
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

/** Another tab may have the storage: functions don't get there. */
const queriesOf = (statements: readonly Query[]): Query[] =>
  statements.map(({ sql, params }) => ({ sql, params }));

/** What the storage didn't take: its disk is full, or the tab that has it sleeps. */
const missed = new Map<string, Statement>();

const FIRST_PAUSE_MS = 10_000;
const LONGEST_PAUSE_MS = 300_000;
let pause = FIRST_PAUSE_MS;
let retry: ReturnType<typeof setTimeout> | undefined;

function writeMissed(): void {
  retry = undefined;
  pause = Math.min(2 * pause, LONGEST_PAUSE_MS);
  const again = [...missed.values()];
  missed.clear();
  queue.immediate(...again).catch(() => undefined);
}

async function runBatch(batch: Statement[]): Promise<void> {
  let wanted = batch;
  try {
    await prepareStorage();
    wanted = batch.filter((statement) => statement.when?.() ?? true);
    if (wanted.length === 0) return;
    await askHost({ write: queriesOf(wanted) });
    pause = FIRST_PAUSE_MS;
  } catch (error) {
    for (const statement of wanted) if (statement.keep) missed.set(statement.keep, statement);
    if (missed.size > 0) retry ??= setTimeout(writeMissed, pause);
    throw error;
  }
}

// But for what is kept, everything written by key is a cache: it comes back with the server's next answer.
const queue = createWriteQueue<Statement>(runBatch, () => undefined);

export const queueWrite = queue.enqueue;
export const dropWrites = queue.drop;

/** One batch, run after all that were started before it; more than one statement is one transaction. */
export const writeNow = queue.immediate;

/** Settles when everything queued so far is written. */
export const flushWrites = queue.flush;

/** For a disk so full that it takes not even a deletion: removing the whole file makes room. */
export async function startAfresh(...statements: Query[]): Promise<void> {
  await askHost({ startAfresh: queriesOf(statements) });
}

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
