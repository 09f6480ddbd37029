/*
 * Checks when a list is scrolled to its end, using a fake list and fake timers. A call of stay
 * asks to remain at the end; after a pause the list is scrolled if it isn't there yet, and settled
 * reports that it has arrived. A call of leave calls this off.
 */
import { createStayingAtEnd } from '@/ui/chat/staying-at-end';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** A list that needs `steps` scrolls to reach its end. */
function aList(steps: number, hasMore = false) {
  // left counts the scrolls still missing, and zero means that the end is reached.
  const seen = { left: steps, scrolled: 0, settled: 0 };
  const end = createStayingAtEnd({
    isAtEnd: () => seen.left === 0,
    scrollToEnd: () => {
      seen.scrolled += 1;
      if (seen.left > 0) seen.left -= 1;
    },
    settled: () => {
      seen.settled += 1;
    },
    hasMore: () => hasMore,
  });
  return { seen, end };
}

test.each([
  ['that reaches its end by itself isn’t scrolled', 0, false, { scrolled: 0, settled: 1 }, false],
  ['that is one step short is scrolled to its end', 1, false, { scrolled: 1, settled: 1 }, false],
  ['that never reaches its end is scrolled only once', 9, false, { scrolled: 1 }, false],
  ['that expects more rows stays at its end', 0, true, { settled: 1 }, true],
])('a list %s', (_, steps, hasMore, expected, stays) => {
  const { seen, end } = aList(steps, hasMore);
  end.stay();
  expect(end.isStaying()).toBe(true);
  jest.advanceTimersByTime(1_000);
  expect(seen).toMatchObject(expected);
  expect(end.isStaying()).toBe(stays);
});

test('a list scrolls when new rows pause, but not after the reader has left its end', () => {
  const { seen, end } = aList(1);
  // The calls come 100 ms apart for a whole second, and each one puts the pending scroll off
  // again.
  for (let row = 0; row < 10; row += 1) {
    end.stay();
    jest.advanceTimersByTime(100);
  }
  expect(seen.scrolled).toBe(0);
  end.leave();
  jest.advanceTimersByTime(1_000);
  expect(seen).toMatchObject({ scrolled: 0, settled: 0 });
});
