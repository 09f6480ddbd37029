/*
 * Checks that the later taps of a double tap don't press a button that has just appeared in the
 * same place.
 */
import type { GestureResponderEvent } from 'react-native';
import { isStrayTap } from '@/ui/kit/buttons/stray-tap';

let start = 0;
beforeEach(() => {
  // The last tap is remembered between tests, so each test starts ten seconds later.
  start += 10_000;
});
const tap = (after: number, pageX = 300, pageY = 700) =>
  ({ nativeEvent: { timestamp: start + after, pageX, pageY } }) as GestureResponderEvent;

test('a double tap doesn’t press what has just opened under the finger', () => {
  expect(isStrayTap(tap(0), 'more')).toBe(false);
  expect(isStrayTap(tap(250, 304, 695), 'ban')).toBe(true);
  expect(isStrayTap(tap(390), 'ban')).toBe(true); // nor does a third tap
  // This is 110 ms after the third tap but counts, so ignored taps don't prolong the wait.
  expect(isStrayTap(tap(500), 'ban')).toBe(false);
});

test.each([
  ['a second press on the same button', () => tap(100), 'more'],
  ['a press beside it', () => tap(100, 300, 740), 'ban'],
  ['a press by a key', () => tap(100, 0, 0), 'ban'],
  ['a press without an event', () => undefined, 'ban'],
])('%s counts at once', (_, second, on) => {
  isStrayTap(tap(0), 'more');
  expect(isStrayTap(second(), on)).toBe(false);
});
