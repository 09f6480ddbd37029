import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { dateNow } from '@/platform/time';

/** Timers can't wait longer. */
const LONGEST_MS = 2 ** 31 - 1;

/**
 * The time, as far as it matters: it moves on when `at` changes or has come, and `every` so many milliseconds. `clock`
 * is the one that `at` was read from.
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
    // No timer runs while the app is away.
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
