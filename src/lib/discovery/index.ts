/** Finding a community and getting in. */
import { ApiError } from '../api-error';
import { ask } from '../ask';
import { goToChat, replaceWithChat, router } from '../navigation';
import { plainScreen, screenOf } from '../screens';
import { syncIfSoon } from '../store';
import { joinOutcome, type JoinOutcome } from './join-outcome';

export { joinOutcome, type JoinOutcome, type Requirements } from './join-outcome';
export { isChatId, isLinkToken } from './link-parts';
export { resolveShortLink, type ShortLinkKind } from './short-link';

/** What the community asks of those who join. */
interface Joining {
  note?: string;
  answers?: string[];
  accept_rules?: boolean;
}

export const joinChat = (chatId: string, joining?: Joining): Promise<JoinOutcome> =>
  joinOutcome(ask('POST /chats/:id/join', { id: chatId, body: joining }));

/** In place of the screen where somebody has just joined. The chat stands in the list by then. */
export async function enterJoinedChat(chatId: string, isCurrent?: () => boolean): Promise<void> {
  await syncIfSoon();
  replaceWithChat(chatId, isCurrent);
}

const always = () => true;

/**
 * Joins a community of a list and opens what comes next: the chat, the accounts to show, the questions to answer.
 * Answers with the outcome's name, for the list to say what is left to say; a ban is an error. Nobody is taken
 * anywhere once `isCurrent` says that they have left the list.
 */
export async function joinDiscoveredChat(
  { id, joined }: { id: string; joined: boolean },
  isCurrent = always,
): Promise<string> {
  const open = () => router.run((bound) => goToChat(bound, id), isCurrent);
  if (joined) {
    open();
    return 'member';
  }
  const outcome = await joinChat(id);
  switch (outcome.kind) {
    case 'member':
      await syncIfSoon();
      open();
      break;
    case 'needs_verify':
      router.run((bound) => bound.push(verifyHref(id)), isCurrent);
      break;
    case 'join_form':
      router.run((bound) => bound.push(joinFormHref(id)), isCurrent);
      break;
    case 'banned':
      throw new ApiError(403, 'banned');
    case 'other':
      return outcome.status;
  }
  return outcome.kind;
}

/** Where the accounts are shown that a community asks for. */
export const verifyHref = (chatId: string) => plainScreen('verify', { chat: chatId });

/** Where a community's questions are answered and its rules accepted. */
export const joinFormHref = (chatId: string) => screenOf('join-form', chatId);
