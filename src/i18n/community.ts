/** Titles of a company's communities, and the search for communities. */
import type { ChatRecord } from '@/lib/records';
import { normalizeCommunitySearch } from './text';

export { normalizeCommunitySearch };

interface Named {
  name?: string | null;
}

/** "Company | Title" without the company, whose name is shown beside it. */
export function unprefixedGroupTitle(title: string, company?: Named | null): string {
  const bar = title.indexOf('|');
  if (!company || bar < 0) return title;
  const rest = title.slice(bar + 1).trim();
  const prefix = normalizeCommunitySearch(title.slice(0, bar));
  return rest && prefix === normalizeCommunitySearch(company.name ?? '') ? rest : title;
}

/** The title with its company in front, for places that show nothing else of the company. */
export const groupLabel = (title: string, company?: Named | null): string =>
  company?.name &&
  !normalizeCommunitySearch(title).startsWith(normalizeCommunitySearch(company.name))
    ? `${company.name} · ${title}`
    : title;

interface Findable {
  title?: string | null;
  handle?: string | null;
  brand?: (Named & { handle?: string | null }) | null;
}

/** `query` is already normalized by `normalizeCommunitySearch`, once for all communities. */
export const matchesCommunity = ({ title, handle, brand }: Findable, query: string): boolean =>
  [title, handle, brand?.name, brand?.handle].some(
    (text) => text && normalizeCommunitySearch(text).includes(query),
  );

/** Browsing shows a company's communities under the company; a search finds them by themselves. */
export function visibleExploreChats<
  Chat extends { visibility?: string; brand?: { id: string } | null },
>(chats: readonly Chat[], companies: readonly { id: string }[], searching: boolean): Chat[] {
  const listed = new Set(searching ? [] : companies.map((company) => company.id));
  return chats.filter(
    ({ visibility, brand }) => visibility !== 'private' && !(brand && listed.has(brand.id)),
  );
}

/** Only the owner can link a standalone community to a company, and only to one. */
export const canLinkBrandChat = (
  chat: Pick<ChatRecord, 'role' | 'kind' | 'parent' | 'parent_chat_id' | 'brand'>,
  companyId: string,
): boolean =>
  chat.role === 'owner' &&
  !chat.parent &&
  !chat.parent_chat_id &&
  (chat.kind === 'group' || chat.kind === 'community') &&
  (!chat.brand || chat.brand.id === companyId);
