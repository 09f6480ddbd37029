import type { Deed } from './deeds';
import type { MessageAnswer, MessageRecord } from './records';
import { state } from './store/state';
import { historyPage, isFullPage } from './store/window/history-page';

/** Who hides behind an alias may be the user. */
export const isOwn = ({ sender }: MessageRecord): boolean =>
  sender.id === state().me?.id || !!sender.anon;

/** Looks through all that was written in a chat after a message; 0 stands before the first. */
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
 * For `once`: what the user posts in a chat without an id of its own. After a lost answer it is looked for among the
 * messages that they have written there since; `isIt` compares all that a message shows.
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
    // Another device may have posted the same a moment ago.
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
