import { useEffect, useState } from 'react';
import { isRefusal } from '@/lib/api-error';
import { getTeamPrivateRequests } from '@/lib/private-requests';
import { afterPaint } from '@/lib/store/session/after-paint';
import { useScreenFocus } from '../../kit';
import type { InboxState } from '../inbox/inbox';
import { tabs, watchInbox } from '../inbox/lists';
import { oneAtATime } from '../one-at-a-time';

export type RequestCounts = InboxState['counts'];

export const totalOf = ({ pending = 0, held = 0 }: RequestCounts): number => pending + held;

/** Fetches the counts. A refused count is removed; one that failed keeps its old value. */
async function askCounts(
  groupId: string | undefined,
): Promise<(old: RequestCounts) => RequestCounts> {
  const answers = await Promise.allSettled(
    tabs.map((status) => getTeamPrivateRequests(groupId, { status, limit: 1 })),
  );
  return (old) => {
    const counts = { ...old };
    answers.forEach((answer, index) => {
      const tab = tabs[index]!;
      if (answer.status === 'fulfilled') counts[tab] = answer.value.count;
      else if (isRefusal(answer.reason)) delete counts[tab];
    });
    return counts;
  };
}

/**
 * The number of requests that wait in one group, or in all that the user reviews. Refreshed while
 * the screen is focused.
 */
export function useRequestCounts(groupId?: string, known: RequestCounts = {}): RequestCounts {
  const [counts, setCounts] = useState(known);
  const isInFront = useScreenFocus();
  useEffect(() => {
    if (!isInFront) return undefined;
    let isLive = true;
    const refresh = oneAtATime(async () => {
      if (!isLive) return;
      const change = await askCounts(groupId);
      if (isLive) setCounts(change);
    });
    let endWatch: (() => void) | undefined;
    const callOff = afterPaint(() => {
      endWatch = watchInbox(groupId, () => void refresh());
    });
    return () => {
      isLive = false;
      callOff();
      endWatch?.();
    };
  }, [groupId, isInFront]);
  return counts;
}
