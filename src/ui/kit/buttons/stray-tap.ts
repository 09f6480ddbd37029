import type { GestureResponderEvent } from 'react-native';

/** The two taps of a double tap lie no further apart. */
const DOUBLE_TAP_MS = 400;
const SAME_PLACE = 24;

interface Tap {
  at: number;
  x: number;
  y: number;
  /** What was pressed. */
  on: string;
}

let last: Tap | undefined;

/** Null for a press without a place: by a key, by a test. */
function tapOf(event: GestureResponderEvent | undefined, on: string): Tap | null {
  if (!event?.nativeEvent) return null;
  const { pageX: x, pageY: y, timestamp } = event.nativeEvent;
  const { timeStamp: at = timestamp } = event.nativeEvent as { timeStamp?: number }; // a browser's click
  return x > 0 || y > 0 ? { at, x, y, on } : null;
}

/**
 * Whether this is the second tap of two that were meant for something else: a sheet, a menu or a screen has opened
 * under the finger since, and nobody has read yet what lies there now.
 */
export function isStrayTap(event: GestureResponderEvent | undefined, on: string): boolean {
  const tap = tapOf(event, on);
  const before = last;
  if (!tap) return false;
  const isStray =
    !!before &&
    before.on !== on &&
    tap.at - before.at < DOUBLE_TAP_MS &&
    Math.hypot(tap.x - before.x, tap.y - before.y) < SAME_PLACE;
  if (!isStray) last = tap;
  return isStray;
}
