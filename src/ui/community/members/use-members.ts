import { useState } from 'react';
import type { ChatRecord, MemberPageRecord } from '@/lib/records';
import { chatMembers } from '@/lib/store/chats/members';
import { joinEntries, type Pages, usePages, useScreenFocus, useSettled } from '../../kit';

/** Who pauses so long while typing has finished the question. */
const PAUSE_MS = 250;

/** Counts the times that the screen came to the front: whoever comes back may have changed what it lists. */
export function useVisits(): number {
  const isInFront = useScreenFocus();
  const [visits, setVisits] = useState({ isInFront, count: 0 });
  if (visits.isInFront !== isInFront)
    setVisits({ isInFront, count: visits.count + Number(isInFront) });
  return visits.count;
}

/**
 * The members of a chat whose names fit the search, page by page. Anew at each visit, and when the user's own role
 * changes: what the list says of them, and whom it shows them, goes with it.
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
