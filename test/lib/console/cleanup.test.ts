/*
 * Checks the storage cleanup, which asks for one batch after another until it is done or has to
 * stop, and the reading of a retention period. A fake `send` hands out prepared answers, so the
 * number of calls shows where the loop ended.
 */
import { isPurgeBatch, runStoragePurge } from '@/ui/console/storage/cleanup';
import { readRetention } from '@/ui/console/storage/retention';

const batch = (completed: number, pending: number, has_more: boolean) => ({
  claimed: completed + pending,
  completed,
  pending,
  has_more,
});

// A pending file doesn't stop the loop but turns the end into 'partial'. A batch that completes
// nothing while more is left is 'stalled', since going on might never end.
test.each([
  ['complete', [batch(30, 0, true), batch(0, 0, false)], 2],
  ['partial', [batch(29, 1, true), batch(5, 0, false)], 2],
  ['stalled', [batch(30, 0, true), batch(0, 0, true), batch(1, 0, false)], 2],
  ['dry', [{ file_count: 3, bytes: 12 }], 1],
  ['paused', [batch(30, 0, true), batch(30, 0, true), batch(30, 0, true), batch(1, 0, false)], 3],
] as const)('a cleanup ends as "%s"', async (ending, answers, calls) => {
  const left = [...answers] as unknown[];
  const send = jest.fn(async () => left.shift());
  const totals = jest.fn();
  // Permission ends after three calls, so the fourth answer of the 'paused' case is never fetched.
  const goesOn = () => send.mock.calls.length < 3;
  expect(await runStoragePurge(send, goesOn, totals)).toBe(ending);
  expect(send).toHaveBeenCalledTimes(calls);
});

test('a batch whose counts don’t add up is rejected', () => {
  // 3 completed and 1 pending can't make 5 claimed. 31 adds up, but exceeds the 30 that a batch
  // may hold.
  expect(isPurgeBatch({ ...batch(3, 1, true), claimed: 5 })).toBe(false);
  expect(isPurgeBatch(batch(31, 0, true))).toBe(false);
  expect(isPurgeBatch(batch(30, 0, true))).toBe(true);
});

// Empty text is a valid choice and gives null, while undefined marks a mistake. Arabic digits are
// accepted.
test.each([
  ['', null],
  [' ٣٠ ', 30],
  ['100000000', 100_000_000],
  ['100000001', undefined],
  ['0', undefined],
  ['1.5', undefined],
])('a retention of "%s" is read as %s days', (text, days) => {
  expect(readRetention(text)).toBe(days);
});
