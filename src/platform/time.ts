/**
 * What the device's clock shows: for dates, which people, files and the server read. It may be set at any moment, also
 * back.
 */
export const dateNow = (): number => new Date().getTime();

/** How long ago a date of an earlier run was; one that is still to come tells that the clock was set back since. */
export function ageOf(noted: number): number {
  const age = dateNow() - noted;
  return age < 0 ? Infinity : age;
}

/** Beyond what two clocks differ by themselves between two looks. */
const JUMP_MS = 1_000;

let time = dateNow();
let date = time;
let running = performance.now();

/**
 * For ages, pauses and patience: begins with the device's clock and then only goes on, also when that is set back.
 * `performance.now()` alone won't do, since it stands still while an Android phone or a Mac sleeps; the date tells how
 * long that was.
 */
export function steadyNow(): number {
  const ran = performance.now() - running;
  const passed = dateNow() - date;
  running += ran;
  date += passed;
  time += passed > ran + JUMP_MS ? passed : ran;
  return Math.round(time);
}
