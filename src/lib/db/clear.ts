import { isDesktop } from '@/platform/desktop';
import { forgetColours } from '@/platform/page';
import { nameAccount } from '@/platform/sqlite-tabs';
import { dropWrites, writeNow } from './database';
import { forgetOutbox } from './outbox';
import { clearPrivateRequestQueue } from './request-queue';
import {
  forgetSettingsBut,
  INTERFACE_FONT_KEY,
  MEDIA_CACHE_LIMIT_KEY,
  settingWriteKey,
} from './settings';

/** Settings of the device, not of the account. */
const KEPT = [
  INTERFACE_FONT_KEY,
  MEDIA_CACHE_LIMIT_KEY,
  ...(isDesktop ? ['desktop.list', 'desktop.info', 'desktop.zoom'] : []),
];

/**
 * Deletes everything of an account from the device. `alsoKept` names further settings that must live on.
 * Settles when both the database and the queued requests are cleared; fails when either failed.
 */
export async function clearAll(alsoKept: readonly string[] = []): Promise<void> {
  const kept = [...KEPT, ...alsoKept];
  const keptWrites = kept.map(settingWriteKey);
  forgetSettingsBut(kept);
  forgetColours();
  forgetOutbox();
  dropWrites((key) => !keptWrites.includes(key));
  const outcomes = await Promise.allSettled([
    writeNow(
      { sql: `DELETE FROM kv WHERE k NOT IN (${kept.map(() => '?').join(', ')})`, params: kept },
      { sql: 'DELETE FROM chats', params: [] },
      { sql: 'DELETE FROM messages', params: [] },
      { sql: 'DELETE FROM outbox', params: [] },
    ),
    clearPrivateRequestQueue(),
  ]);
  // Its log still holds what was written and deleted last.
  await writeNow({ sql: 'PRAGMA wal_checkpoint(TRUNCATE)', params: [] }).catch(() => undefined);
  nameAccount(null);
  const failed = outcomes.find((outcome) => outcome.status === 'rejected');
  if (failed) throw failed.reason;
}
