import { ask } from '@/lib/ask';
import type { MembersAnswer } from '@/lib/records';
import { path } from '../api';
import { badAnswer } from '../api-error';

/** The first page of a chat's members. */
export async function chatMembers(chatId: string): Promise<MembersAnswer> {
  const answer = await ask<MembersAnswer | null>('GET', path`/chats/${chatId}/members`);
  if (!Array.isArray(answer?.members)) throw badAnswer();
  return answer;
}
