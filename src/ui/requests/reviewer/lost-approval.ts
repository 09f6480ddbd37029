import type { PrivateRequestRecord } from '@/lib/records';
import { sync, useStore } from '@/lib/store';

/** An approval that is being sent. */
export interface Approval {
  request: PrivateRequestRecord;
  /** The reviewer's private chats with members of the group before the approval. */
  roomsBefore: readonly string[];
}

const roomsOf = (groupId: string) =>
  Object.values(useStore.getState().chats).filter(
    ({ support }) => support?.role === 'coach' && support.parent.id === groupId,
  );

export const approvalOf = (request: PrivateRequestRecord): Approval => ({
  request,
  roomsBefore: roomsOf(request.parent_chat_id).map(({ id }) => id),
});

/**
 * For an approval whose answer was lost. If it went through, the reviewer has a new chat with the
 * request's writer: returns its id. Returns null if there is none, because somebody else has
 * decided.
 */
export async function findApproved({ request, roomsBefore }: Approval): Promise<string | null> {
  await sync(true);
  const rooms = roomsOf(request.parent_chat_id).filter(
    ({ id, support }) => !roomsBefore.includes(id) && support?.peer.name === request.student.name,
  );
  return rooms.length === 1 ? rooms[0]!.id : null;
}
