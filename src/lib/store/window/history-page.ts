import { path } from '../../api';
import { badAnswer } from '../../api-error';
import { ask } from '../../ask';
import type { HistoryPageRecord } from '../../records';
import { completeMessages } from '../../records/complete';
import type { HistoryWindow } from './window-rules';

export const HISTORY_PAGE_SIZE = 40;

/** In the order in which they stand in the request. */
const QUERY = ['around', 'before', 'after', 'change_cursor', 'changed_since', 'min_seq'] as const;

export type HistoryQuery = { [name in (typeof QUERY)[number]]?: string | number };

export async function historyPage(
  chatId: string,
  query: HistoryQuery = {},
): Promise<HistoryPageRecord> {
  const parts = QUERY.flatMap((name) => {
    const value = query[name];
    return value === undefined ? [] : [`&${name}=${encodeURIComponent(value)}`];
  });
  const page = await ask<HistoryPageRecord | null>(
    'GET',
    `${path`/chats/${chatId}/messages`}?limit=${HISTORY_PAGE_SIZE}${parts.join('')}`,
  );
  if (!Array.isArray(page?.messages)) throw badAnswer();
  return {
    ...page,
    messages: completeMessages(page.messages),
    ...(page.changed && { changed: completeMessages(page.changed) }),
  };
}

export const isFullPage = (page: HistoryPageRecord): boolean =>
  page.messages.length >= HISTORY_PAGE_SIZE;

/** An answer as a window. `aroundAnchor`: it was asked for around a message, and holds it. */
export const fromServer = (page: HistoryPageRecord, aroundAnchor = false): HistoryWindow => ({
  messages: page.messages,
  hasOlder: page.has_older ?? isFullPage(page),
  hasNewer: page.has_newer ?? aroundAnchor,
});
