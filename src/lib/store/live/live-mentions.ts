/*
 * Keeps a chat's list of unread mentions and their count in step as messages arrive, change or are
 * read. `noteMentionIn` judges the message, and `noteMention` records the result and puts list and
 * count into the batch, which the caller publishes.
 */
import { isPrivateMessage } from '../../private-messages';
import { mentionsMe } from '../chats/mentions-me';
import { mentionState, recordMention } from '../chats/unread-mentions';
import type { Arrival } from '../window/window-arrivals';
import type { LiveBatch } from './live-batch';

const LISTED = 200;

/**
 * Adds a mention to the unread ones, or removes it. `isCounted`: the chat's unread count already
 * includes it. A read mention never becomes unread again.
 */
export function noteMention(
  batch: LiveBatch,
  chatId: string,
  seq: number,
  isUnread: boolean,
  isCounted = false,
): void {
  const mentions = mentionState(chatId);
  const known = mentions.seen.get(seq);
  if (known === false || known === isUnread) return;
  recordMention(mentions, seq, isUnread);
  const listed = batch.get('unreadMentionSeqs', chatId) ?? [];
  if (listed.includes(seq) === isUnread) return;
  mentions.version += 1;
  // Keeps the 200 lowest positions; a mention beyond them is still counted below.
  const next = isUnread
    ? [...listed, seq].sort((a, b) => a - b).slice(0, LISTED)
    : listed.filter((other) => other !== seq);
  batch.set('unreadMentionSeqs', chatId, next);
  const chat = batch.chat(chatId);
  // Only an addition can be counted already; a removal lowers the count, to 0 at least.
  if (!chat || (isUnread && isCounted)) return;
  const unread_mentions = Math.max(0, (chat.unread_mentions || 0) + (isUnread ? 1 : -1));
  batch.setChat({ ...chat, unread_mentions });
}

/** Notes whether a message mentions the user, and whether that was read. */
export function noteMentionIn(batch: LiveBatch, chatId: string, { message, isNew }: Arrival): void {
  if (isPrivateMessage(message)) return;
  const { seq, reply_to, hidden, mention_read } = message;
  const { msgs, chats, me } = batch.before;
  const answered = reply_to
    ? msgs[chatId]?.find((other) => other.seq === reply_to)?.sender?.id
    : undefined;
  if (!hidden && !mention_read && mentionsMe(message, me, answered)) {
    // Compares with `before`, since `applyPreview` may have raised the batch's `last_seq` already:
    // if that went from 7 to 8 for message 8, the mention must still be added to the count.
    const isCounted = isNew && seq <= (chats[chatId]?.last_seq ?? 0);
    noteMention(batch, chatId, seq, true, isCounted);
  }
  const isOver = message.kind === 'deleted' || !!mention_read;
  if (isOver || (!isNew && message.mentions_me === false)) noteMention(batch, chatId, seq, false);
}
