import { useState } from 'react';
import type { ChatRecord, MemberPageRecord } from '@/lib/records';
import { chatMembers } from '@/lib/store/chats/members';
import { joinEntries, type Pages, usePages, useScreenFocus, useSettled } from '../../kit';

/** The search starts after a pause of this length in typing. */
const PAUSE_MS = 250;

/** Counts how often the screen came to the front: its content may have been changed elsewhere. */
export function useVisits(): number {
  const isInFront = useScreenFocus();
  const [visits, setVisits] = useState({ isInFront, count: 0 });
  if (visits.isInFront !== isInFront)
    setVisits({ isInFront, count: visits.count + Number(isInFront) });
  return visits.count;
}

/**
 * The members of a chat that match the search, page by page. Loads again at each visit, and when
 * the user's role changes: that decides whom and what the list shows.
 */
export function useMembers({ id, role }: ChatRecord, search: string): Pages<MemberPageRecord> {
  const visit = useVisits();
  const isSettled = useSettled(search, PAUSE_MS) === search || search === '';
  const wanted = search.trim();
  return usePages(
    isSettled ? JSON.stringify([id, role, visit, wanted]) : null,
    (before) => chatMembers(id, { from: before?.next ?? 0, search: wanted }),
    (shown, more) => ({ ...more, members: joinEntries(shown.members, more.members) }),
  );
}
