/*
 * Checks the texts and numbers shown for a poll: percentages, time left and headline. `aPoll`
 * builds a record from bare vote counts, and the tests pass the time in as a number, so no clock
 * has to be faked.
 */
import type { PollRecord } from '@/lib/records';
import { headline, isOver, percentages, timeLeft } from '@/ui/polls/poll-rules';

const HOUR = 3_600_000;

const aPoll = (votes: (number | null | undefined)[], more: Partial<PollRecord> = {}) => ({
  options: votes.map((count, i) => ({ id: `o${i + 1}`, text: `Option ${i + 1}`, votes: count })),
  total: votes.reduce<number>((sum, count) => sum + (count ?? 0), 0),
  multiple: false,
  quiz: false,
  anonymous: true,
  closes_at: null,
  closed: false,
  my_votes: [],
  correct: null,
  explanation: '',
  revealed: false,
  can_close: false,
  ...more,
});

// With a single choice the shares are rounded down and the missing points go to the largest
// remainders, then by place. For 1, 4, 1 that is 16, 66 and 16, two short of 100, so the first two
// options get one more each. With several choices each share is rounded on its own: 12.5 becomes
// 13 and 87.5 becomes 88.
test.each<[string, (number | null | undefined)[], Partial<PollRecord>, number[]]>([
  ['an equal third each', [1, 1, 1], {}, [34, 33, 33]],
  ['two to one', [2, 1], {}, [67, 33]],
  ['the largest remainder first', [5, 3, 0], {}, [63, 37, 0]],
  ['equal remainders by place', [2, 2, 1, 1], {}, [33, 33, 17, 17]],
  ['equal remainders of unequal counts by place', [1, 4, 1], {}, [17, 67, 16]],
  ['nothing for an option without votes', [1, 1, 0], { total: 3 }, [34, 34, 0]],
  ['several choices each', [1, 1, 1], { multiple: true, total: 2 }, [50, 50, 50]],
  ['halves up', [1, 7], { multiple: true, total: 8 }, [13, 88]],
  ['withheld counts', [null, undefined], { total: 5 }, [0, 0]],
  ['no votes yet', [0, 0], {}, [0, 0]],
])('the percentages of a poll: %s', (_, votes, more, percents) => {
  expect(percentages(aPoll(votes, more))).toEqual(percents);
});

// Times are rounded up, and a full unit moves to the next one: 59 minutes and a second are 60
// minutes, shown as 1 hour.
test.each([
  [59_000, '1 minute'],
  [59 * 60_000 + 1_000, '1 hour'],
  [2 * HOUR + 600_000, '3 hours'],
  [23.5 * HOUR, '1 day'],
  [72 * HOUR - 1_000, '3 days'],
  [72 * HOUR, '3 days'],
])('%d ms before its end a poll has %s left', (ms, text) => {
  expect(timeLeft(ms)).toBe(text);
});

test('a poll’s headline shows its kind and state, and ends by the device’s clock', () => {
  const quiz = aPoll([], { quiz: true, anonymous: false, closes_at: 2 * HOUR });
  expect(headline(quiz, HOUR)).toBe('Public quiz · 1 hour left');
  expect(headline(quiz, 2 * HOUR)).toBe('Public quiz · Ended');
  // At the exact closing time the poll is already over, though `closed` is still false.
  expect([HOUR, 2 * HOUR].map((now) => isOver(quiz, now))).toEqual([false, true]);
  expect(headline(aPoll([], { multiple: true }), 0)).toBe('Anonymous poll · Multiple choices');
  expect(headline(aPoll([], { closes_at: 0, closed: true, multiple: true }), 0)).toMatch(/Ended$/);
  expect(headline(aPoll([]), 0)).toBe('Anonymous poll');
});
