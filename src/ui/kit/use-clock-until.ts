import { useEffect, useState } from 'react';
import { AppState } from 'react-native';

/** Timers can't wait longer. */
const LONGEST_MS = 2 ** 31 - 1;

/** The time, as far as it matters: it moves on when `at` changes or has come, and `every` so many milliseconds. */
export function useClockUntil(at: number | null | undefined, every = Infinity): number {
  const [now, setNow] = useState(Date.now);
  const [known, setKnown] = useState(at);
  if (!Object.is(at, known)) {
    setKnown(at);
    setNow(Date.now);
  }
  useEffect(() => {
    if (!at) return undefined;
    const wait = Math.min(at > now ? at - Date.now() : Infinity, every);
    if (wait === Infinity) return undefined;
    const look = () => setNow(Date.now());
    const timer = setTimeout(look, Math.min(wait, LONGEST_MS));
    // No timer runs while the app is away.
    const listener = AppState.addEventListener('change', (next) => {
      if (next === 'active') look();
    });
    return () => {
      clearTimeout(timer);
      listener.remove();
    };
  }, [at, every, now]);
  return now;
}
