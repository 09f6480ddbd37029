/*
 * Compares two ways to the same index: `indexChats` builds it from all chats, and
 * `updateChatIndex` derives it from an earlier index, the changed chats and the removed ids. The
 * small index `start` serves as the common starting point. The last test checks that parts without
 * a change are reused, on which the selector from `projectChatList` relies.
 */
import type { ChatRecord } from '@/lib/records';
import {
  type ChatIndex,
  EMPTY_CHAT_INDEX,
  indexChats,
  projectChatList,
  updateChatIndex,
} from '@/lib/store/chats/chat-index';
import { aChat } from '../../records';

const chat = (id: string, last_at: number, fields: Partial<ChatRecord> = {}) =>
  aChat({ id, title: id, last_at, ...fields });

const start = indexChats([
  chat('old', 1),
  chat('pinned', 0, { pinned: true }),
  chat('new', 9, { unread: 2 }),
  chat('news', 5, { unread: 1, format: 'channel' }),
  chat('mine', 5, { unread: 1, kind: 'saved' }),
]);

// A pinned chat comes first even with the oldest time, and chats of equal time keep their given
// order. The badges count chats and not messages, so two unread messages in `new` add one. The
// saved chat is among the unread ids, but in neither of the two badges nor in the joined count.
test('the chat list is sorted, and the badges count unread chats that aren’t muted', () => {
  expect(start).toMatchObject({
    chatOrder: ['pinned', 'new', 'news', 'mine', 'old'],
    unreadChatIds: ['new', 'news', 'mine'],
    unreadGroups: 1,
    unreadChannels: 1,
    joinedChatCount: 4,
  });
  expect(indexChats([])).toEqual(EMPTY_CHAT_INDEX);
});

// A chat whose time becomes equal to that of others stands behind them. A group that turns into a
// channel moves its one unread chat between the counts, from 1 and 1 to 0 and 2. Removing an
// unknown id has no effect.
test.each<[string, ChatRecord[], string[], Partial<ChatIndex>]>([
  [
    'a newer message',
    [chat('old', 10)],
    [],
    { chatOrder: ['pinned', 'old', 'new', 'news', 'mine'] },
  ],
  [
    'a message of the same time as others',
    [chat('old', 5)],
    [],
    { chatOrder: ['pinned', 'new', 'news', 'mine', 'old'] },
  ],
  [
    'a muted chat',
    [chat('new', 9, { unread: 2, muted: true })],
    [],
    { unreadChatIds: ['news', 'mine'], unreadGroups: 0 },
  ],
  [
    'a group that becomes a channel',
    [chat('new', 9, { unread: 2, format: 'channel' })],
    [],
    { unreadGroups: 0, unreadChannels: 2, unreadChatIds: start.unreadChatIds },
  ],
  [
    'a chat that was left',
    [],
    ['new', 'unknown'],
    { chatOrder: ['pinned', 'news', 'mine', 'old'], unreadGroups: 0, joinedChatCount: 3 },
  ],
])('the chat index after a change: %s', (_name, changed, removed, expected) => {
  const next = updateChatIndex(start, changed, removed);
  expect(next).toMatchObject(expected);
  expect(start.chatOrder).toEqual(['pinned', 'new', 'news', 'mine', 'old']); // never changed in place
});

test('an updated index equals a new one of the same chats', () => {
  let index = EMPTY_CHAT_INDEX;
  for (let step = 0; step < 300; step += 1) {
    // Steps of 7 visit the 20 ids in mixed order: c0, c7, c14, c1 and so on.
    const id = `c${(step * 7) % 20}`;
    if (step % 5 === 4) index = updateChatIndex(index, [], [id]);
    else {
      const fields = { unread: step % 3, muted: step % 7 === 0, pinned: step % 11 === 0 };
      index = updateChatIndex(index, [chat(id, step, fields)]);
    }
    // Each step gives its chat a time of its own, so the order doesn't depend on how the chats are
    // listed here.
    const fresh = indexChats(Object.values(index.chats));
    expect(index.chatOrder).toEqual(fresh.chatOrder);
    // The two ways may list the unread chats in different orders, so both lists are sorted first.
    expect([...index.unreadChatIds].sort()).toEqual([...fresh.unreadChatIds].sort());
    expect(index).toMatchObject({
      unreadGroups: fresh.unreadGroups,
      unreadChannels: fresh.unreadChannels,
      joinedChatCount: fresh.joinedChatCount,
    });
  }
});

test('unchanged parts keep their identity, so that nothing renders again', () => {
  const renamed = updateChatIndex(start, [{ ...start.chats.old!, title: 'renamed' }]);
  expect(renamed.chatOrder).toBe(start.chatOrder);
  expect(renamed.unreadChatIds).toBe(start.unreadChatIds);

  // The title isn't part of a row, so renaming a chat leaves equal rows and the selector returns
  // the earlier list.
  const project = jest.fn(({ id, member_count }: ChatRecord) => ({ id, member_count }));
  const select = projectChatList(project);
  const rows = select(start);
  expect(select(renamed)).toBe(rows);
  expect(project).toHaveBeenCalledTimes(6); // five chats, then the renamed one
});
