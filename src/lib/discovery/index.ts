/** Finding and joining communities. */
import { ApiError } from '../api-error';
import { carryOut } from '../carry-out';
import { goToChat, router } from '../navigation';
import { followJoin, type Unsettled } from './follow-join';
import { joinOutcome, type JoinOutcome } from './join-outcome';

export { enterJoinedChat, followJoin, type Unsettled } from './follow-join';
export { joinOutcome, type JoinOutcome, type Requirements } from './join-outcome';
export { isChatId, isLinkToken } from './link-parts';
export { resolveShortLink, type ShortLinkKind } from './short-link';

/** What the community requires from new members. */
interface Joining {
  note?: string;
  answers?: string[];
  accept_rules?: boolean;
}

export const joinChat = (chatId: string, joining?: Joining): Promise<JoinOutcome> =>
  joinOutcome(carryOut('POST /chats/:id/join', { id: chatId, body: joining }));

/**
 * Joins a community from a list, or opens it if the user is a member. Returns the outcome that the
 * screen still has to show, or null. Throws if the user is banned.
 */
export async function joinDiscoveredChat(
  { id, joined }: { id: string; joined: boolean },
  isCurrent?: () => boolean,
): Promise<Exclude<Unsettled, { kind: 'banned' }> | null> {
  if (joined) {
    router.run((bound) => goToChat(bound, id), isCurrent);
    return null;
  }
  const left = await followJoin(id, await joinChat(id), 'list', isCurrent);
  if (left?.kind === 'banned') throw new ApiError(403, 'banned');
  return left;
}
