import type { Deed } from './deeds';
import type { MessageAnswer, MessageRecord } from './records';
import { state } from './store/state';
import { historyPage, isFullPage } from './store/window/history-page';

/**
 * For `once`: what the user posts in a chat without an id of its own. After a lost answer it is looked for among the
 * messages that they have written there since; `isIt` compares all that a message shows.
 */
export const posted = <Sent>(
  what: string,
  chatId: string,
  isIt: (message: MessageRecord, sent: Sent) => boolean,
): Deed<number, MessageAnswer, Sent> => ({
  about: `${what} in ${chatId}`,
  twice: true,
  before: async () => {
    const last = state().chats[chatId]?.last_seq ?? 0;
    // Without a connection this fails, and nothing sets out.
    if (!state().online) await historyPage(chatId, { after: last });
    return last;
  },
  made: async (before, sent) => {
    const isMine = ({ sender }: MessageRecord) => sender.id === state().me?.id || !!sender.anon;
    for (let after = before; ;) {
      const page = await historyPage(chatId, after > 0 ? { after } : {});
      const found = page.messages.find((one) => isMine(one) && sent.some((it) => isIt(one, it)));
      if (found) return { message: found };
      const last = Math.max(...page.messages.map(({ seq }) => seq ?? 0));
      if (after === 0 || !isFullPage(page) || last <= after) return null;
      after = last;
    }
  },
});
