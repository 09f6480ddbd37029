import { useEffect, useState } from 'react';
import { api } from '@/lib/api';
import { SHORTEST_USERNAME } from '@/ui/sign-in/username';

/** Long enough to tell a pause from typing. */
const PAUSE_MS = 350;

interface UsernameAnswer {
  ok: boolean;
  reason?: string;
}

/** Whether somebody else has the username already; null while that isn't known. */
export function useUsernameCheck(username: string, isWanted: boolean): UsernameAnswer | null {
  const [known, setKnown] = useState<{ username: string; answer: UsernameAnswer | null }>();

  useEffect(() => {
    if (!isWanted || username.length < SHORTEST_USERNAME) return undefined;
    let isCurrent = true;
    const timer = setTimeout(() => {
      api<UsernameAnswer | null>('GET', `/username-check?u=${encodeURIComponent(username)}`).then(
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
