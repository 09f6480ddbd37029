import { useEffect, useState } from 'react';
import { api } from '@/lib/api';
import type { NameCheckAnswer } from '@/lib/records';
import { SHORTEST_USERNAME } from './username';

/** Long enough to tell a pause from typing. */
const PAUSE_MS = 350;

/** Whether somebody else has the username already; null while that isn't known. */
export function useUsernameCheck(username: string, isWanted: boolean): NameCheckAnswer | null {
  const [known, setKnown] = useState<{ username: string; answer: NameCheckAnswer | null }>();

  useEffect(() => {
    if (!isWanted || username.length < SHORTEST_USERNAME) return undefined;
    let isCurrent = true;
    const timer = setTimeout(() => {
      api<NameCheckAnswer | null>('GET', `/username-check?u=${encodeURIComponent(username)}`).then(
        (answer) => {
          if (isCurrent) setKnown({ username, answer });
        },
        () => undefined, // saving will tell
      );
    }, PAUSE_MS);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [isWanted, username]);

  return known?.username === username ? known.answer : null;
}
