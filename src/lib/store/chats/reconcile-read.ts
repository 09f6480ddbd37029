import type { ChatRecord } from '../../records';
import { hasPendingMark } from './unread-mentions';

/**
 * Keeps the read and cleared positions from moving back. The newest message doesn't move back
 * either, unless `isLatest`: the record was requested after the held one last changed. Otherwise a
 * number that was once too high would stay for good.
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
