/** Loads the module again, with its two clocks at these times. */
function start(date: number, running: number) {
  const clocks = { date, running };
  jest.useFakeTimers({ now: date });
  jest.spyOn(performance, 'now').mockImplementation(() => clocks.running);
  // Without this, `require` would return the module with the state left by an earlier row.
  jest.resetModules();
  const { ageOf, steadyNow } = require('@/platform/time') as typeof import('@/platform/time');
  /** `ran`: how much of the time the device was awake. */
  const pass = (passed: number, ran = passed) => {
    jest.setSystemTime((clocks.date += passed));
    clocks.running += ran;
  };
  return { ageOf, steadyNow, pass };
}

const HOUR = 3_600_000;

// Each expected age is the sum, over the steps, of the larger advance of the two clocks. Going
// back 3 hours while 20 ms run counts as 20, and 5,000 more make 5,020.
test.each<[string, [passed: number, ran?: number][], number]>([
  ['as time passes', [[50], [HOUR]], HOUR + 50],
  ['the clock set back by hours', [[-3 * HOUR, 20], [5_000]], 5_020],
  ['a night asleep', [[8 * HOUR, 300], [1_000]], 8 * HOUR + 1_000],
  [
    'a night asleep, with the clock set back before',
    [
      [-3 * HOUR, 0],
      [8 * HOUR, 0],
    ],
    8 * HOUR,
  ],
  ['a clock that runs a little slow', Array(100).fill([99, 100]), 10_000],
])('steadyNow measures an age: %s', (_what, steps, age) => {
  const { steadyNow, pass } = start(1_900_000_000_000, 700);
  const noted = steadyNow();
  for (const step of steps) {
    pass(...step);
    // The reading between steps matters: with the clock first 3 hours back and then 8 on, a single
    // reading at the end would find it only 5 hours ahead.
    steadyNow();
  }
  expect(steadyNow() - noted).toBe(age);
});

test('a time from an earlier run counts as infinitely old if the clock is behind it', () => {
  const { ageOf, pass } = start(1_900_000_000_000, 0);
  const noted = 1_900_000_000_000 - 1_000;
  expect(ageOf(noted)).toBe(1_000);
  // The clock goes back 3,600 seconds, which puts the noted time 3,599 seconds ahead of it.
  pass(-HOUR);
  expect(ageOf(noted)).toBe(Infinity);
});
