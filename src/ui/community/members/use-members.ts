import { useState } from 'react';
import type { MemberPageRecord } from '@/lib/records';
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

/** The members of a chat whose names fit the search, page by page, anew at each visit. */
export function useMembers(chatId: string, search: string): Pages<MemberPageRecord> {
  const visit = useVisits();
  const isSettled = useSettled(search, PAUSE_MS) === search || search === '';
  const wanted = search.trim();
  return usePages(
    isSettled ? JSON.stringify([chatId, visit, wanted]) : null,
    (before) => chatMembers(chatId, { from: before?.next ?? 0, search: wanted }),
    (shown, more) => ({ ...more, members: joinEntries(shown.members, more.members) }),
  );
}
