import { isPrivateMessage, isPublicMessage } from '../../private-messages';
import type { ChatRecord, MessageRecord } from '../../records';
import type { ChatEntryRecord } from './chat-entry';

/** Whether it can be the number of a message. */
export const isSafeSeq = (value: unknown): value is number =>
  Number.isSafeInteger(value) && (value as number) > 0;

/** A slice of a chat's history. */
export interface HistoryWindow {
  messages: MessageRecord[];
  hasOlder: boolean;
  hasNewer: boolean;
}

/** `anchor` is the message the position centres on; null is the bottom. */
export interface LocatedWindow {
  window: HistoryWindow;
  anchor: number | null;
}

/** The place to show: a message, the first unread one from there on, or the bottom. */
export type Target = Pick<ChatEntryRecord, 'seq' | 'anchor'>;

export const lastPublicSeq = (messages: readonly MessageRecord[]): number =>
  messages.findLast(isPublicMessage)?.seq ?? 0;

/** The message `seq`, or with `unread` the first public one from there on. Skips deleted ones. */
export function anchorIn(
  messages: readonly MessageRecord[],
  seq: number | null | undefined,
  unread = false,
): number | null {
  if (seq == null) return null;
  const isAnchor = (message: MessageRecord) =>
    message.kind !== 'deleted' &&
    (unread ? isPublicMessage(message) && message.seq! >= seq : message.seq === seq);
  return messages.find(isAnchor)?.seq ?? null;
}

function anchorFor(target: Target, { messages, hasOlder }: HistoryWindow): number | null {
  const { seq } = target;
  if (seq === undefined) return null;
  const unread = target.anchor === 'unread';
  // The first unread message may lie before these.
  if (unread && hasOlder && (messages.find(isPublicMessage)?.seq ?? Infinity) > seq) return null;
  return anchorIn(messages, seq, unread);
}

/** The stored messages of a chat that may be shown. */
export function windowOf(chat: ChatRecord, rows: readonly MessageRecord[]): HistoryWindow {
  const cleared = chat.cleared_seq || 0;
  const messages = rows.filter(
    (row) => row.seq == null || (!isPrivateMessage(row) && row.seq > cleared),
  );
  const first = messages.find((row) => row.seq != null)?.seq;
  const last = lastPublicSeq(messages);
  return {
    messages,
    hasOlder: first != null && first > cleared + 1,
    hasNewer: last !== 0 && last < chat.last_seq,
  };
}

/** The window of stored messages, if it holds the target or, for the bottom, the newest message. */
export function storedWindow(
  chat: ChatRecord,
  rows: readonly MessageRecord[],
  target: Target,
): LocatedWindow | undefined {
  const window = windowOf(chat, rows);
  const anchor = anchorFor(target, window);
  const isUsable =
    target.seq === undefined
      ? lastPublicSeq(window.messages) !== 0 && !window.hasNewer
      : anchor !== null;
  return isUsable ? { window, anchor } : undefined;
}

/** The window still held from an earlier visit, under the same conditions. */
export function heldWindow(held: HistoryWindow, entry: ChatEntryRecord): LocatedWindow | undefined {
  if (held.messages.length === 0) return undefined;
  const isBehind = lastPublicSeq(held.messages) < entry.lastSeq;
  const window = { ...held, hasNewer: held.hasNewer || isBehind };
  const anchor = anchorFor(entry, window);
  const isUsable = entry.seq === undefined ? !window.hasNewer : anchor !== null;
  return isUsable ? { window, anchor } : undefined;
}

/** The chat's newest messages when a page was requested. */
export interface ChatEnd {
  publicHead: number;
  privateArrival: MessageRecord | undefined;
}

/** Whether messages arrived during the request that neither the page nor the window holds. */
export function hasMovedOn(
  before: ChatEnd,
  now: ChatEnd,
  page: readonly MessageRecord[],
  existing: readonly MessageRecord[] = [],
): boolean {
  const known = Math.max(before.publicHead, lastPublicSeq(page), lastPublicSeq(existing));
  if (now.publicHead > known) return true;
  const arrived = now.privateArrival?.seq;
  return (
    arrived !== undefined &&
    arrived !== before.privateArrival?.seq &&
    ![...page, ...existing].some((message) => message.seq === arrived)
  );
}

/** Trims a window to its limit. Unsent messages stay, at the end. */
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
