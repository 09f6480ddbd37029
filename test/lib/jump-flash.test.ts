/*
 * Checks the brief highlight of a message that was jumped to. A serial above 0 means the message
 * is lit, and subscribers hear of each change. Fake timers let the tests step to the exact end.
 */
import {
  clearJumpFlash,
  jumpFlashSerial,
  subscribeJumpFlash,
  triggerJumpFlash,
} from '@/lib/jump-flash';

beforeEach(() => void jest.useFakeTimers());
afterEach(() => {
  // Clears while the timers are still fake, so no flash reaches the next test.
  clearJumpFlash();
  jest.useRealTimers();
});

const lit = () => [1, 2].filter((seq) => jumpFlashSerial('lobby', seq) > 0);

test('only one message at a time flashes, each for 1150 ms', () => {
  const told: number[] = [];
  const ends = [1, 2].map((seq) => subscribeJumpFlash('lobby', seq, () => told.push(seq)));
  triggerJumpFlash('lobby', 1);
  jest.advanceTimersByTime(1000);
  triggerJumpFlash('lobby', 2);
  // Message 1 is told twice, when it lights up and when message 2 replaces it.
  expect([lit(), told]).toEqual([[2], [1, 1, 2]]);
  // The first flash's timer would have ended after 150 ms of this wait; it must not put out
  // message 2.
  jest.advanceTimersByTime(1149);
  expect(lit()).toEqual([2]);
  jest.advanceTimersByTime(1);
  expect([lit(), told]).toEqual([[], [1, 1, 2, 2]]);
  ends.forEach((end) => end());
  triggerJumpFlash('lobby', 1);
  expect(told).toHaveLength(4);
});

test('a second flash of a message restarts it, and a listener may unsubscribe while it is called', () => {
  const serials: number[] = [];
  const end = subscribeJumpFlash('lobby', 1, () => end());
  subscribeJumpFlash('lobby', 1, () => serials.push(jumpFlashSerial('lobby', 1)));
  triggerJumpFlash('lobby', 1);
  triggerJumpFlash('lobby', 1);
  expect(serials).toHaveLength(2);
  // A new serial is what makes the restart visible to a listener while the message stays lit.
  expect(serials[0]).not.toBe(serials[1]);
});
