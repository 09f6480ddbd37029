/**
 * The device's clock, for dates that users, files and the server read. It may change at any time,
 * also backwards.
 */
export const dateNow = (): number => new Date().getTime();

/** The age of a date from an earlier run. Infinite for a future date: the clock was set back. */
export function ageOf(noted: number): number {
  const age = dateNow() - noted;
  return age < 0 ? Infinity : age;
}

/** More than the two clocks normally drift apart between two calls. */
const JUMP_MS = 1_000;

let time = dateNow();
let date = time;
let running = performance.now();

/**
 * For ages, pauses and timeouts: starts with the device's clock and never goes back.
 * `performance.now()` alone isn't enough, since it stops while an Android phone or a Mac sleeps;
 * the date tells for how long.
 */
export function steadyNow(): number {
  const ran = performance.now() - running;
  const passed = dateNow() - date;
  running += ran;
  date += passed;
  time += passed > ran + JUMP_MS ? passed : ran;
  return Math.round(time);
}
