import { useEffect } from 'react';
import { countLabel } from '@/i18n/format';
import { announce } from '@/platform/announce';

/** Whoever is still typing hears their own letters. */
const PAUSE_MS = 700;

/** Has a screen reader say how much a search has found; null while nothing is looked for, or no answer is there. */
export function useSpokenResults(question: string, count: number | null): void {
  useEffect(() => {
    if (count === null) return undefined;
    const timer = setTimeout(() => announce(countLabel(count, 'result')), PAUSE_MS);
    return () => clearTimeout(timer);
  }, [question, count]);
}
