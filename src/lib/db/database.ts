import { type Database, deleteDatabase, openDatabase } from '@/platform/sqlite';
import { hasStorage, inOneTab } from '@/platform/sqlite-tabs';
import { inOrder } from '../in-order';
import { PERF_LOCAL } from '../perf-switch';
import { isReplaced, type Mark, ownMark } from './session-mark';
import { createWriteQueue } from './write-queue';

/** `when` is called right before the batch runs; false skips the statement. */
export interface Statement {
  sql: string;
  params: (string | number | null)[];
  when?: () => boolean;
  /** For data that can't be fetched again: a failed write is retried later, the latest per key. */
  keep?: string;
}

// Never change existing tables: new fields of a row go into its `data`. A new column would pass
// every check and fail in all installed apps.
// synchronous = FULL: a message in the outbox survives a power cut.
// secure_delete: deleted data are also erased from the file, at no measurable cost.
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
 * `receive` gets the settings when the database opens, and again after a failure. It returns
 * statements to run before anything else is read.
 */
export const receiveSettings = (receive: Opened): void => {
  onOpened = receive;
};

/** In order of their last write, since replacing a row gives it a new rowid. */
const SETTINGS = 'SELECT k, v FROM kv ORDER BY rowid';

/** The settings as read when the database opened; undefined once something has been written. */
let settingsAtOpen: Settings | undefined;

const FILE = PERF_LOCAL ? 'pondo-perf.db' : 'pondo.db';

/** Whether the file is damaged beyond repair, so that only a new one helps. */
const isDamaged = (error: unknown): boolean =>
  /image is malformed|file is not a database/.test(String(error));

async function openFile(): Promise<Database> {
  const database = await openDatabase(FILE);
  try {
    const readSettings = () => database.getAllAsync<Settings[number]>(SETTINGS);
    // Runs both at once, because nothing is drawn before the settings are read. Only on the first
    // start is there no table yet.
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

/** Runs `work` once and shares its result; after a failure or `forget`, runs it again. */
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

type Call =
  | { read: Query }
  | { write: Query[]; session?: Mark }
  | { startAfresh: Query[] }
  | 'settings';

/** Includes the writes of other tabs: a connection has only one transaction at a time. */
const writeInOrder = inOrder();

const callHost = inOneTab(openHere, async (call: Call): Promise<unknown> => {
  const database = await openHere();
  if (call === 'settings') return settingsAtOpen ?? database.getAllAsync(SETTINGS);
  if ('read' in call) return read(call.read);
  settingsAtOpen = undefined;
  if ('write' in call) {
    return writeInOrder(async () => {
      // A tab that wakes up still writes for the session that it had before it slept.
      if (await isReplaced(call.session)) throw new Error('storage_of_somebody_else');
      return orRenew((file) => write(file, call.write));
    });
  }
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
    prepareStorage.forget(); // checks the session again: a sign-out may have failed
    throw error;
  }
}

/** Opens the database once, unless another tab has it; after a failure, tries again. */
export const prepareStorage = shared(async () => {
  const first = await onOpened((await askHost('settings')) as Settings);
  if (first.length > 0) await askHost({ write: first });
  return hasStorage() ? openHere() : undefined;
});

export async function readRows<Row>(sql: string, params: Statement['params'] = []): Promise<Row[]> {
  await prepareStorage();
  return (await askHost({ read: { sql, params } })) as Row[];
}

/**
 * Tables to rescue from a damaged file: data that the server doesn't have, and the chat list, which
 * is shown until the server answers.
 */
const SAVED_TABLES = ['kv', 'outbox', 'private_request_outbox', 'chats'];

type Row = Record<string, string | number>;

/** No page of the file has more rows. */
const ROWS_OF_A_PAGE = 200;
const MOST_MISSES = 1_000;

/**
 * Reads the intact rows of a damaged table one by one, because a damaged page fails every query
 * that touches it. Rows that are often rewritten lie far apart, so the steps over a long gap grow.
 */
async function intactRows(damaged: Database, table: string): Promise<Row[]> {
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

/** Reads what it can from a damaged file and deletes it. Undefined: it couldn't be opened. */
async function salvage(damaged: Database | undefined): Promise<Query[]> {
  const saved: Query[] = [];
  for (const table of SAVED_TABLES) {
    const rows = await damaged
      ?.getAllAsync<Row>(`SELECT * FROM ${table}`)
      .catch(() => intactRows(damaged, table));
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

/** Replaces the file by a new one. `clearAway` deletes the old one and returns what to restore. */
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

/** Runs `work` on the file. If the file is damaged, replaces it and runs `work` again. */
async function orRenew<Result>(work: (file: Database) => Promise<Result>): Promise<Result> {
  const file = await openHere();
  try {
    return await work(file);
  } catch (error) {
    if (!isDamaged(error)) throw error;
    return work(await exchange(salvage));
  }
}

/** Reads don't queue behind writes, except while a damaged file is being replaced. */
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
      // On phones, a failed statement throws again here; the others must be closed anyway.
      await Promise.allSettled(
        Array.from(prepared.values(), (statement) => statement.finalizeAsync()),
      );
    }
  });
}

/** Leaves out `when`: functions can't be sent to the tab that has the storage. */
const queriesOf = (statements: readonly Query[]): Query[] =>
  statements.map(({ sql, params }) => ({ sql, params }));

/** Writes that failed because the disk is full or the tab with the storage is suspended. */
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
    await askHost({ write: queriesOf(wanted), session: await ownMark() });
    pause = FIRST_PAUSE_MS;
  } catch (error) {
    for (const statement of wanted) if (statement.keep) missed.set(statement.keep, statement);
    if (missed.size > 0) retry ??= setTimeout(writeMissed, pause);
    throw error;
  }
}

// Errors are ignored: apart from statements with `keep`, keyed writes only cache what the
// server will send again.
const queue = createWriteQueue<Statement>(runBatch, () => undefined);

export const queueWrite = queue.enqueue;
export const dropWrites = queue.drop;

/** Runs the statements as one batch, in one transaction, after all batches started before. */
export const writeNow = queue.immediate;

/** Settles when everything queued so far is written. */
export const flushWrites = queue.flush;

/** For a disk too full even for a deletion: deletes the whole file to make room. */
export async function startAfresh(...statements: Query[]): Promise<void> {
  await askHost({ startAfresh: queriesOf(statements) });
}

/** The rows' parsed JSON, without the rows that can't be read. */
export function parseRows<T>(rows: { data: string }[]): T[] {
  const parsed: T[] = [];
  for (const row of rows) {
    try {
      parsed.push(JSON.parse(row.data) as T);
    } catch {
      // a damaged row
    }
  }
  return parsed;
}
