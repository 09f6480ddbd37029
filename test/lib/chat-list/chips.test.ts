/*
 * Checks how the chat list is narrowed by a chip and a search, what unread counts the chips show,
 * and how a chat enters or leaves a folder. One indexed list and two folders feed the tests;
 * chatFilter returns a selector that is applied to the list and keeps its results between calls.
 */
import type { FolderRecord } from '@/lib/prefs';
import type { ChatRecord } from '@/lib/records';
import { indexChats } from '@/lib/store/chats/chat-index';
import {
  ALL,
  chatFilter,
  activeChip,
  chipsOf,
  firstFolderOf,
  searchQuery,
  withMembership,
} from '@/ui/chat-list/chips';
import { aChat } from '../../records';

const brand = { id: 'b', name: 'Harbour Films', handle: 'harbour', avatar: null, verified: true };
const list = indexChats([
  aChat({ id: 'saved', kind: 'saved', title: 'Saved', last_at: 9 }),
  aChat({ id: 'group', title: 'دورة 2024', last_at: 8, unread: 2 }),
  aChat({ id: 'channel', title: 'News', format: 'channel', handle: 'Daily_News', last_at: 7 }),
  aChat({ id: 'company', title: 'Premieres', brand, last_at: 6, unread: 5, muted: true }),
]);
/**
 * The folder Work holds an id with no chat in the list and names company before saved, so its
 * results show that unknown ids are skipped and the list's order wins.
 */
const folders: FolderRecord[] = [
  { id: 'f1', name: 'Work', chats: ['company', 'left long ago', 'saved'] },
  { id: 'f2', name: 'Fun', chats: ['group', 'company'] },
];

// Company is found by its brand's name, since its title is Premieres. Case, extra spaces and the
// script of digits don't matter, and a lone @ filters nothing.
test.each([
  [ALL, '', ['saved', 'group', 'channel', 'company']],
  ['groups', '', ['group', 'company']],
  ['channels', '', ['channel']],
  ['f1', '', ['saved', 'company']],
  [ALL, '@DAILY_news', ['channel']],
  [ALL, '٢٠٢٤', ['group']],
  [ALL, '  harbour  films ', ['company']],
  ['f2', 'harbour', ['company']],
  ['channels', 'harbour', []],
  [ALL, '@', ['saved', 'group', 'channel', 'company']],
])('chip "%s" with the search "%s" lists %j', (chip, text, ids) => {
  expect(chatFilter(chip, folders, searchQuery(text))(list)).toEqual(ids);
});

test('a renamed chat is filtered again, unchanged chats are not', () => {
  const looks: string[] = [];
  // Records which chats have their title read, as a sign that the search looked at them again.
  const watched = (chat: ChatRecord) =>
    new Proxy(chat, {
      get: (target, field) => {
        if (field === 'title') looks.push(target.id);
        return Reflect.get(target, field) as unknown;
      },
    });
  const chats = Object.fromEntries(
    Object.entries(list.chats).map(([id, chat]) => [id, watched(chat)]),
  );
  const select = chatFilter(ALL, [], 'films');
  expect(select({ ...list, chats })).toEqual(['company']);
  looks.length = 0;
  // Only group is a new object; the others keep their identity, so company stays listed without
  // its title being read.
  const renamed = { ...chats, group: watched(aChat({ id: 'group', title: 'Films' })) };
  expect(select({ ...list, chats: renamed })).toEqual(['group', 'company']);
  expect(new Set(looks)).toEqual(new Set(['group']));
});

// Chats are counted, not messages: group has 2 unread messages but adds 1. Company is muted, so
// Work shows 0.
test('chips count unread chats that aren’t muted, in folders too', () => {
  const unread = {
    all: list.unreadChatIds.length,
    groups: list.unreadGroups,
    channels: list.unreadChannels,
    ids: list.unreadChatIds,
  };
  const chips = chipsOf(folders, unread);
  expect(chips.map((chip) => [chip.label, chip.unread])).toEqual([
    ['All', 1],
    ['Groups', 1],
    ['Channels', 0],
    ['Work', 0],
    ['Fun', 1],
  ]);
  expect(activeChip('f2', chips)).toBe('f2');
  // A chip whose folder is gone falls back to ALL.
  expect(activeChip('f2', chipsOf([], unread))).toBe(ALL);
});

test('a chat is added at the end of a folder, and removed with its duplicates', () => {
  const [work, fun] = folders;
  expect(withMembership(folders, 'f1', 'group')).toEqual([
    { ...work, chats: ['company', 'left long ago', 'saved', 'group'] },
    fun,
  ]);
  const twice = [{ id: 'f1', name: 'Work', chats: ['group', 'saved', 'group'] }];
  expect(withMembership(twice, 'f1', 'group')[0]?.chats).toEqual(['saved']);
  expect(firstFolderOf(folders, 'company')).toBe('Work');
  expect(firstFolderOf(folders, 'channel')).toBeUndefined();
});
