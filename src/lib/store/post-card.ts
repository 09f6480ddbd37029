import { ask } from '@/lib/ask';
import type { MessageRecord, PollInput, SignalInput } from '@/lib/records';
import { path } from '../api';
import { isRefusal } from '../api-error';
import { confirmed } from './answers';
import { historyPage } from './history-page';
import { sessionMap } from './session-memory';
import { state } from './state';

/** What was asked for without an answer, and the chat's last message before that. */
const unanswered = sessionMap<string, number>();

/**
 * Posts a poll or a signal. The server tells two of them apart by nothing: when an answer was lost, the chat is asked
 * whether it has the message already, of which `isIt` knows.
 */
export async function postCard(
  chatId: string,
  kind: 'polls' | 'signals',
  input: PollInput | SignalInput,
  isIt: (message: MessageRecord) => boolean,
): Promise<void> {
  const address = `${path`/chats/${chatId}`}/${kind}`;
  const request = address + JSON.stringify(input);
  const before = unanswered.get(request);
  if (before !== undefined) {
    const { messages } = await historyPage(chatId, before > 0 ? { after: before } : {});
    if (messages.some(isIt)) {
      unanswered.delete(request);
      return;
    }
  }
  unanswered.set(request, before ?? state().chats[chatId]?.last_seq ?? 0);
  try {
    confirmed(await ask('POST', address, input));
    unanswered.delete(request);
  } catch (error) {
    if (isRefusal(error)) unanswered.delete(request);
    throw error;
  }
}
