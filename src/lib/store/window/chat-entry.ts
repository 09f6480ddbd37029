import type { ChatRecord } from '../../records';
import { isSafeSeq } from './window-rules';

/** Where an opened chat starts. */
export interface ChatEntryRecord {
  lastReadSeq: number;
  unread: number;
  lastSeq: number;
  /** The place to open at, for the anchors "seq" and "unread". */
  seq?: number;
  anchor: 'seq' | 'unread' | 'bottom';
  /** The message that the unread divider belongs to, once found. */
  unreadAnchor?: number;
}

export function captureChatEntry(
  chat: ChatRecord | null | undefined,
  seq?: number | null,
): ChatEntryRecord {
  const lastReadSeq = chat?.last_read_seq ?? 0;
  const unread = chat?.unread ?? 0;
  const lastSeq = chat?.last_seq ?? 0;
  const entry = { lastReadSeq, unread, lastSeq };
  if (isSafeSeq(seq)) return { ...entry, seq, anchor: 'seq' };
  const first = Math.max(lastReadSeq, chat?.cleared_seq ?? 0) + 1;
  if (unread > 0 && first <= lastSeq) return { ...entry, seq: first, anchor: 'unread' };
  return { ...entry, anchor: 'bottom' };
}
