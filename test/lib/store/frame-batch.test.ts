/*
 * Checks a queue that gathers items and hands them to a callback as one array per animation frame.
 * Under fake timers nothing is applied until a test moves the clock or flushes. The callback
 * records whole arrays, so the expectations show grouping as well as order.
 */
import { createFrameBatch } from '@/lib/store/live/frame-batch';

beforeEach(() => jest.useFakeTimers());

function batch() {
  const applied: number[][] = [];
  return { applied, ...createFrameBatch<number>((items) => applied.push(items)) };
}

test('events within a frame are applied together, in order', () => {
  const { applied, enqueue } = batch();
  for (let item = 1; item <= 10; item += 1) enqueue(item);
  expect(applied).toEqual([]);
  jest.runAllTimers();
  enqueue(11);
  jest.runAllTimers();
  expect(applied).toEqual([[1, 2, 3, 4, 5, 6, 7, 8, 9, 10], [11]]);
});

test('a hidden page gets no animation frames, yet its events are applied', () => {
  // The mock returns a handle but runs no callback, so something other than a frame has to apply
  // the item within 32 ms.
  jest.spyOn(globalThis, 'requestAnimationFrame').mockReturnValue(1);
  const { applied, enqueue } = batch();
  enqueue(1);
  jest.advanceTimersByTime(32);
  expect(applied).toEqual([[1]]);
  jest.restoreAllMocks();
});

test('flushing applies events at once and only once; clearing drops them', () => {
  const { applied, enqueue, flush, clear } = batch();
  enqueue(1);
  flush();
  flush();
  enqueue(2);
  clear();
  jest.runAllTimers();
  expect(applied).toEqual([[1]]);
});

test('events that arrive while a batch is applied form the next one', () => {
  const applied: number[][] = [];
  const { enqueue } = createFrameBatch<number>((items) => {
    // Runs before the push, so `applied` is still empty and 3 is added just once. It must not slip
    // into [1, 2], the array being applied.
    if (applied.length === 0) enqueue(3);
    applied.push(items);
  });
  enqueue(1);
  enqueue(2);
  jest.runAllTimers();
  expect(applied).toEqual([[1, 2], [3]]);
});
