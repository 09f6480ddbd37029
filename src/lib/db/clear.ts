import { forgetColours } from '@/platform/page';
import { tellAccount } from '@/platform/tab-news';
import { dropWrites, readRows, startAfresh, writeNow } from './database';
import { forgetOutbox } from './outbox';
import { clearPrivateRequestQueue } from './request-queue';
import {
  deletionOfSettingsBut,
  DEVICE_KEYS,
  forgetSettingsBut,
  kvGet,
  settingWrite,
  settingWriteKey,
} from './settings';

/**
 * Deletes an account's data from the device. `alsoKept` names further settings to keep. If a
 * deletion fails, replaces the whole database file; throws if that fails too.
 */
export async function clearAll(alsoKept: readonly string[] = []): Promise<void> {
  const kept = [...DEVICE_KEYS, ...alsoKept];
  const keptWrites = kept.map(settingWriteKey);
  forgetSettingsBut(kept);
  forgetColours();
  forgetOutbox();
  dropWrites((key) => !keptWrites.includes(key));
  const outcomes = await Promise.allSettled([
    writeNow(
      deletionOfSettingsBut(kept),
      { sql: 'DELETE FROM chats', params: [] },
      { sql: 'DELETE FROM messages', params: [] },
      { sql: 'DELETE FROM outbox', params: [] },
    ),
    clearPrivateRequestQueue(),
  ]);
  try {
    if (outcomes.some(({ status }) => status === 'rejected')) {
      await startAfresh(...kept.filter((key) => kvGet(key) !== null).map(settingWrite));
    }
    // The write-ahead log still holds the latest deleted data.
    await writeNow({ sql: 'PRAGMA wal_checkpoint(TRUNCATE)', params: [] }).catch(() => undefined);
  } finally {
    tellAccount(null);
  }
}

/** Whether the device holds data of an account; false if that can't be read. */
export async function holdsAccount(): Promise<boolean> {
  const tables = ['chats', 'messages', 'outbox', 'private_request_outbox'];
  const any = tables.map((table) => `SELECT id FROM ${table}`).join(' UNION ALL ');
  const rows = await readRows(`${any} LIMIT 1`).catch(() => []);
  return rows.length > 0;
}
