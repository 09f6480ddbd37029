import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { dateNow } from '@/platform/time';

/** Timers can't wait longer. */
const LONGEST_MS = 2 ** 31 - 1;

/**
 * The current time. It is updated when `at` changes or is reached, and every `every` milliseconds.
 * `clock` is the clock of `at`.
 */
export function useClockUntil(
  at: number | null | undefined,
  every = Infinity,
  clock = dateNow,
): number {
  const [now, setNow] = useState(clock);
  const [known, setKnown] = useState(at);
  if (!Object.is(at, known)) {
    setKnown(at);
    setNow(clock);
  }
  useEffect(() => {
    if (!at) return undefined;
    const wait = Math.min(at > now ? at - clock() : Infinity, every);
    if (wait === Infinity) return undefined;
    const look = () => setNow(clock());
    const timer = setTimeout(look, Math.min(wait, LONGEST_MS));
    // Timers don't run while the app is in the background.
    const listener = AppState.addEventListener('change', (next) => {
      if (next === 'active') look();
    });
    return () => {
      clearTimeout(timer);
      listener.remove();
    };
  }, [at, clock, every, now]);
  return now;
}
