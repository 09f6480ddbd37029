import { useState } from 'react';
import type { TimelineRow } from './timeline-rows';

/** In points: how far beyond the screen rows are rendered. */
const FULL = 600;
const AFTER_PAGE = 60;
const GROWTH = 60;

/** More new messages than this, at one end, are a page of history. */
const FEW = 5;

const isMessage = ({ type }: TimelineRow) => type === 'msg';

export function bringsPage(before: readonly TimelineRow[], rows: readonly TimelineRow[]): boolean {
  const first = before.find(isMessage)?.key;
  const last = before.findLast(isMessage)?.key;
  const above = rows.findIndex(({ key }) => key === first);
  const end = rows.findLastIndex(({ key }) => key === last);
  return above > FEW || (end >= 0 && rows.length - 1 - end > FEW);
}

/**
 * A page of history brings many rows near the screen at once. Drawn together they would hold up the
 * reader's scrolling, so each of the next scroll events draws a few.
 */
export function useReach(rows: readonly TimelineRow[]): [reach: number, grow: () => void] {
  const [drawn, setDrawn] = useState({ rows, reach: FULL });
  if (drawn.rows !== rows) {
    setDrawn({ rows, reach: bringsPage(drawn.rows, rows) ? AFTER_PAGE : drawn.reach });
  }
  const { reach } = drawn;
  const grow = () => {
    if (reach < FULL) setDrawn((now) => ({ ...now, reach: Math.min(FULL, now.reach + GROWTH) }));
  };
  return [reach, grow];
}
