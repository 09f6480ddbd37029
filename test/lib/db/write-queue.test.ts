/*
 * Checks when the write queue sends its batches, in which order, and who learns of a failure. Fake
 * timers control the delay, and the writer given to the queue only records a batch and returns a
 * promise that stays open. A test ends batch number n through `endings[n]`, so it can look at the
 * queue while a write is still running.
 */
import { createWriteQueue } from '@/lib/db/write-queue';

beforeEach(() => {
  jest.useFakeTimers();
});
afterEach(() => {
  jest.useRealTimers();
});

/** A queue whose batches end when the test calls their `endings`. */
function queueUnderTest() {
  const batches: string[][] = [];
  const endings: { ok: () => void; fail: (error: Error) => void }[] = [];
  const errors: unknown[] = [];
  const queue = createWriteQueue<string>(
    (items) => {
      batches.push(items);
      return new Promise((ok, fail) => endings.push({ ok, fail }));
    },
    (error) => errors.push(error),
  );
  return { queue, batches, endings, errors };
}
/**
 * Advances no time but lets waiting promise callbacks run, so a batch can start or finish without
 * the 150 ms delay passing.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);

test('writes go out 150 ms after the first, only the newest for each key', async () => {
  const { queue, batches } = queueUnderTest();
  queue.enqueue('a', 'a1');
  await jest.advanceTimersByTimeAsync(140);
  queue.enqueue('b', 'b1');
  queue.enqueue('a', 'a2');
  expect(batches).toEqual([]);
  // 140 + 10 ms since a1: later entries don't prolong the wait. The replaced key moves to the end,
  // so a2 comes after b1.
  await jest.advanceTimersByTimeAsync(10);
  expect(batches).toEqual([['b1', 'a2']]);
});

test('batches never overlap, and an immediate write goes ahead of the pending ones', async () => {
  const { queue, batches, endings } = queueUnderTest();
  queue.enqueue('a', 'a1');
  const first = queue.immediate('now');
  await settle();
  // Has to wait for the running batch, although it is immediate.
  const second = queue.immediate('then');
  await settle();
  expect(batches).toEqual([['now']]);
  endings[0]!.ok();
  await first;
  await settle();
  expect(batches).toEqual([['now'], ['then']]);
  endings[1]!.fail(new Error('full'));
  await expect(second).rejects.toThrow('full');
  // The failure of 'then' reached only its caller; the queue goes on and writes a1, which both
  // immediate writes had overtaken.
  await jest.advanceTimersByTimeAsync(150);
  expect(batches[2]).toEqual(['a1']);
});

test('waiting batches are written together, and one by one if that fails', async () => {
  const { queue, batches, endings } = queueUnderTest();
  const sent = queue.immediate('the text is in the outbox');
  queue.enqueue('field', 'the field is empty');
  const emptied = queue.flush();
  await settle();
  expect(batches).toEqual([['the text is in the outbox', 'the field is empty']]);
  // After the joint batch fails, `endings[1]` is the text alone and `endings[2]` the field alone.
  // So one bad entry doesn't take the other down, and each caller hears of its own.
  endings[0]!.fail(new Error('full'));
  await settle();
  endings[1]!.ok();
  await expect(sent).resolves.toBeUndefined();
  endings[2]!.fail(new Error('full'));
  await expect(emptied).rejects.toThrow('full');
});

test('a flush during a running batch also writes newer entries, and reports the failure', async () => {
  const { queue, batches, endings } = queueUnderTest();
  queue.enqueue('a', 'a1');
  const first = queue.flush();
  await settle();
  const flushed = queue.flush();
  // Added after the second flush was asked for, yet that flush waits for it too.
  queue.enqueue('b', 'b1');
  const failures = Promise.allSettled([first, flushed]);
  endings[0]!.fail(new Error('full'));
  await settle();
  expect(batches).toEqual([['a1'], ['b1']]);
  endings[1]!.ok();
  // b1 was written, but the second flush also covers the running a1, whose failure it must report.
  // The next flush starts without it.
  expect((await failures).map(({ status }) => status)).toEqual(['rejected', 'rejected']);
  await expect(queue.flush()).resolves.toBeUndefined();
});

test('drops a queued write but keeps a later one for the same key', async () => {
  const { queue, batches, errors, endings } = queueUnderTest();
  queue.enqueue('a', 'a1');
  queue.enqueue('b', 'b1');
  // Only removes what is queued at this moment; the key isn't blocked, as a2 shows later.
  queue.drop((key) => key === 'a');
  queue.enqueue('c', 'c1');
  await jest.advanceTimersByTimeAsync(150);
  expect(batches).toEqual([['b1', 'c1']]);
  endings[0]!.fail(new Error('full'));
  await settle();
  // Nobody awaits a write sent by the timer, so its failure goes to the error callback, once for
  // the whole batch.
  expect(errors).toHaveLength(1);
  queue.enqueue('a', 'a2');
  await jest.advanceTimersByTimeAsync(150);
  expect(batches[1]).toEqual(['a2']);
});
