import type { ChatRecord } from '../../records';
import { hasPendingMark } from './unread-mentions';

/**
 * A chat record with the read positions that are further on: neither the place read to nor the place cleared to ever
 * moves back. Nor does the newest message, unless `isLatest` says that the record was asked for after the held one was
 * last changed: a number that was once too high would stay for good.
 */
export function reconcileRead(
  incoming: ChatRecord,
  held: ChatRecord | undefined,
  isLatest = false,
): ChatRecord {
  if (!incoming.role || !held?.role) return incoming;
  const isOlder = !isLatest && (incoming.last_seq || 0) < (held.last_seq || 0);
  const cleared_seq = Math.max(incoming.cleared_seq || 0, held.cleared_seq || 0);
  const last_read_seq = Math.max(incoming.last_read_seq || 0, held.last_read_seq || 0, cleared_seq);
  const unread_mentions =
    isOlder || hasPendingMark(incoming.id)
      ? held.unread_mentions
      : (incoming.unread_mentions ?? held.unread_mentions);
  const newest = isOlder ? held : incoming;
  return {
    ...incoming,
    ...(isOlder && {
      last_seq: held.last_seq,
      last_at: held.last_at,
      last_text: held.last_text,
      preview_rev: held.preview_rev,
      last_sender: held.last_sender,
    }),
    cleared_seq,
    last_read_seq,
    unread_mentions,
    unread: Math.max(0, (newest.last_seq || 0) - last_read_seq),
  };
}
