import {
  clearJumpFlash,
  jumpFlashSerial,
  subscribeJumpFlash,
  triggerJumpFlash,
} from '@/lib/jump-flash';

beforeEach(() => void jest.useFakeTimers());
afterEach(() => {
  clearJumpFlash();
  jest.useRealTimers();
});

const lit = () => [1, 2].filter((seq) => jumpFlashSerial('lobby', seq) > 0);

test('one message at a time lights up, each for its own while', () => {
  const told: number[] = [];
  const ends = [1, 2].map((seq) => subscribeJumpFlash('lobby', seq, () => told.push(seq)));
  triggerJumpFlash('lobby', 1);
  jest.advanceTimersByTime(1000);
  triggerJumpFlash('lobby', 2);
  expect([lit(), told]).toEqual([[2], [1, 1, 2]]);
  jest.advanceTimersByTime(1149);
  expect(lit()).toEqual([2]);
  jest.advanceTimersByTime(1);
  expect([lit(), told]).toEqual([[], [1, 1, 2, 2]]);
  ends.forEach((end) => end());
  triggerJumpFlash('lobby', 1);
  expect(told).toHaveLength(4);
});

test('a second flash on the same message starts anew, and a listener may leave while it is told', () => {
  const serials: number[] = [];
  const end = subscribeJumpFlash('lobby', 1, () => end());
  subscribeJumpFlash('lobby', 1, () => serials.push(jumpFlashSerial('lobby', 1)));
  triggerJumpFlash('lobby', 1);
  triggerJumpFlash('lobby', 1);
  expect(serials).toHaveLength(2);
  expect(serials[0]).not.toBe(serials[1]);
});
