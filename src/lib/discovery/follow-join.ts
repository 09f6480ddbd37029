import { goToChat, replaceWithChat, router } from '../navigation';
import { plainScreen, screenOf } from '../screens';
import { syncIfSoon, useStore } from '../store';
import type { JoinOutcome } from './join-outcome';

/**
 * Waits until the chat is in the list. The socket's event often adds it before the sync requested
 * here, which may have to wait for others.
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

/** Opens the joined chat in place of the current screen, once it is in the list. */
export async function enterJoinedChat(chatId: string, isCurrent?: () => boolean): Promise<void> {
  await listed(chatId);
  replaceWithChat(chatId, isCurrent);
}

/**
 * Where the user asked to join. A "list" stays below any screen that opens next; a community's
 * "page" stays below all but its chat; a "step" of joining is always replaced.
 */
type Place = 'list' | 'page' | 'step';

/** An outcome that opens no other screen: the current one shows it. */
export type Unsettled = Exclude<JoinOutcome, { kind: 'member' | 'needs_verify' | 'join_form' }>;

/**
 * Opens what comes next: the chat, the accounts to link or the questions to answer. Otherwise
 * returns the outcome for the screen to show. Doesn't navigate once `isCurrent` returns false.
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
