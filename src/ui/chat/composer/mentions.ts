import type { MemberRecord } from '@/lib/records';
import { chatMembers } from '@/lib/store/chats/members';
import { sessionMap } from '@/lib/store/session/session-memory';
import { steadyNow } from '@/platform/time';

/** A member as the mention bar offers them. */
export type Mentionable = Pick<MemberRecord, 'id' | 'name' | 'avatar'> & { username: string };

/** The handle being typed at the end of a text; '' right after the "@", null if there is none. */
export const mentionQuery = (text: string): string | null =>
  /(?:^|\s)@([A-Za-z0-9_]{0,32})$/.exec(text)?.[1]?.toLowerCase() ?? null;

export const withMention = (text: string, username: string): string =>
  text.replace(/@[A-Za-z0-9_]*$/, () => `@${username} `);

const MOST_SHOWN = 6;

export const matching = (members: readonly Mentionable[], query: string, myId: string) =>
  members
    .filter(
      ({ id, name, username }) =>
        id !== myId &&
        (username.toLowerCase().startsWith(query) || name.toLowerCase().includes(query)),
    )
    .slice(0, MOST_SHOWN);

const FRESH_MS = 300_000;
const membersCache = sessionMap<string, { at: number; list: readonly Mentionable[] }>();

export const knownMembers = (chatId: string): readonly Mentionable[] =>
  membersCache.get(chatId)?.list ?? [];

/** The members on the server's first page that have a username: nobody else can be mentioned. */
export async function fetchMembers(chatId: string): Promise<readonly Mentionable[]> {
  const held = membersCache.get(chatId);
  if (held && steadyNow() - held.at < FRESH_MS) return held.list;
  const { members } = await chatMembers(chatId);
  const list = members.filter((member): member is MemberRecord & Mentionable => !!member.username);
  membersCache.set(chatId, { at: steadyNow(), list });
  return list;
}
