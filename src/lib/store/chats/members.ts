import { ask } from '../../ask';
import type { MemberPageRecord } from '../../records';

interface MembersWanted {
  /** Where the page begins, as the page before it has told. */
  from: number;
  /** A part of a name or username; '' for everybody. */
  search: string;
}

/** A page of a chat's members: the first one of all, unless another is wanted. */
export async function chatMembers(
  chatId: string,
  wanted?: MembersWanted,
): Promise<MemberPageRecord> {
  const query = wanted && { offset: wanted.from, q: wanted.search };
  const answer = await ask('GET /chats/:id/members', { id: chatId, query });
  return { ...answer, next: answer.next ?? null };
}
