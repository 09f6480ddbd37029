import { isPrivateSequence, isPublicMessage } from '@/lib/private-messages';
import type { MessageRecord } from '@/lib/records';
import type { Direction } from './timeline-model';
import type { MessageRow, TimelineRow } from './timeline-rows';

/** Nearer targets are scrolled to; farther ones open in a new layer. */
const NEAR_ROWS = 14;

export const isNear = (index: number, top: number): boolean =>
  top >= 0 && Math.abs(index - top) < NEAR_ROWS;

/** Where a jump began: at a message, or at the chat's end, which moves as messages arrive. */
export type Origin = number | 'end';

/** Origins of past jumps, to return to. */
export function jumpReturns(limit = 12) {
  let origins: Origin[] = [];
  let clearedSeq = 0;
  return {
    get size() {
      return origins.length;
    },
    push(origin: Origin | null, target: number) {
      if (origin === null || origin === target || origin === origins.at(-1)) return;
      origins.push(origin);
      if (origins.length > limit) origins.shift();
    },
    pop: () => origins.pop(),
    clear: () => void (origins = []),
    /** For a history cleared up to `cleared`. Clearing also deletes all private messages. */
    forget(cleared: number) {
      if (cleared <= clearedSeq) return;
      clearedSeq = cleared;
      origins = origins.filter(
        (origin) => origin !== 'end' && origin > cleared && !isPrivateSequence(origin),
      );
    },
  };
}

/** Momentum that starts later than this after a drag wasn't caused by it. */
const FLING_MS = 350;

/** Whether the reader is moving the list: a drag, and the fling that follows it. */
export function scrollGesture() {
  let endedAt: number | undefined;
  const gesture = {
    active: false,
    begin() {
      gesture.active = true;
      endedAt = undefined;
    },
    end(now: number) {
      if (gesture.active) endedAt = now;
      gesture.active = false;
    },
    momentum(now: number) {
      gesture.active = endedAt !== undefined && now - endedAt < FLING_MS;
      endedAt = undefined;
    },
    reset() {
      gesture.active = false;
      endedAt = undefined;
    },
  };
  return gesture;
}

/** Messages after the last row. Their senders are hidden, so they never come into view. */
export function hiddenEnd(
  rows: readonly TimelineRow[],
  messages: readonly MessageRecord[],
): number[] {
  const last = rows.findLast((row) => row.type === 'msg' && isPublicMessage(row.m));
  const end = (last && seqOf(last)) ?? 0;
  return messages
    .filter((message) => isPublicMessage(message) && message.seq! > end)
    .map(({ seq }) => seq!);
}

const seqOf = (row: TimelineRow): number | null => (row.type === 'msg' ? row.m.seq : null);

/** `seq` of the newest message that has one. */
export const lastSeq = (rows: readonly TimelineRow[]): number | null => {
  const last = rows.findLast((row) => seqOf(row) !== null);
  return last ? seqOf(last) : null;
};

/** From which side a message to jump to comes: -1 from above, 1 from below. */
export function jumpDirection(
  rows: readonly TimelineRow[],
  origin: number | null,
  target: number,
): Direction {
  if (origin !== null && origin !== target) return target < origin ? -1 : 1;
  const loaded = rows.map(seqOf).filter((seq) => seq !== null);
  const first = loaded[0];
  const last = loaded.at(-1);
  if (first === undefined || last === undefined) return -1;
  return target - first > last - target ? 1 : -1;
}

/**
 * The message whose day floats above the rows from `start` to `end`; none while a row of another
 * kind is there.
 */
export function floatingDateRow(
  rows: readonly TimelineRow[],
  start: number,
  end: number,
): MessageRow | undefined {
  const first = rows[start];
  if (start < 0 || start > end || first?.type !== 'msg') return undefined;
  return rows.slice(start, end + 1).every(({ type }) => type === 'msg') ? first : undefined;
}

export interface MentionState {
  /** Ascending; the server names only the first ones. */
  seqs: readonly number[] | undefined;
  count: number;
}

/** Whether a message in view is a mention that the user has not read. */
export function isUnreadMention(
  { m, mentionsMe }: Pick<MessageRow, 'm' | 'mentionsMe'>,
  { seqs, count }: MentionState,
): boolean {
  if (m.seq === null) return false;
  if (seqs?.includes(m.seq)) return true;
  const isBeyondList = !seqs || (count > seqs.length && m.seq > (seqs.at(-1) ?? 0));
  if (!isBeyondList) return false;
  return m.mention_read === false || (count > 0 && mentionsMe && m.mention_read !== true);
}

/** The visible part of the timeline. */
export interface VisibleSummary {
  /** Key of the first message row. Its index would change when older messages load. */
  key: string | null;
  seq: number | null;
  /** The newest message that counts for how far the chat was read; 0 for none. */
  publicSeq: number;
  unreadMentions: number[];
}

export const NOTHING_VISIBLE: VisibleSummary = {
  key: null,
  seq: null,
  publicSeq: 0,
  unreadMentions: [],
};

/** `rows`: visible rows in order. `passed`: messages of hidden people that count as read. */
export function summarize(
  rows: readonly TimelineRow[],
  mentions: MentionState,
  passed: readonly number[] = [],
): VisibleSummary {
  const messages = rows.filter((row) => row.type === 'msg');
  const [top] = messages;
  if (!top) return NOTHING_VISIBLE;
  const accepted = messages.filter(({ m }) => m.seq !== null);
  return {
    key: top.key,
    seq: top.m.seq,
    publicSeq: Math.max(
      0,
      ...passed,
      ...accepted.filter(({ m }) => isPublicMessage(m)).map(({ m }) => m.seq!),
    ),
    unreadMentions: accepted
      .filter((row) => row.m.kind !== 'deleted' && isUnreadMention(row, mentions))
      .map(({ m }) => m.seq!)
      .concat(passed.filter((seq) => mentions.seqs?.includes(seq))),
  };
}
