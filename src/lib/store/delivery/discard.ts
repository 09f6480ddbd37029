import { isRefusal } from '../../api-error';
import { outboxGet, outboxRemove } from '../../db';
import { findPosted } from '../../posted';
import { isPrivateMessage } from '../../private-messages';
import type { MessageRecord } from '../../records';
import { deleteMessage } from '../message-actions';
import { sessionMap } from '../session/session-memory';
import { state } from '../state';
import { discarding, dropDeliveries } from './delivery';
import { discards, noteDiscard } from './kept-discards';
import { changeUnsent } from './local-message';
import { releaseOutgoing } from './outgoing-files';
import { mayHaveArrived, untilPosted } from './posting';
import { sentAhead } from './sent-ahead';
import { settleOutgoing } from './settle';

/** Messages that are being deleted at the server, or looked for there. */
const underWay = new Set<string>();

/** Stores the discard first: if the app is closed before the answer, the next start repeats it. */
async function deleteAccepted(chatId: string, accepted: MessageRecord): Promise<void> {
  const { id, seq } = accepted;
  underWay.add(id);
  noteDiscard(chatId, id, isPrivateMessage(accepted) ? null : seq);
  try {
    await deleteMessage(chatId, accepted);
  } finally {
    discards.forget(id);
    underWay.delete(id);
  }
}

/**
 * Discards an unsent message, even while it is being sent: aborts its upload, and deletes it at the
 * server if it arrived. Throws and keeps the message if it can't be deleted from the disk.
 */
export async function discardPending(chatId: string, message: MessageRecord): Promise<void> {
  const { id } = message;
  if (discarding.has(id)) return;
  discarding.add(id);
  try {
    const accepted = sentAhead(chatId, id);
    if (accepted) await deleteAccepted(chatId, accepted);
    dropDeliveries(chatId, (other) => other.id === id);
    if (!accepted && mayHaveArrived(id)) noteDiscard(chatId, id);
    const entry = outboxGet(id) ?? message;
    try {
      await outboxRemove(id, true);
    } catch (error) {
      if (accepted) return settleOutgoing(chatId, id); // its row is deleted once the disk has room
      discards.forget(id);
      changeUnsent(chatId, id, { status: 'failed' });
      throw error;
    }
    releaseOutgoing(entry, chatId);
    settleOutgoing(chatId, id);
  } finally {
    discarding.delete(id);
  }
  void deleteDiscarded();
}

/** How long each run looks for a discarded message, as an abandoned request may still arrive. */
const LATEST_MS = 120_000;

/**
 * Start of that search. Not by date, which the user may change; this clock may stop while the phone
 * sleeps, which does no harm.
 */
const soughtSince = sessionMap<string, number>();

/**
 * Deletes discarded messages that reached the server. Those that can't be looked up now wait for
 * the next sync.
 */
export async function deleteDiscarded(): Promise<void> {
  for (const [id, { chatId, after }] of discards.all()) {
    if (underWay.has(id)) continue;
    underWay.add(id);
    const since = soughtSince.get(id) ?? performance.now();
    soughtSince.set(id, since);
    try {
      await untilPosted(id);
      const isIt = (message: MessageRecord) => message.id === id && message.kind !== 'deleted';
      const found = state().chats[chatId]?.role && (await findPosted(chatId, after, isIt));
      if (found) await deleteMessage(chatId, found, true);
      if (found || performance.now() - since > LATEST_MS) discards.forget(id);
    } catch (error) {
      if (isRefusal(error)) discards.forget(id);
    } finally {
      underWay.delete(id);
    }
  }
}
