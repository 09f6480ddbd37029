import type { TimelineRow } from './timeline-rows';
import type { TimelineListHandle } from './TimelineList';

const rowAfter = (rows: readonly TimelineRow[], last: TimelineRow | undefined) =>
  last && rows[rows.findIndex(({ key }) => key === last.key) + 1]?.key;

/**
 * A list doesn't follow what joins it while it is in the reader's hand. Whoever lets go of it where its end was is to see
 * what came meanwhile; this remembers where that was.
 */
export function createJoinedInHand() {
  /** The first row that joined at all. */
  let first: string | undefined;
  /** The first one that joined behind a list that was at its end. */
  let missed: string | undefined;

  return {
    isAny: () => first !== undefined,
    note(rows: readonly TimelineRow[], before: readonly TimelineRow[], atEnd: boolean): void {
      const next = rowAfter(rows, before.at(-1));
      first ??= next;
      if (atEnd) missed ??= next;
    },
    /** The list has come to its new end. */
    reachEnd: () => void (missed = undefined),
    forget: () => void (first = missed = undefined),

    /** `height`: so far down a row that was missed still shows that the list stands there. */
    isAtOldEnd(list: TimelineListHandle, rows: readonly TimelineRow[], height: number): boolean {
      const placeOf = (row: string | undefined) => rows.findIndex(({ key }) => key === row);
      const place = placeOf(missed);
      const top = place < 0 ? undefined : list.topOf(place);
      if (top !== undefined && top <= height) return true;
      const from = placeOf(first);
      return from >= 0 && rows.some((_, at) => at >= from && list.stoppedBefore(at));
    },
  };
}
