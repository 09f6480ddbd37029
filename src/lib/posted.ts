import type { Deed } from './doubt';
import type { MessageAnswer, MessageRecord } from './records';
import { state } from './store/state';
import { historyPage } from './store/window/history-page';

/**
 * For `once`: what the user posts in a chat without an id of its own. After a lost answer it is looked for among the
 * messages that they have written there since.
 */
export const posted = (
  what: string,
  chatId: string,
  isIt: (message: MessageRecord) => boolean,
): Deed<number, MessageAnswer> => ({
  about: `${what} in ${chatId}`,
  before: async () => {
    const last = state().chats[chatId]?.last_seq ?? 0;
    // Without a connection this fails, and nothing sets out.
    if (!state().online) await historyPage(chatId, { after: last });
    return last;
  },
  made: async (before) => {
    const { messages } = await historyPage(chatId, before > 0 ? { after: before } : {});
    const message = messages.find((one) => one.sender.id === state().me?.id && isIt(one));
    return message ? { message } : null;
  },
});
