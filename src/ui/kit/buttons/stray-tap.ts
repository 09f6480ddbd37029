import type { GestureResponderEvent } from 'react-native';

/** The taps of a double tap are at most this far apart, in time and place. */
const DOUBLE_TAP_MS = 400;
const SAME_PLACE = 24;

interface Tap {
  at: number;
  x: number;
  y: number;
  /** The id of the pressed element. */
  on: string;
}

let last: Tap | undefined;

/** Returns null for a press without coordinates, by a key or a test. */
function tapOf(event: GestureResponderEvent | undefined, on: string): Tap | null {
  if (!event?.nativeEvent) return null;
  const { pageX: x, pageY: y, timestamp } = event.nativeEvent;
  // Browsers call the time `timeStamp`.
  const { timeStamp: at = timestamp } = event.nativeEvent as { timeStamp?: number };
  return x > 0 || y > 0 ? { at, x, y, on } : null;
}

/**
 * Whether this is the second tap of a double tap on something else: a sheet, a menu or a screen has
 * just opened under the finger, and the user hasn't read it yet.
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
