import { type MessageView, viewOf } from '../message/message-parts';
import type { TimelineRow } from './timeline-rows';

/** Estimated heights, rather too low: a row too many is off screen, a row too few leaves a gap. */
const LINE = 22;
const OTHER_ROW = 30;
const BUBBLE = 40;
const NAME = 20;
const LETTER = 8;
const ANSWERED = 40;
const REACTIONS = 24;
/** Height of a message's media or card, without its text. */
const VIEWS: Record<MessageView, number> = {
  image: 90,
  video: 100,
  'video in preparation': 0,
  voice: 20,
  file: 30,
  gif: 60,
  lesson: 80,
  promo: 110,
  poll: 120,
  signal: 160,
};

function leastHeight(row: TimelineRow, width: number): number {
  if (row.type === 'space') return row.height;
  if (row.type !== 'msg' || row.m.kind === 'system') return OTHER_ROW;
  const { m, showName, own } = row;
  const view = viewOf(m);
  const lines = Math.ceil((m.text.length * LETTER) / width);
  return (
    BUBBLE +
    LINE * Math.max(0, lines - 1) +
    (view ? VIEWS[view] : 0) +
    (showName && !own ? NAME : 0) +
    (m.reply_preview ? ANSWERED : 0) +
    (Object.keys(m.reactions).length > 0 ? REACTIONS : 0)
  );
}

export interface OpeningRows {
  /** Rows that end where `below` begins. */
  above: readonly TimelineRow[];
  below: readonly TimelineRow[];
}

/** The rows that fill a window of this size when a timeline opens at row `start` or at its end. */
export function openingRows(
  rows: readonly TimelineRow[],
  start: number,
  { width, height }: { width: number; height: number },
): OpeningRows {
  let left = height;
  let end = start;
  while (end < rows.length && left > 0) left -= leastHeight(rows[end++]!, width);
  let first = start;
  while (first > 0 && left > 0) left -= leastHeight(rows[--first]!, width);
  return {
    above: rows.slice(Math.min(first, Math.max(0, start - 1)), start),
    below: rows.slice(start, end),
  };
}
