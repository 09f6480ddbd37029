import { ask } from '../../ask';
import type { MemberPageRecord } from '../../records';

interface MembersWanted {
  /** `next` of the previous page. */
  from: number;
  /** A part of a name or username; '' for everybody. */
  search: string;
}

/** A page of a chat's members; without `wanted`, the first page of all. */
export async function chatMembers(
  chatId: string,
  wanted?: MembersWanted,
): Promise<MemberPageRecord> {
  const query = wanted && { offset: wanted.from, q: wanted.search };
  const answer = await ask('GET /chats/:id/members', { id: chatId, query });
  return { ...answer, next: answer.next ?? null };
}
