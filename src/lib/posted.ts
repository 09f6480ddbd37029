import type { Deed } from './deeds';
import type { MessageAnswer, MessageRecord } from './records';
import { state } from './store/state';
import { historyPage, isFullPage } from './store/window/history-page';

/** Counts any anonymous sender as the user, since an alias can't be told apart. */
export const isOwn = ({ sender }: MessageRecord): boolean =>
  sender.id === state().me?.id || !!sender.anon;

/** Searches all messages after `before`; with 0 (an empty chat), only the newest page. */
export async function findPosted(
  chatId: string,
  before: number,
  isIt: (message: MessageRecord) => boolean,
): Promise<MessageRecord | null> {
  for (let after = before; ;) {
    const page = await historyPage(chatId, after > 0 ? { after } : {});
    const found = page.messages.find(isIt);
    const last = page.messages.at(-1)?.seq;
    const hasMore = page.has_newer ?? isFullPage(page);
    if (found || after === 0 || !last || !hasMore) return found ?? null;
    after = last;
  }
}

/**
 * A deed for `once`: a post that has no id of its own. After a lost answer, it is searched among
 * the user's messages since; `isIt` compares everything that a message shows.
 */
export const posted = <Sent>(
  what: string,
  chatId: string,
  isIt: (message: MessageRecord, sent: Sent) => boolean,
  kind: Pick<Deed<unknown, unknown>, 'duplicates' | 'light'> = { duplicates: true },
): Deed<number, MessageAnswer, Sent> => ({
  ...kind,
  about: `${what} in ${chatId}`,
  before: async () => {
    const held = state().chats[chatId]?.last_seq ?? 0;
    if (kind.light && state().online) return held;
    // Another device may have posted the same just before.
    const { messages } = await historyPage(chatId, held > 0 ? { after: held } : {});
    return messages.at(-1)?.seq ?? held;
  },
  made: async (before, sent) => {
    const message = await findPosted(
      chatId,
      before,
      (one) => isOwn(one) && sent.some((it) => isIt(one, it)),
    );
    return message && { message };
  },
});
