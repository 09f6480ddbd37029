/*
 * Checks the times suggested for scheduling a message, their labels and how far ahead a time must
 * be, with the clock stopped at 10:53 on March 10, 2027.
 */
import { firstChoice, isAhead, localTime, presets, whenLabel } from '@/ui/common/schedule-times';

const at = (day: number, hour: number, minute = 0) =>
  new Date(2027, 2, day, hour, minute).getTime();

beforeEach(() => jest.useFakeTimers({ now: at(10, 10, 53) }));
afterEach(() => jest.useRealTimers());

// A given time goes to the nearest quarter: 9:07 becomes 9:00 and 9:08 becomes 9:15. One from a
// past day keeps its hour but moves to today, so the offset is 0.
test.each([
  [at(10, 10, 53), undefined, [0, 11, 45]],
  [at(10, 23, 40), undefined, [1, 0, 45]],
  [at(10, 9), at(10, 9, 7), [0, 9, 0]],
  [at(10, 9), at(10, 9, 8), [0, 9, 15]],
  [at(10, 9), at(1, 20, 30), [0, 20, 30]],
  [at(27, 12), at(28, 12), [1, 12, 0]], // the clocks change in between
])(
  'the time picker opened at %d for %s starts at %j',
  (now, initial, [dayOffset, hour, minute]) => {
    expect(firstChoice(now, initial)).toEqual({ dayOffset, hour, minute });
  },
);

// The first suggestion is an hour ahead, rounded up to five minutes: 10:53 gives 11:55. Nine in
// the evening is left out once it has passed.
test.each([
  ['in the morning', at(10, 10, 53), [at(10, 11, 55), at(10, 21), at(11, 9)]],
  ['late', at(10, 22, 30), [at(10, 23, 30), at(11, 9)]],
  ['after midnight', at(10, 1), [at(10, 2), at(10, 21), at(11, 9)]],
])('the suggested times %s', (_, now, times) => {
  expect(presets(now).map(({ time }) => time)).toEqual(times);
});

test('a day with a clock change has its real length; a time must be over a minute ahead', () => {
  expect(localTime(at(27, 12), { dayOffset: 1, hour: 12, minute: 0 })).toBe(at(28, 12));
  expect([60_000, 60_001].map((ahead) => isAhead(ahead, 0))).toEqual([false, true]);
});

// \s also matches the narrow no-break space that newer locale data puts before PM. Exactly a week
// ahead gets a date, since the weekday would be today's.
test.each([
  [at(10, 21), /^Today at 9:00\sPM$/],
  [at(11, 9), /^Tomorrow at 9:00\sAM$/],
  [at(13, 9), /^Saturday at/],
  [at(17, 9), /^March 17 at/],
  [at(9, 9), /^March 9 at/],
])('%d is written as %s', (time, label) => {
  expect(whenLabel(time)).toMatch(label);
});
