import { deleteSecret, readSecret, writeSecret } from '@/platform/secure-store';
import { claim, claimRows, release } from '@/platform/tab-claims';
import { inOrder } from '../in-order';
import { parseRows, readRows, type Statement, writeNow } from './database';

/**
 * Requests to a group's team that wait to be sent. A row holds everything except the text, which is
 * stored in parts in the device's secure store. `ready` means that row and parts are complete; the
 * next load deletes what a crash left unfinished.
 */
export interface QueuedRequest {
  id: string;
  chatId: string;
  createdAt: number;
  text: string;
}

interface Row {
  id: string;
  parts: number;
}

const PART_LENGTH = 400;
const ACCESS = 'unlocked here';

const partName = (id: string, part: number) => `private_request.${id}.${part}`;

const partNames = ({ id, parts }: Row) =>
  Array.from({ length: parts }, (_, part) => partName(id, part));

/** Splits between characters, so that no surrogate pair is cut. */
function slices(text: string): string[] {
  const characters = Array.from(text);
  const cut: string[] = [];
  for (let at = 0; at < characters.length; at += PART_LENGTH) {
    cut.push(characters.slice(at, at + PART_LENGTH).join(''));
  }
  return cut;
}

const withoutText = <Request extends QueuedRequest>({ text: _text, ...rest }: Request) =>
  JSON.stringify(rest);

/** Runs changes one after another, across all accounts. */
const changeInOrder = inOrder();

async function allSettled(work: Promise<unknown>[]): Promise<PromiseRejectedResult | undefined> {
  const outcomes = await Promise.allSettled(work);
  return outcomes.find((outcome) => outcome.status === 'rejected');
}

async function eraseRow(row: Row): Promise<void> {
  const failed = await allSettled(partNames(row).map((name) => deleteSecret(name, ACCESS)));
  if (failed) return; // stays marked as not ready; a later run deletes it
  await writeNow({
    sql: 'DELETE FROM private_request_outbox WHERE id = ? AND ready = 0',
    params: [row.id],
  });
  release(row.id);
}

/** Deletes the texts of all rows, even if the rows themselves can't be deleted. */
async function erase(rows: Row[]): Promise<void> {
  const failed = await allSettled(rows.map(eraseRow));
  if (failed) throw failed.reason;
}

const readWhere = <Found extends Row>(condition: string, params?: string[]): Promise<Found[]> =>
  readRows(`SELECT id, parts, data FROM private_request_outbox WHERE ${condition}`, params);

/** Skips requests that another tab is writing or about to send. */
const takeWhere = <Found extends Row>(condition: string, params?: string[]): Promise<Found[]> =>
  claimRows(() => readWhere<Found>(condition, params));

const giveUp = (id: string): Statement => ({
  sql: 'UPDATE private_request_outbox SET ready = 0 WHERE id = ?',
  params: [id],
});

/** Unsent requests in insertion order. Not by time: the device's clock may have been changed. */
export const loadPrivateRequestQueue = <Request extends QueuedRequest>(
  accountId: string,
): Promise<Request[]> =>
  changeInOrder(async () => {
    await erase(await takeWhere('ready = 0'));
    const rows = await takeWhere<Row & { data: string }>(
      'account_id = ? AND ready = 1 ORDER BY rowid',
      [accountId],
    );
    const requests: Request[] = [];
    for (const row of rows) {
      const parts = await Promise.all(partNames(row).map((name) => readSecret(name, ACCESS)));
      const [request] = parseRows<Request>([row]);
      if (request && parts.every((part) => part !== null)) {
        requests.push({ ...request, text: parts.join('') });
      } else {
        await writeNow(giveUp(row.id));
        await erase([row]);
      }
    }
    return requests;
  });

/** Whether any tab has waiting requests. */
export const hasPrivateRequestQueue = async (): Promise<boolean> =>
  (await readWhere('ready = 1')).length > 0;

/** Resolves once the request is complete on disk; a failure leaves nothing behind. */
export const addPrivateRequestQueue = (accountId: string, request: QueuedRequest): Promise<void> =>
  changeInOrder(async () => {
    const parts = slices(request.text);
    void claim(request.id);
    await writeNow({
      sql: 'INSERT INTO private_request_outbox (id, account_id, chat_id, data, created_at, parts, ready) VALUES (?, ?, ?, ?, ?, ?, 0)',
      params: [
        request.id,
        accountId,
        request.chatId,
        withoutText(request),
        request.createdAt,
        parts.length,
      ],
    });
    try {
      const failed = await allSettled(
        parts.map((part, index) => writeSecret(partName(request.id, index), part, ACCESS)),
      );
      if (failed) throw failed.reason;
      await writeNow({
        sql: 'UPDATE private_request_outbox SET ready = 1 WHERE id = ?',
        params: [request.id],
      });
    } catch (error) {
      await erase([{ id: request.id, parts: parts.length }]).catch(() => undefined);
      throw error;
    }
  });

/** Rewrites complete requests, and deletes others by id or all of one chat. */
export const updatePrivateRequestQueue = (
  accountId: string,
  rewritten: readonly QueuedRequest[],
  removed: readonly string[] = [],
  removedChat?: string,
): Promise<void> =>
  changeInOrder(async () => {
    const batch: Statement[] = rewritten.map((request) => ({
      sql: 'UPDATE private_request_outbox SET data = ? WHERE account_id = ? AND id = ? AND ready = 1',
      params: [withoutText(request), accountId, request.id],
    }));
    if (removedChat !== undefined) {
      batch.push({
        sql: 'UPDATE private_request_outbox SET ready = 0 WHERE account_id = ? AND chat_id = ?',
        params: [accountId, removedChat],
      });
    }
    for (const id of removed) {
      batch.push({
        sql: 'UPDATE private_request_outbox SET ready = 0 WHERE account_id = ? AND id = ?',
        params: [accountId, id],
      });
    }
    if (batch.length > 0) await writeNow(...batch);
    if (removed.length > 0 || removedChat !== undefined) {
      await erase(await takeWhere('account_id = ? AND ready = 0', [accountId]));
    }
  });

export const clearPrivateRequestQueue = (): Promise<void> =>
  changeInOrder(async () => {
    // Deletes the texts even if the rows can't be updated.
    const rows = { sql: 'UPDATE private_request_outbox SET ready = 0', params: [] };
    await writeNow(rows).catch(() => undefined);
    await erase(await readWhere('1 = 1'));
  });
