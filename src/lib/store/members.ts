/*
 * Asks the server for a chat's members and throws unless the answer holds a list, so callers can
 * go through it unchecked.
 */
import { path } from '../api';
import { badAnswer } from '../api-error';
import { ask } from '../ask';
import type { MembersAnswer } from '../records';

/** The first page of a chat's members. */
export async function chatMembers(chatId: string): Promise<MembersAnswer> {
  const answer = await ask<MembersAnswer | null>('GET', path`/chats/${chatId}/members`);
  if (!Array.isArray(answer?.members)) throw badAnswer();
  return answer;
}
