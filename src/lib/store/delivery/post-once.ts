import { api, path } from '../../api';
import { isRefusal } from '../../api-error';
import type { MessageAnswer, MessageRecord, PollInput, SignalInput } from '../../records';
import { completeMessage } from '../../records/complete';
import { sessionMap } from '../session/session-memory';
import { state } from '../state';
import { historyPage } from '../window/history-page';

/** What was asked for without an answer, and the chat's last message before that. */
const unanswered = sessionMap<string, number>();

/**
 * Has the server make a message, and gives it where the answer tells it. The server tells two such requests apart by
 * nothing: when an answer was lost, the chat is asked whether it has the message already, of which `isIt` knows.
 */
async function postOnce(
  address: string,
  chatId: string,
  input: object,
  isIt: (message: MessageRecord) => boolean,
): Promise<MessageRecord | null> {
  const request = address + JSON.stringify(input);
  const before = unanswered.get(request);
  if (before !== undefined) {
    const { messages } = await historyPage(chatId, before > 0 ? { after: before } : {});
    const made = messages.find(isIt);
    if (made) {
      unanswered.delete(request);
      return made;
    }
  }
  unanswered.set(request, before ?? state().chats[chatId]?.last_seq ?? 0);
  try {
    const answer = (await api('POST', address, input)) as Partial<MessageAnswer> | null;
    unanswered.delete(request);
    return completeMessage(answer?.message);
  } catch (error) {
    if (isRefusal(error)) unanswered.delete(request);
    throw error;
  }
}

/** Posts a poll or a signal. */
export const postCard = (
  chatId: string,
  kind: 'polls' | 'signals',
  input: PollInput | SignalInput,
  isIt: (message: MessageRecord) => boolean,
): Promise<MessageRecord | null> =>
  postOnce(`${path`/chats/${chatId}`}/${kind}`, chatId, input, isIt);

/** Sends a message of one chat on to another. */
export function forwardMessage(
  chatId: string,
  fromId: string,
  { seq, kind, text, media }: MessageRecord,
): Promise<unknown> {
  const myId = state().me?.id;
  const fileOf = (of: MessageRecord['media']) => of?.key ?? of?.url;
  return postOnce(
    path`/chats/${chatId}/forward`,
    chatId,
    { from: fromId, seq },
    (copy) =>
      !!copy.fwd &&
      copy.sender.id === myId &&
      copy.kind === kind &&
      copy.text === text &&
      fileOf(copy.media) === fileOf(media),
  );
}
