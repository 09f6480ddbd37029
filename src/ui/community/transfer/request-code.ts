import { ApiError, isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import { isMailedSince } from '@/lib/email-code';
import type { TransferAnswer } from '@/lib/records';
import { sessionMap } from '@/lib/store/session/session-memory';
import { steadyNow } from '@/platform/time';

export type Heir = TransferAnswer['to'];

const CODE_LIFE_MS = 600_000;

/**
 * By community, the member whom the latest code is for. '' after a lost answer, when it may be for
 * either of two.
 */
const namedLast = sessionMap<string, { username: string; at: number }>();

function namedLately(chatId: string): string | undefined {
  const last = namedLast.get(chatId);
  return last && last.at + CODE_LIFE_MS > steadyNow() ? last.username : undefined;
}

async function memberNamed(chatId: string, username: string): Promise<Heir> {
  const look = () => ask('GET /chats/:id/members', { id: chatId, query: { q: username } });
  const { members } = await insist(look);
  const name = members.find((member) => member.username === username)?.name ?? username;
  return { name, username };
}

/**
 * Mails the owner a code that hands the community over to this member. The server refuses a second
 * code for a minute. If the first one is for the same member, it still works. If it is for another,
 * it would make them the owner.
 */
export async function requestCode(chatId: string, typed: string): Promise<Heir> {
  const username = typed.replace(/^@/, '');
  const before = namedLately(chatId);
  const remember = (heir: string) => namedLast.set(chatId, { username: heir, at: steadyNow() });
  const begin = steadyNow();
  try {
    const say = () => ask('POST /chats/:id/transfer', { id: chatId, body: { username: typed } });
    const { to } = await insist(say);
    remember(username);
    return to;
  } catch (error) {
    const isSame = before === username;
    if (!isRefusal(error)) remember(isSame || before === undefined ? username : '');
    const isWait = error instanceof ApiError && error.code === 'wait';
    const isTheirs = isSame ? isWait : before === undefined && isMailedSince(begin, error);
    if (!isTheirs) throw error;
    remember(username);
    return memberNamed(chatId, username);
  }
}
