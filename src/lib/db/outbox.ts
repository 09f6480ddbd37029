import { askBeforeClosing } from '@/platform/page';
import { awaitReturn, claim, claimRows, release } from '@/platform/tab-claims';
import { copyAddress } from '../outgoing-copies';
import type { OutboxEntryRecord } from '../records';
import { completeUnsent } from '../records/complete';
import { sameJson } from '../same-json';
import { parseRows, readRows, writeNow } from './database';
import { accountId } from './settings';

/** Messages that the server hasn't accepted yet, in the order in which they were added. */
const entries = new Map<string, OutboxEntryRecord>();

/** The entries as they are on disk. If the disk is full, one may be missing or outdated. */
const stored = new Map<string, OutboxEntryRecord>();

/**
 * Ids of all messages that this run has had in memory. Their rows may exist a moment longer, and
 * must not be taken for another tab's.
 */
const known = new Set<string>();

let clears = 0;

export function forgetOutbox(): void {
  clears += 1;
  for (const id of entries.keys()) release(id);
  entries.clear();
  stored.clear();
}

export const UNSENT = 'SELECT data FROM outbox ORDER BY created_at, rowid';

const deletion = (id: string) => ({ sql: 'DELETE FROM outbox WHERE id = ?', params: [id] });

/** This account's stored messages. Deletes another account's, left by a failed sign-out. */
export function unsentIn(rows: OutboxEntryRecord[]): OutboxEntryRecord[] {
  const account = accountId();
  const isForeign = ({ sender }: OutboxEntryRecord) =>
    account !== null && sender.id !== '' && sender.id !== account;
  const unsent = completeUnsent(rows);
  const foreign = unsent.filter(isForeign).map(({ id }) => deletion(id));
  if (foreign.length > 0) writeNow(...foreign).catch(() => undefined);
  return unsent.filter((entry) => !isForeign(entry));
}

const readUnsent = async () => unsentIn(parseRows(await readRows(UNSENT)));

/** The rows that belong to this tab, because no other open tab has them. */
export const ownUnsent = (rows: OutboxEntryRecord[]): Promise<OutboxEntryRecord[]> =>
  claimRows(readUnsent, rows);

/** Call it before reading the table: rows read before a clearing are then ignored. */
export function outboxReader(): (rows: OutboxEntryRecord[]) => void {
  const before = clears;
  return (rows) => {
    if (clears !== before) return;
    const newer = [...entries];
    entries.clear();
    for (const row of rows) {
      entries.set(row.id, row);
      stored.set(row.id, row);
      known.add(row.id);
    }
    for (const [id, entry] of newer) entries.set(id, entry);
  };
}

/** Takes over messages from a tab that has been closed; returns how many. */
export async function adoptUnsent(): Promise<number> {
  const receive = outboxReader();
  const readNews = async () => (await readUnsent()).filter(({ id }) => !known.has(id));
  if ((await readNews()).length === 0) return 0;
  await awaitReturn();
  const news = await claimRows(readNews);
  receive(news);
  return news.length;
}

/** Whether another open tab has unsent messages. */
export const hasUnsentElsewhere = async (): Promise<boolean> =>
  (await readUnsent()).some(({ id }) => !known.has(id));

const isStored = (entry: OutboxEntryRecord) => sameJson(stored.get(entry.id), entry);

/** A picked file is lost with the page until it has been copied or sent. */
const losesItsFile = ({ local_uri, media, refusal }: OutboxEntryRecord): boolean =>
  !!local_uri && !media?.key && refusal === undefined && !copyAddress(local_uri);

let isWatching = false;

/** Asks before the page closes while something exists only in memory. */
function askWhileUnstored(): void {
  const isSafe = (entry: OutboxEntryRecord) => isStored(entry) && !losesItsFile(entry);
  if (!isWatching) askBeforeClosing(() => ![...entries.values()].every(isSafe));
  isWatching = true;
}

/**
 * Resolves once the entry is on disk; only then may the message be sent. Returns false if the disk
 * is full or the page has no storage: then the message is sent from memory, which is better than
 * not at all.
 */
export async function outboxAdd(entry: OutboxEntryRecord): Promise<boolean> {
  const { id, chat_id, created_at } = entry;
  entries.set(id, entry);
  known.add(id);
  void claim(id);
  askWhileUnstored();
  if (isStored(entry)) return true;
  try {
    await writeNow({
      sql: 'INSERT OR REPLACE INTO outbox (id, chat_id, data, created_at) VALUES (?, ?, ?, ?)',
      params: [id, chat_id, JSON.stringify(entry), created_at],
    });
    stored.set(id, entry);
    return true;
  } catch {
    return false;
  }
}

/** Rows that couldn't be deleted because the disk was full. */
const undeleted = new Set<string>();

/** Throws only if there is a row, because it would bring the message back at the next start. */
async function deleteRow(id: string): Promise<void> {
  try {
    await writeNow(deletion(id));
  } catch (error) {
    if (!stored.has(id)) return;
    undeleted.add(id);
    throw error;
  }
  stored.delete(id);
  undeleted.delete(id);
}

export const isOutboxTidy = (): boolean =>
  undeleted.size === 0 && [...entries.values()].every(isStored);

/** Brings the table in line with memory, once the disk has room again. */
export async function outboxTidy(): Promise<void> {
  for (const id of undeleted) if (!entries.has(id)) await deleteRow(id);
  for (const entry of entries.values()) await outboxAdd(entry);
}

/** `keepUntilWritten`: the entry stays until its row is deleted, so a failure loses nothing. */
export async function outboxRemove(id: string, keepUntilWritten = false): Promise<void> {
  const held = entries.get(id);
  if (!keepUntilWritten) entries.delete(id);
  await deleteRow(id);
  if (keepUntilWritten && entries.get(id) === held) entries.delete(id);
  if (!entries.has(id)) release(id);
}

/** Deletes the row of a sent message once the history is stored: a crash mustn't hide it. */
export async function outboxAccepted(id: string, inHistory: Promise<unknown>): Promise<void> {
  entries.delete(id);
  await inHistory;
  await deleteRow(id);
  release(id);
}

/** Sorted by time: a text may be added before an earlier file that was still being copied. */
export const outboxAll = (chatId?: string): OutboxEntryRecord[] =>
  [...entries.values()]
    .filter((entry) => chatId === undefined || entry.chat_id === chatId)
    .sort((a, b) => a.created_at - b.created_at);

/** The messages that are sent automatically: all except those that the server refused. */
export const outboxWaiting = (chatId?: string): OutboxEntryRecord[] =>
  outboxAll(chatId).filter(({ refusal }) => refusal === undefined);

export const outboxGet = (id: string): OutboxEntryRecord | undefined => entries.get(id);
