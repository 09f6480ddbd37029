import type { ChatRecord, MeRecord, MessageRecord } from './records';

/** Where an opened chat starts. */
export interface ChatEntryRecord {
  lastReadSeq: number;
  unread: number;
  lastSeq: number;
  /** The place to open at, for the anchors "seq" and "unread". */
  seq?: number;
  anchor: 'seq' | 'unread' | 'bottom';
  /** Where the unread divider stands, once that message was found. */
  unreadAnchor?: number;
}

export const isSafeSeq = (value: unknown): value is number =>
  Number.isSafeInteger(value) && (value as number) > 0;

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

/** The leading rows that follow each other without a gap. */
export function contiguousRun<Row extends { seq: number | null }>(
  rows: readonly Row[],
  start: number,
  step: 1 | -1,
): Row[] {
  const gap = rows.findIndex((row, index) => row.seq !== start + step * index);
  return rows.slice(0, gap < 0 ? rows.length : gap);
}

/** Holds a window at its limit; what the server has not accepted yet stays, at the end. */
export function trimChatWindow(
  messages: MessageRecord[],
  keepOldest: boolean,
  limit = 400,
): { messages: MessageRecord[]; trimmed: boolean } {
  if (messages.length <= limit) return { messages, trimmed: false };
  const accepted = messages.filter((message) => message.seq != null);
  if (accepted.length <= limit) return { messages, trimmed: false };
  const kept = keepOldest ? accepted.slice(0, limit) : accepted.slice(-limit);
  const unsent = messages.filter((message) => message.seq == null);
  return { messages: [...kept, ...unsent], trimmed: true };
}

const HANDLE = /(?<![A-Za-z0-9_])@([A-Za-z][A-Za-z0-9_]{3,31})/g;
const HANDLES_READ = 10;

export function mentionsMe(
  message: Pick<MessageRecord, 'kind' | 'text' | 'sender' | 'mentions_me'>,
  me: Pick<MeRecord, 'id' | 'username'> | null | undefined,
  replySenderId?: string | null,
): boolean {
  if (!me || message.kind === 'deleted' || message.sender?.id === me.id) return false;
  if (message.mentions_me !== undefined) return message.mentions_me;
  if (replySenderId === me.id) return true;
  if (!me.username) return false;
  const mine = me.username.toLowerCase();
  const seen = new Set<string>();
  for (const [, handle = ''] of (message.text ?? '').matchAll(HANDLE)) {
    seen.add(handle.toLowerCase());
    if (seen.has(mine)) return true;
    if (seen.size >= HANDLES_READ) return false;
  }
  return false;
}
