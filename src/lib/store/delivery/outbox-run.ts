import { deleteStrayPictures } from '@/platform/pictures';
import { hasStorage } from '@/platform/sqlite-tabs';
import { adoptUnsent, outboxGet, outboxTidy, outboxWaiting, readRows } from '../../db';
import { deleteStrayCopies } from '../../outgoing-copies';
import { lostPhotoPurpose } from '../../photo-purpose';
import { hasPrivateVisibility } from '../../private-messages';
import type { MessageRecord } from '../../records';
import { state } from '../state';
import { logStorageFailure } from '../storage-failure';
import { unsentMessages } from '../window/commit-window';
import { mergeMessages } from '../window/window-merge';
import { deliver, discarding, isDelivering } from './delivery';
import { shownMessage, changeUnsent } from './local-message';
import { purgeQueue } from './purge-queue';

/** Deletes files that earlier runs left behind. Reads the outbox from disk, not from memory. */
async function tidyUp(): Promise<void> {
  if (!hasStorage()) return; // an earlier tab may be copying right now
  const rows = await readRows<{ data: string }>('SELECT data FROM outbox');
  const isNeeded = (name: string) => rows.some((row) => row.data.includes(name));
  await deleteStrayCopies(isNeeded);
  if (!lostPhotoPurpose()) await deleteStrayPictures(isNeeded);
}

let tidying: Promise<void> | undefined;

/**
 * Runs once, when the session begins. Later it could delete a picture just chosen: a phone may date
 * its file to when it was taken.
 */
export const tidyOnce = (): Promise<void> => (tidying ??= tidyUp().catch(logStorageFailure));

/** Takes over and shows the unsent messages of closed tabs. Returns whether there were any. */
export async function adoptLeft(): Promise<boolean> {
  const found = await adoptUnsent().catch(logStorageFailure);
  if (!found) return false;
  for (const [chatId, held] of Object.entries(state().msgs)) {
    mergeMessages(chatId, unsentMessages(chatId, held));
  }
  return true;
}

/**
 * Sends the outbox, each chat's messages in the order written. Resolves when all deliveries that
 * this call started have ended.
 */
export async function flushOutbox(): Promise<void> {
  await tidyOnce();
  outboxTidy().catch(logStorageFailure);
  const { chats, me } = state();
  const started: Promise<void>[] = [];
  for (const entry of outboxWaiting()) {
    const { id, chat_id } = entry;
    const chat = chats[chat_id];
    if (!chat?.role) {
      purgeQueue(chat_id, () => true);
    } else if (!hasPrivateVisibility(chat, entry, me?.id)) {
      // Whether the user may see a private message isn't known before the account is.
      if (me) purgeQueue(chat_id, (other) => other.id === id);
    } else {
      const isUnderway = isDelivering(id);
      const delivery = deliver(chat_id, entry);
      if (!isUnderway) started.push(delivery);
    }
  }
  await Promise.allSettled(started);
}

/** The user's own retry of a message that failed. */
export function retry(chatId: string, { id }: MessageRecord): void {
  if (discarding.has(id) || isDelivering(id)) return;
  const { chats, me } = state();
  const isVisible = (message: MessageRecord) =>
    hasPrivateVisibility(chats[chatId], message, me?.id);
  const held = shownMessage(chatId, id);
  if (held?.seq !== null || held.status !== 'failed' || !isVisible(held)) return;
  const entry = outboxGet(id);
  const source = entry?.chat_id === chatId ? entry : held; // knows what was uploaded
  if (!isVisible(source)) return;
  const again = { status: 'pending', refusal: undefined } as const;
  changeUnsent(chatId, id, again);
  deliver(chatId, {
    ...source,
    ...again,
    ...(held.private && { private: true }),
  }).catch(() => undefined);
}
