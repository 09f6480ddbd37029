import type { PrivateRequestRecord } from '@/lib/records';
import { sync, useStore } from '@/lib/store';

/** An approval on its way to the server. */
export interface Approval {
  request: PrivateRequestRecord;
  /** The chats with members of the group that the reviewer had before. */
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
 * A lost answer is not a refusal: when the request has left the team's lists, the reviewer may have a new chat with
 * its writer. Gives that chat's id; null when somebody else has decided.
 */
export async function findApproved({ request, roomsBefore }: Approval): Promise<string | null> {
  await sync(true);
  const rooms = roomsOf(request.parent_chat_id).filter(
    ({ id, support }) => !roomsBefore.includes(id) && support?.peer.name === request.student.name,
  );
  return rooms.length === 1 ? rooms[0]!.id : null;
}
