import type { PurgeBatchRecord, StorageMode, StoragePreviewRecord } from '@/lib/records';

const MOST_AT_ONCE = 30;

/** The result of a cleanup. */
export type Ending = 'complete' | 'partial' | 'stalled' | 'paused' | 'dry';

export type PurgeTotals = Pick<PurgeBatchRecord, 'completed' | 'pending'>;

/**
 * Whether attachments can be deleted: by the list of groups or, if that doesn't say, by a member's
 * list of files.
 */
export function resolveStorageMode(listed: unknown, isOnForMember?: boolean): StorageMode {
  if (listed !== undefined) return listed === 'on' || listed === 'dry' ? listed : 'off';
  return isOnForMember === true ? 'on' : 'off';
}

const isCount = (value: unknown): value is number =>
  Number.isSafeInteger(value) && Number(value) >= 0;

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

export const isStoragePreview = (value: unknown): value is StoragePreviewRecord =>
  isRecord(value) && isCount(value.file_count) && isCount(value.bytes);

export const isPurgeBatch = (value: unknown): value is PurgeBatchRecord =>
  isRecord(value) &&
  isCount(value.claimed) &&
  value.claimed <= MOST_AT_ONCE &&
  isCount(value.completed) &&
  isCount(value.pending) &&
  typeof value.has_more === 'boolean' &&
  value.completed + value.pending === value.claimed;

/** Deletes one batch after another, until nothing is left or `mayContinue` says no. */
export async function runStoragePurge(
  sendBatch: () => Promise<unknown>,
  mayContinue: () => boolean,
  onProgress: (totals: PurgeTotals) => void,
): Promise<Ending> {
  let totals: PurgeTotals = { completed: 0, pending: 0 };
  while (mayContinue()) {
    const answer = await sendBatch();
    if (isStoragePreview(answer)) return 'dry';
    if (!isPurgeBatch(answer)) throw new Error('Invalid storage purge response');
    totals = {
      completed: totals.completed + answer.completed,
      pending: totals.pending + answer.pending,
    };
    onProgress(totals);
    if (!answer.has_more) return totals.pending > 0 ? 'partial' : 'complete';
    if (answer.claimed === 0) return 'stalled';
  }
  return 'paused';
}
