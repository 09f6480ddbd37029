/** Paging of a chat's files. */

import { ask } from '@/lib/ask';
import type { FilesPageRecord } from '@/lib/records';
import { completeFilesPage } from '@/lib/records/complete';
import { joinEntries as appendChatFiles } from '../kit/lists/join-entries';

export const TABS = ['media', 'docs', 'voice', 'links', 'archived'] as const;
export type FilesTab = (typeof TABS)[number];

/** Messages on a full page of links, which have no cursor of their own. */
const LINKS_PAGE = 40;

/** Where the next page begins; null after the last one. A repeated cursor ends the paging too. */
export function chatFilesCursor(
  tab: FilesTab,
  page: FilesPageRecord<unknown, { seq?: number | null }>,
  before?: number | null,
): number | null {
  const { messages = [] } = page;
  const isFull = messages.length === LINKS_PAGE;
  const next = tab === 'links' ? isFull && messages.at(-1)?.seq : page.next;
  return typeof next === 'number' && Number.isSafeInteger(next) && next > 0 && next !== before
    ? next
    : null;
}

export { appendChatFiles };

/** A page whose cursor was checked. */
export type FilesPage = Omit<FilesPageRecord, 'next'> & { next: number | null };

export async function getFiles(
  chatId: string,
  tab: FilesTab,
  before?: number | null,
): Promise<FilesPage> {
  const query = { type: tab, before: before || undefined };
  const page = await ask('GET /chats/:id/files', { id: chatId, query });
  return {
    ...page,
    ...completeFilesPage(page),
    next: chatFilesCursor(tab, page, before),
  };
}

export const withNextPage = (shown: FilesPage, more: FilesPage): FilesPage => ({
  ...shown,
  ...more,
  files: appendChatFiles(shown.files, more.files),
  messages: appendChatFiles(shown.messages, more.messages),
});

/** Entries after the end of a refetched first page; none if the two don't overlap any more. */
function beyond<Entry extends { id: string; created_at: number }>(
  fresh: readonly Entry[] = [],
  shown: readonly Entry[] = [],
): Entry[] {
  const last = fresh.at(-1);
  const meets = shown.some(({ id }) => fresh.some((entry) => entry.id === id));
  return last && meets ? shown.filter((entry) => entry.created_at < last.created_at) : [];
}

/** The new first page with the further pages already loaded, so that the user keeps their place. */
export function refreshed(shown: FilesPage | undefined, fresh: FilesPage): FilesPage {
  const files = beyond(fresh.files, shown?.files);
  const messages = beyond(fresh.messages, shown?.messages);
  if (!shown || fresh.next === null || files.length + messages.length === 0) return fresh;
  return { ...withNextPage(fresh, { ...fresh, files, messages }), next: shown.next };
}
