import { getToken } from '../api';
import { ask } from '../ask';
import { carryOut } from '../carry-out';
import { clearMessages, outboxAll } from '../db';
import { type Deed, unlessCutOff } from '../deeds';
import { once } from '../doubt';
import { isPrivateMessage } from '../private-messages';
import type { MessageAnswer, MessageRecord, PollOptionId } from '../records';
import { messageIn } from './answers';
import { forgetDeniedChat, patchChat } from './chats/chats';
import { purgeQueue } from './delivery/purge-queue';
import { notifyMessageUpdates } from './live/message-updates';
import { forChat, publish, state } from './state';
import { logStorageFailure } from './storage-failure';
import { withWindow } from './window/commit-window';
import { writeHistoryCache } from './window/history-cache';
import { fetchMessage } from './window/history-page';
import { invalidateHistory } from './window/history-revision';
import { sameHistory } from './window/same-history';
import { mergeMessages } from './window/window-merge';
import { lastPublicSeq } from './window/window-rules';

/** The path parameters of a message's calls. */
const placeOf = (chatId: string, { seq }: MessageRecord) => ({ id: chatId, seq: seq ?? '' });

/** Awaits the server's new copy of a message and updates it wherever it is shown or stored. */
export async function receiveCopy(chatId: string, call: Promise<MessageAnswer>): Promise<void> {
  const isCurrent = sameHistory(chatId);
  const message = messageIn(await call);
  if (!isCurrent()) return;
  writeHistoryCache(chatId, [message]).catch(logStorageFailure);
  mergeMessages(chatId, [message]);
  notifyMessageUpdates(chatId, [message]);
}

/**
 * For `once`: a change that the server refuses when it is repeated. `isMade` recognises it in the
 * server's current copy.
 */
const changeOf = (
  chatId: string,
  message: MessageRecord,
  isMade: (now: MessageRecord) => boolean,
): Deed<unknown, MessageAnswer> => {
  const look = async () => {
    const now = await fetchMessage(chatId, message.seq ?? 0);
    return now && isMade(now) ? { message: now } : null;
  };
  return {
    about: `${chatId}:${message.seq}`,
    before: unlessCutOff(look),
    made: look,
    corrects: true,
    light: true,
  };
};

/** `options`: ids of the chosen answers; an empty list withdraws the vote. */
export const votePoll = (
  chatId: string,
  message: MessageRecord,
  options: readonly PollOptionId[],
): Promise<void> =>
  receiveCopy(
    chatId,
    once(
      'POST /chats/:id/messages/:seq/vote',
      { ...placeOf(chatId, message), body: { options: [...options] } },
      changeOf(chatId, message, ({ poll }) => {
        const votes = poll?.my_votes ?? [];
        return votes.length === options.length && options.every((one) => votes.includes(one));
      }),
    ),
  );

export const closePoll = (chatId: string, message: MessageRecord): Promise<void> =>
  receiveCopy(
    chatId,
    carryOut('POST /chats/:id/messages/:seq/poll-close', placeOf(chatId, message)),
  );

export const setHidden = (chatId: string, message: MessageRecord, hidden: boolean): Promise<void> =>
  receiveCopy(
    chatId,
    carryOut('POST /chats/:id/messages/:seq/visibility', {
      ...placeOf(chatId, message),
      body: { hidden },
    }),
  );

/** "be" moves the stop to the entry price; the others are outcomes of the signal. */
export type SignalUpdate = 'tp1' | 'tp2' | 'tp3' | 'be' | 'sl' | 'closed' | 'cancelled';

export const signalStatus = (
  chatId: string,
  message: MessageRecord,
  status: SignalUpdate,
  note = '',
): Promise<void> =>
  receiveCopy(
    chatId,
    once(
      'POST /chats/:id/messages/:seq/signal-status',
      { ...placeOf(chatId, message), body: { status, note } },
      changeOf(chatId, message, ({ signal }) =>
        status === 'be' ? !!signal?.be : signal?.status === status,
      ),
    ),
  );

/** `isSilent`: shows no notices, since the user discarded the message earlier. */
export async function deleteMessage(
  chatId: string,
  message: MessageRecord,
  isSilent = false,
): Promise<void> {
  const isCurrent = sameHistory(chatId);
  try {
    await receiveCopy(
      chatId,
      carryOut('DELETE /chats/:id/messages/:seq', placeOf(chatId, message), { isSilent }),
    );
  } catch (error) {
    if (isCurrent()) forgetDeniedChat(chatId, error);
    throw error;
  }
}

export async function pinMessage(
  chatId: string,
  message: MessageRecord,
  pinned: boolean,
): Promise<void> {
  const isCurrent = sameHistory(chatId);
  const place = placeOf(chatId, message);
  const { pins } = await carryOut('POST /chats/:id/messages/:seq/pin', {
    ...place,
    body: { pinned },
  });
  if (isCurrent()) publish(forChat(chatId, { pins }));
}

/** A second call would also clear messages that arrived since. */
const clearingOf = (chatId: string): Deed<number, { cleared_seq: number }> => {
  const look = async () => (await ask('GET /chats/:id', { id: chatId })).chat.cleared_seq ?? 0;
  const held = () => state().chats[chatId]?.cleared_seq ?? 0;
  return {
    about: `history of ${chatId}`,
    corrects: true,
    before: () => (state().online ? held() : look()),
    made: async (before) => {
      const cleared_seq = await look();
      return cleared_seq > before ? { cleared_seq } : null;
    },
  };
};

/**
 * Clears the chat's history for this user only, with the messages unsent at the time of the call.
 * Messages that arrive during the request stay.
 */
export async function clearHistory(chatId: string): Promise<void> {
  const token = getToken();
  const written = [...outboxAll(chatId), ...(state().msgs[chatId] ?? [])].map(({ id }) => id);
  const isCleared = ({ id }: MessageRecord) => written.includes(id);
  const { cleared_seq } = await once('POST /chats/:id/clear', { id: chatId }, clearingOf(chatId));
  if (getToken() !== token) return;
  const cleared = cleared_seq ?? state().chats[chatId]?.last_seq ?? 0;
  invalidateHistory(chatId);
  purgeQueue(chatId, isCleared);
  // Started at once, to spare messages that arrive from now on. Earlier writes are dropped.
  const deletion = clearMessages(chatId);
  const before = state();
  const lastSeq = before.chats[chatId]?.last_seq ?? 0;
  const kept = (before.msgs[chatId] ?? []).filter((message) =>
    message.seq === null
      ? !isCleared(message)
      : !isPrivateMessage(message) && message.seq > cleared,
  );
  const messages = kept.filter(({ seq }) => seq !== null);
  const hasNewer = lastSeq > Math.max(cleared, lastPublicSeq(messages));
  const emptied = { ...before, msgs: { ...before.msgs, [chatId]: kept } };
  // More messages may have arrived since than the window holds.
  const hasOlder = (messages[0]?.seq ?? 0) > cleared + 1;
  const window = { messages, hasOlder, hasNewer };
  publish(withWindow(emptied, chatId, window, null, { pins: [] }));
  patchChat(chatId, {
    ...(lastSeq <= cleared && { last_text: '', last_sender: '' }),
    last_read_seq: cleared,
    cleared_seq: cleared,
    unread_mentions: 0,
  });
  await deletion;
}
