import { askBeforeClosing, awaitReturn, claim, claimRows, release } from '@/platform/sqlite-tabs';
import { copyAddress } from '../outgoing-copies';
import type { OutboxEntryRecord } from '../records';
import { completeUnsent } from '../records/complete';
import { sameJson } from '../same-json';
import { parseRows, readRows, writeNow } from './database';
import { accountId } from './settings';

/** What the user wrote and the server has not accepted, in the order it was written. */
const entries = new Map<string, OutboxEntryRecord>();

/** The same entries as the disk has them. It may have no room for one, or only for an earlier version of it. */
const stored = new Map<string, OutboxEntryRecord>();

/** Whatever this run has had in memory: its row may outlive it a little, and is not news. */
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

/** The stored messages of this account. Where a sign-out could not clear the storage, another one's go now. */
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

/** Of the rows read, those that are this tab's to send. */
export const ownUnsent = (rows: OutboxEntryRecord[]): Promise<OutboxEntryRecord[]> =>
  claimRows(readUnsent, rows);

/** To be asked for before reading the table: its rows count only if nothing was cleared meanwhile. */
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

/** Takes over what was written in another tab that is closed now, and gives the number of messages. */
export async function adoptUnsent(): Promise<number> {
  const receive = outboxReader();
  const readNews = async () => (await readUnsent()).filter(({ id }) => !known.has(id));
  if ((await readNews()).length === 0) return 0;
  await awaitReturn();
  const news = await claimRows(readNews);
  receive(news);
  return news.length;
}

/** Whether a tab that is open beside this one has something that the server doesn't have. */
export const hasUnsentElsewhere = async (): Promise<boolean> =>
  (await readUnsent()).some(({ id }) => !known.has(id));

const isStored = (entry: OutboxEntryRecord) => sameJson(stored.get(entry.id), entry);

/** A file that was picked goes with the page, until it has been copied or sent. */
const losesItsFile = ({ local_uri, media, refusal }: OutboxEntryRecord): boolean =>
  !!local_uri && !media?.key && refusal === undefined && !copyAddress(local_uri);

let isWatching = false;

/** What only the memory has would go with the page. */
function askWhileUnstored(): void {
  const isSafe = (entry: OutboxEntryRecord) => isStored(entry) && !losesItsFile(entry);
  if (!isWatching) askBeforeClosing(() => ![...entries.values()].every(isSafe));
  isWatching = true;
}

/**
 * Settles when the entry is on disk; only then may the message be sent. False where a full disk, or a page without
 * storage, doesn't take it: then it is sent from memory, which the user would sooner have than none.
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

/** Rows that a full disk would not delete. */
const undeleted = new Set<string>();

/** Fails only where there is a row: it would bring the message back with the next start. */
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

/** Once the disk has room again: its rows become those of the outbox. */
export async function outboxTidy(): Promise<void> {
  for (const id of undeleted) if (!entries.has(id)) await deleteRow(id);
  for (const entry of entries.values()) await outboxAdd(entry);
}

/** `keepUntilWritten`: the entry stays in memory until its row is gone, so that a failure loses nothing. */
export async function outboxRemove(id: string, keepUntilWritten = false): Promise<void> {
  const held = entries.get(id);
  if (!keepUntilWritten) entries.delete(id);
  await deleteRow(id);
  if (keepUntilWritten && entries.get(id) === held) entries.delete(id);
  if (!entries.has(id)) release(id);
}

/** For a message that the server has: its row goes once the history holds it, so that a crash shows it all the same. */
export async function outboxAccepted(id: string, inHistory: Promise<unknown>): Promise<void> {
  entries.delete(id);
  await inHistory;
  await deleteRow(id);
  release(id);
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
