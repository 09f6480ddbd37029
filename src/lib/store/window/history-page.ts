/*
 * Requests pages of a chat's history and turns an answer into a window. Where the server omits
 * `has_older`, a full page implies older messages; where it omits `has_newer`, only a request
 * around a message does.
 */
import { ask } from '../../ask';
import type { Calls, HistoryPageRecord, MessageRecord } from '../../records';
import { completeMessages } from '../../records/complete';
import type { HistoryWindow } from './window-rules';

export const HISTORY_PAGE_SIZE = 40;

export type HistoryQuery = Omit<Calls['GET /chats/:id/messages']['query'], 'limit' | 'sender'>;

export async function historyPage(
  chatId: string,
  query: HistoryQuery = {},
): Promise<HistoryPageRecord> {
  const { messages, changed, ...rest } = await ask('GET /chats/:id/messages', {
    id: chatId,
    query: { limit: HISTORY_PAGE_SIZE, ...query },
  });
  // `changed` stays absent if the server sent none; an empty list is kept.
  return {
    ...rest,
    messages: completeMessages(messages),
    ...(changed && { changed: completeMessages(changed) }),
  };
}

/** The server's current copy of a message. */
export async function fetchMessage(
  chatId: string,
  seq: number,
): Promise<MessageRecord | undefined> {
  // Reads a whole page around the place, which may lack the message: then the result is undefined.
  const { messages } = await historyPage(chatId, { around: seq });
  return messages.find((message) => message.seq === seq);
}

/**
 * A guess: 39 messages mean the end, but exactly 40 suggest more, so the next page can be empty.
 */
export const isFullPage = (page: HistoryPageRecord): boolean =>
  page.messages.length >= HISTORY_PAGE_SIZE;

/** Turns an answer into a window. `aroundAnchor`: it was requested around a message it holds. */
export const fromServer = (page: HistoryPageRecord, aroundAnchor = false): HistoryWindow => ({
  messages: page.messages,
  hasOlder: page.has_older ?? isFullPage(page),
  hasNewer: page.has_newer ?? aroundAnchor,
});
