import { getTeamPrivateRequests } from '@/lib/private-requests';
import type { PrivateRequestRecord } from '@/lib/records';

/** The lists of a group's team: new requests, and those on hold. */
export type ReviewList = 'pending' | 'held';

export const otherList = (list: ReviewList): ReviewList => (list === 'held' ? 'pending' : 'held');

const PAGE = 50;

/** Finds a request in the team's lists; undefined if missing, or if `isWanted` returns false. */
export async function lookupReview(
  groupId: string,
  requestId: string,
  first: ReviewList,
  isWanted: () => boolean,
): Promise<PrivateRequestRecord | undefined> {
  for (const status of [first, otherList(first)]) {
    let cursor: string | null | undefined;
    let next: string | null | undefined;
    do {
      if (!isWanted()) return undefined;
      cursor = next;
      const page = await getTeamPrivateRequests(groupId, { status, limit: PAGE, cursor });
      const found = page.requests.find(
        ({ id, parent_chat_id }) => id === requestId && parent_chat_id === groupId,
      );
      if (found) return found;
      next = page.next_cursor;
    } while (next && next !== cursor);
  }
  return undefined;
}
