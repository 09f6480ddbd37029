import { api } from '@/lib/api';
import type { NameCheckAnswer } from '@/lib/records';
import { useLoad, useSettled } from '../kit';
import { SHORTEST_USERNAME } from './username';

const PAUSE_MS = 350;

/** Whether somebody else has the username already; null while that isn't known: saving will tell. */
export function useUsernameCheck(username: string, isWanted: boolean): NameCheckAnswer | null {
  const isTyped = useSettled(username, PAUSE_MS) === username;
  const isAsked = isWanted && isTyped && username.length >= SHORTEST_USERNAME;
  const { loaded } = useLoad(isAsked ? username : null, () =>
    api<NameCheckAnswer | null>('GET', `/username-check?u=${encodeURIComponent(username)}`),
  );
  return loaded.kind === 'ready' ? loaded.value : null;
}
