import { outboxAll, outboxRemove } from '../../db';
import type { OutboxEntryRecord } from '../../records';
import { historyPurged } from '../events';
import { logStorageFailure } from '../storage-failure';
import { dropDeliveries } from './delivery';
import { releaseOutgoing } from './outgoing-files';

/** Deletes waiting messages of one chat, or of all, with their files, but not from the windows. */
export function purgeQueue(
  chatId: string | undefined,
  test: (entry: OutboxEntryRecord) => boolean,
): void {
  dropDeliveries(chatId, test);
  for (const entry of outboxAll(chatId)) {
    if (!test(entry)) continue;
    outboxRemove(entry.id).catch(logStorageFailure);
    releaseOutgoing(entry, entry.chat_id);
  }
}

historyPurged.on((chatId, isKept) => purgeQueue(chatId, (entry) => !isKept?.(entry)));
