import { steadyNow } from '@/platform/time';
import type { TimelineRow } from './timeline-rows';
import type { TimelineListHandle } from './TimelineList';
import { floatingDateRow, scrollGesture } from './viewport-rules';

const CHECK_MS = 96;
const REVEAL_MS = 120;
/** How long a shown date is still updated after the gesture. */
const STANDS_MS = 1_200;
/** A day row this close to the top replaces the floating date. */
const ROOM_PX = 44;

interface DateDisplay {
  revealDate: (day: number, time: number) => void;
  hideDate: () => void;
}

/** While the reader moves the list, the day of the top message floats above it. */
export function createFloatingDate(display: DateDisplay) {
  const gesture = scrollGesture();
  let shownAt = 0;
  let checkedAt = 0;

  const hide = () => {
    shownAt = 0;
    display.hideDate();
  };

  return {
    beginDrag: () => {
      gesture.begin();
      shownAt = 0;
    },
    endDrag: () => gesture.end(steadyNow()),
    beginMomentum: () => gesture.momentum(steadyNow()),
    endMomentum: () => gesture.reset(),

    /** For when the app itself scrolls the list, or another list replaces it. */
    reset: () => {
      gesture.reset();
      hide();
    },

    /** `covered`: height hidden at the list's top. `mayAppear`: the user is the one who scrolls. */
    follow(
      list: TimelineListHandle,
      rows: readonly TimelineRow[],
      covered: number,
      mayAppear: boolean,
    ): void {
      const now = steadyNow();
      if (!gesture.active && now - shownAt >= STANDS_MS) return;
      if (now - checkedAt < CHECK_MS) return;
      checkedAt = now;
      const [first, end] = list.range();
      let start = first;
      while (start < end && (list.topOf(start + 1) ?? Infinity) < covered) start += 1;
      let last = Math.min(start + 1, end);
      while (last < end && (list.topOf(last + 1) ?? Infinity) < covered + ROOM_PX) last += 1;
      const row = floatingDateRow(rows, start, last);
      if (!row?.m.created_at) hide();
      else if (gesture.active && mayAppear && now - shownAt >= REVEAL_MS) {
        shownAt = now;
        display.revealDate(row.day, row.m.created_at);
      }
    },
  };
}
