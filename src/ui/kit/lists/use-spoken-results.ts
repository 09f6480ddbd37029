import { useEffect } from 'react';
import { countLabel } from '@/i18n/format';
import { announce } from '@/platform/announce';

/** While the user types, the screen reader says the letters. */
const PAUSE_MS = 700;

/** Makes screen readers say how much a search has found. Null: no search, or no answer yet. */
export function useSpokenResults(question: string, count: number | null): void {
  useEffect(() => {
    if (count === null) return undefined;
    const timer = setTimeout(() => announce(countLabel(count, 'result')), PAUSE_MS);
    return () => clearTimeout(timer);
  }, [question, count]);
}
