/** The filters of the chat list: its chips and the search. */
import { t } from '@/i18n';
import { matchesCommunity, normalizeCommunitySearch } from '@/i18n/community';
import type { FolderRecord } from '@/lib/prefs';
import type { ChatRecord } from '@/lib/records';

export const ALL = 'all';

export interface Chip {
  key: string;
  label: string;
  /** Chats, not messages; muted ones don't count. */
  unread: number;
}

interface UnreadCounts {
  all: number;
  groups: number;
  channels: number;
  /** Of the folders' chats. */
  ids: readonly string[];
}

/** The three fixed chips, then one for each folder. */
export function chipsOf(folders: readonly FolderRecord[], unread: UnreadCounts): Chip[] {
  const unreadIn = ({ chats }: FolderRecord) => {
    const inside = new Set(chats);
    return unread.ids.filter((id) => inside.has(id)).length;
  };
  return [
    { key: ALL, label: t('chats.all'), unread: unread.all },
    { key: 'groups', label: t('chats.groupsChats'), unread: unread.groups },
    { key: 'channels', label: t('chats.channelsChats'), unread: unread.channels },
    ...folders.map((folder) => ({
      key: folder.id,
      label: folder.name,
      unread: unreadIn(folder),
    })),
  ];
}

/** The selected chip; "All" once the selected folder is gone. */
export const activeChip = (selected: string, chips: readonly Chip[]): string =>
  chips.some(({ key }) => key === selected) ? selected : ALL;

export const searchQuery = (text: string): string =>
  normalizeCommunitySearch(text).replace(/^@/, '');

interface ListedChats {
  chats: Readonly<Record<string, ChatRecord>>;
  chatOrder: readonly string[];
}

function underChip(chip: string, folders: readonly FolderRecord[]): (chat: ChatRecord) => boolean {
  const folder = folders.find(({ id }) => id === chip);
  if (folder) {
    const inside = new Set(folder.chats);
    return ({ id }) => inside.has(id);
  }
  if (chip === ALL) return () => true;
  const wantsChannels = chip === 'channels';
  return ({ kind, format }) => kind !== 'saved' && (format === 'channel') === wantsChannels;
}

/** Returns a selector of the chats to list, in order. It checks only changed chats again. */
export function chatFilter(
  chip: string,
  folders: readonly FolderRecord[],
  query: string,
): (state: ListedChats) => readonly string[] {
  if (chip === ALL && !query) return ({ chatOrder }) => chatOrder;
  const isUnderChip = underChip(chip, folders);
  const known = new WeakMap<ChatRecord, boolean>();
  const isListed = (chat: ChatRecord | undefined) => {
    if (!chat) return false;
    const answer =
      known.get(chat) ?? (isUnderChip(chat) && (!query || matchesCommunity(chat, query)));
    known.set(chat, answer);
    return answer;
  };
  return ({ chats, chatOrder }) => chatOrder.filter((id) => isListed(chats[id]));
}

/** Adds the chat to the folder, or removes it if it is there. */
export const withMembership = (
  folders: readonly FolderRecord[],
  folderId: string,
  chatId: string,
): FolderRecord[] =>
  folders.map((folder) => {
    if (folder.id !== folderId) return folder;
    const { chats } = folder;
    return {
      ...folder,
      chats: chats.includes(chatId) ? chats.filter((id) => id !== chatId) : [...chats, chatId],
    };
  });

export const firstFolderOf = (
  folders: readonly FolderRecord[],
  chatId: string,
): string | undefined => folders.find(({ chats }) => chats.includes(chatId))?.name;
