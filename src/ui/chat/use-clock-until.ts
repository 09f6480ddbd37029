import { useEffect, useState } from 'react';

/** Timers can't wait longer. */
const LONGEST_MS = 2 ** 31 - 1;

/** The time, as far as it matters: it moves on when `at` has come. */
export function useClockUntil(at: number | undefined): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    if (at === undefined || at <= now) return undefined;
    const timer = setTimeout(() => setNow(Date.now()), Math.min(at - Date.now(), LONGEST_MS));
    return () => clearTimeout(timer);
  }, [at, now]);
  return now;
}
