import { goToChat, replaceWithChat, router } from '../navigation';
import { plainScreen, screenOf } from '../screens';
import { syncIfSoon, useStore } from '../store';
import type { JoinOutcome } from './join-outcome';

/**
 * Waits for the chat to stand in the list. The news of the joining often brings it there before the sync that is asked
 * for here, which has to wait for others.
 */
async function listed(chatId: string): Promise<void> {
  const isListed = () => !!useStore.getState().chats[chatId]?.role;
  let stop = () => {};
  const appeared = new Promise<void>((done) => {
    stop = useStore.subscribe(() => {
      if (isListed()) done();
    });
  });
  const synced = syncIfSoon();
  if (!isListed()) await Promise.race([appeared, synced]);
  stop();
}

/** In place of the screen where somebody has just joined. The chat stands in the list by then. */
export async function enterJoinedChat(chatId: string, isCurrent?: () => boolean): Promise<void> {
  await listed(chatId);
  replaceWithChat(chatId, isCurrent);
}

/**
 * Where somebody has asked to be let in. A list stays below whatever opens next, the page of a community below all but
 * its chat, and a step on the way in below nothing.
 */
type Place = 'list' | 'page' | 'step';

/** An outcome that leads to no other screen: the one in front says what has become of the wish. */
export type Unsettled = Exclude<JoinOutcome, { kind: 'member' | 'needs_verify' | 'join_form' }>;

/**
 * Opens what comes next: the chat, the accounts to show, the questions to answer. Gives what is left for the screen to
 * say. Nobody is taken anywhere once `isCurrent` says that they have left.
 */
export async function followJoin(
  chatId: string,
  outcome: JoinOutcome,
  from: Place,
  isCurrent?: () => boolean,
): Promise<Unsettled | null> {
  switch (outcome.kind) {
    case 'member':
      if (from !== 'list') await enterJoinedChat(chatId, isCurrent);
      else {
        await listed(chatId);
        router.run((bound) => goToChat(bound, chatId), isCurrent);
      }
      return null;
    case 'needs_verify':
    case 'join_form': {
      const next =
        outcome.kind === 'join_form'
          ? screenOf('join-form', chatId)
          : plainScreen('verify', { chat: chatId });
      router.run((bound) => (from === 'step' ? bound.replace(next) : bound.push(next)), isCurrent);
      return null;
    }
    default:
      return outcome;
  }
}
