import { useEffect, useState } from 'react';
import { errText } from '@/lib/error-texts';
import type { MemberRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { useStore } from '@/lib/store';
import { chatMembers } from '@/lib/store/members';

export type Members =
  | { kind: 'loading' }
  | { kind: 'failed'; error: string }
  | { kind: 'ready'; people: readonly MemberRecord[] };

const LOADING: Members = { kind: 'loading' };

/** The people of a chat whom one can choose to hear from; loaded anew for each chat that is given. */
export function useMembers(chatId: string | null): [members: Members, retry: () => void] {
  const [members, setMembers] = useState(LOADING);
  const [attempt, setAttempt] = useState(0);
  useEffect(() => {
    if (chatId === null) return undefined;
    let isWanted = true;
    const show = (next: Members) => {
      if (isWanted) setMembers(next);
    };
    show(LOADING);
    chatMembers(chatId)
      .then(({ members: page, hidden }) => {
        const myId = useStore.getState().me?.id;
        const others = page.filter((one) => one.id !== myId && canOpenUserProfile(one));
        show({ kind: 'ready', people: hidden ? [] : others });
      })
      .catch((error: unknown) => show({ kind: 'failed', error: errText(error) }));
    return () => {
      isWanted = false;
    };
  }, [attempt, chatId]);
  return [members, () => setAttempt(attempt + 1)];
}
