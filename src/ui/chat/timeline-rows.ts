import { dayNumber } from '@/i18n/format';
import { hasPrivateVisibility, isPrivateMessage } from '@/lib/private-messages';
import type { ChatRecord, MeRecord, MessageRecord } from '@/lib/records';
import { mentionsMe } from '@/lib/store/chats/mentions-me';
import type { ChatEntryRecord } from '@/lib/store/window/chat-entry';

/** Messages of one sender that are further apart start a new group. */
const GROUP_GAP_MS = 300_000;

interface DayRow {
  type: 'day';
  key: string;
  ts: number;
}

interface UnreadRow {
  type: 'unread';
  key: string;
}

/** Space above the oldest message, to scroll it clear of what covers the list's top. */
interface SpaceRow {
  type: 'space';
  key: string;
  height: number;
}

export interface MessageRow {
  type: 'msg';
  key: string;
  day: number;
  m: MessageRecord;
  /** Opens a group: the sender's name stands above it. */
  showName: boolean;
  /** Closes a group: the sender's picture stands beside it. */
  showAvatar: boolean;
  mentionsMe: boolean;
  own: boolean;
}

export type TimelineRow = SpaceRow | DayRow | UnreadRow | MessageRow;

const UNREAD_ROW: UnreadRow = { type: 'unread', key: 'unread-divider' };

export const spaceRow = (height: number): TimelineRow => ({ type: 'space', key: 'space', height });

export const rowKey = (row: TimelineRow): string => row.key;

export function rowType(row: TimelineRow): string {
  if (row.type !== 'msg') return row.type;
  return row.own ? `own:${row.m.kind}` : row.m.kind;
}

interface RowLayout {
  day: number;
  separator?: DayRow;
  /** Was once the first row and named its sender. The name stays, or rows below would move. */
  wasFirst?: boolean;
  mention?: { user: string; username: string; replySender: string | undefined; value: boolean };
  row?: MessageRow;
}

const layouts = new WeakMap<MessageRecord, RowLayout>();

/** The cached layout of a message. A changed message is a new object and gets a new layout. */
export function rowLayout(message: MessageRecord): RowLayout {
  let layout = layouts.get(message);
  if (!layout) {
    layout = { day: dayNumber(message.created_at) };
    layouts.set(message, layout);
  }
  return layout;
}

/**
 * Index of the message below the unread divider; -1 for none. `seqs` has null for messages that
 * can't have the divider. Its place is known only with a read message above it, or if the window
 * was opened there.
 */
export function unreadDividerIndex(
  seqs: readonly (number | null)[],
  firstUnread: number,
  anchored = false,
): number {
  const index = seqs.findIndex((seq) => seq !== null && seq >= firstUnread);
  if (index < 0) return -1;
  const isCertain =
    anchored || seqs[index] === firstUnread || seqs.slice(0, index).some((seq) => seq !== null);
  return isCertain ? index : -1;
}

/** The first message that was unread when the chat was entered. */
export function firstUnreadSeq(
  entry: ChatEntryRecord | undefined,
  clearedSeq = 0,
): number | undefined {
  if (!entry || entry.unread <= 0) return undefined;
  const read = Math.max(entry.lastReadSeq, clearedSeq);
  return read < entry.lastSeq ? Math.max(read + 1, entry.unreadAnchor ?? 0) : undefined;
}

/** Whether the window was opened at the first unread message. */
export const isAnchoredAtUnread = (
  entry: ChatEntryRecord | undefined,
  windowAnchor: number | null | undefined,
): boolean =>
  entry?.anchor === 'unread' &&
  windowAnchor != null &&
  windowAnchor === (entry.unreadAnchor ?? entry.seq);

/** The user who reads the chat, and the people hidden from them. */
export interface Reader {
  blocked: ReadonlySet<string>;
  hidden: readonly string[] | undefined;
  chat: Pick<ChatRecord, 'role' | 'private_to'>;
  me: Pick<MeRecord, 'id' | 'username'> | null;
}

/** Whether a message has a place in the reader's timeline. */
export const isShownTo = ({ blocked, hidden, chat, me }: Reader, message: MessageRecord): boolean =>
  hasPrivateVisibility(chat, message, me?.id) &&
  !blocked.has(message.sender.id) &&
  !hidden?.includes(message.sender.id);

export interface RowsInput extends Reader {
  messages: readonly MessageRecord[];
  firstUnread: number | undefined;
  /** The newest message when the chat was entered: later ones get no unread divider. */
  lastUnread?: number;
  anchored: boolean;
  /** Unsent messages are about to be retried automatically. */
  isDeparting?: boolean;
}

const departing = new WeakMap<MessageRecord, MessageRecord>();

/** Shows an unsent message as pending until its retry. A refused message isn't retried. */
function asDeparting(message: MessageRecord): MessageRecord {
  if (message.status !== 'failed' || message.refusal !== undefined) return message;
  let copy = departing.get(message);
  if (!copy) {
    copy = { ...message, status: 'pending' };
    departing.set(message, copy);
  }
  return copy;
}

/** Whether two adjacent messages share one sender name and picture. */
function isSameGroup(first: MessageRecord, second: MessageRecord): boolean {
  return (
    first.sender.id === second.sender.id &&
    second.created_at - first.created_at <= GROUP_GAP_MS &&
    rowLayout(first).day === rowLayout(second).day
  );
}

/** Index of the message below the unread divider, which never precedes the user's own message. */
function unreadDivider(
  messages: readonly MessageRecord[],
  { me, firstUnread, lastUnread = Infinity, anchored }: RowsInput,
): number {
  if (firstUnread === undefined) return -1;
  const seqs = messages.map((m) => (isPrivateMessage(m) || m.kind === 'deleted' ? null : m.seq));
  const first = unreadDividerIndex(seqs, firstUnread, anchored);
  if (first < 0) return -1;
  const index = seqs.findIndex(
    (seq, at) => at >= first && seq !== null && messages[at]!.sender.id !== me?.id,
  );
  return index >= 0 && seqs[index]! <= lastUnread ? index : -1;
}

/** The rows of the timeline. A row stays the same object as long as nothing about it changes. */
export function buildTimelineRows(input: RowsInput): TimelineRow[] {
  const { me } = input;
  const visible = input.messages.filter((message) => isShownTo(input, message));
  const messages = input.isDeparting ? visible.map(asDeparting) : visible;
  const divider = unreadDivider(messages, input);
  const senders = new Map(messages.map(({ seq, sender }) => [seq, sender.id]));

  const rows: TimelineRow[] = [];
  let day: number | undefined;
  messages.forEach((message, index) => {
    const previous = messages[index - 1];
    const next = messages[index + 1];
    const layout = rowLayout(message);
    layout.wasFirst ||= !previous;
    const { created_at: ts, id } = message;
    if (ts !== 0 && layout.day !== day) {
      day = layout.day;
      layout.separator ??= { type: 'day', key: `d${ts}${id}`, ts };
      rows.push(layout.separator);
    }
    if (index === divider) rows.push(UNREAD_ROW);
    const replySender = message.reply_to === null ? undefined : senders.get(message.reply_to);
    rows.push(
      messageRow(message, {
        own: message.sender.id === me?.id,
        showName:
          !previous ||
          layout.wasFirst ||
          index === divider ||
          previous.kind === 'system' ||
          !isSameGroup(previous, message),
        showAvatar:
          !next || index + 1 === divider || next.kind === 'system' || !isSameGroup(message, next),
        mentionsMe: isMention(message, me, replySender),
      }),
    );
  });
  return rows;
}

function isMention(
  message: MessageRecord,
  me: RowsInput['me'],
  replySender: string | undefined,
): boolean {
  if (!me) return false;
  const layout = rowLayout(message);
  const { id: user, username } = me;
  const known = layout.mention;
  if (known?.user !== user || known.username !== username || known.replySender !== replySender) {
    const value = mentionsMe(message, me, replySender);
    layout.mention = { user, username, replySender, value };
  }
  return layout.mention!.value;
}

type Flags = Pick<MessageRow, 'own' | 'showName' | 'showAvatar' | 'mentionsMe'>;

function messageRow(m: MessageRecord, flags: Flags): MessageRow {
  const layout = rowLayout(m);
  // The device creates the ids of own messages, so the row stays when the server's copy arrives.
  const key = flags.own || m.seq === null ? `message:${m.id}` : `seq:${m.seq}`;
  const { row } = layout;
  const isSame =
    row?.key === key &&
    row.own === flags.own &&
    row.showName === flags.showName &&
    row.showAvatar === flags.showAvatar &&
    row.mentionsMe === flags.mentionsMe;
  if (!isSame) layout.row = { type: 'msg', key, day: layout.day, m, ...flags };
  return layout.row!;
}

/** Where the message stands among the rows; -1 when it isn't there or was deleted. */
export const rowOfSeq = (rows: readonly TimelineRow[], seq: number): number =>
  rows.findIndex((row) => row.type === 'msg' && row.m.seq === seq && row.m.kind !== 'deleted');
