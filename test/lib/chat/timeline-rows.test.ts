/*
 * Checks how messages become the rows of a timeline. buildTimelineRows leaves out blocked and
 * hidden people, groups neighbouring messages, and adds rows for days and for the unread divider,
 * whose place depends on what was unread on entry. Rows keep their keys and, while unchanged,
 * their identity from one build to the next. bringsPage compares two builds to tell a loaded page
 * of history from other changes.
 */
import type { MessageRecord } from '@/lib/records';
import type { ChatEntryRecord } from '@/lib/store/window/chat-entry';
import {
  buildTimelineRows,
  firstUnreadSeq,
  isAnchoredAtUnread,
  type RowsInput,
  unreadDividerIndex,
} from '@/ui/chat/timeline-rows';
import { bringsPage } from '@/ui/chat/use-reach';
import { aMessage, aPerson } from '../../records';

const noon = new Date(2026, 4, 20, 12).getTime();
const me = { id: 'u_me', username: 'myself' };
const [ann, bob] = [aPerson('ann'), aPerson('bob')];

const rowsOf = (messages: MessageRecord[], more: Partial<RowsInput> = {}) =>
  buildTimelineRows({
    messages,
    blocked: new Set(),
    hidden: undefined,
    chat: { role: 'member' },
    me,
    firstUnread: undefined,
    anchored: false,
    ...more,
  });

/** "name" and "avatar" where the row shows them. */
const drawn = (...args: Parameters<typeof rowsOf>) =>
  rowsOf(...args).map((row) =>
    row.type === 'msg'
      ? [row.m.seq, row.showName && 'name', row.showAvatar && 'avatar'].filter(Boolean).join(' ')
      : row.type,
  );

/** Numbered from 1, one minute apart from noon on; `created_at` overrides the time. */
const history = (...messages: Partial<MessageRecord>[]) =>
  messages.map((fields, index) =>
    aMessage({ seq: index + 1, created_at: noon + index * 60_000, ...fields }),
  );

// The name stands on the first message of a group and the avatar on the last. A gap of 300,000 ms
// still joins two messages, and one more millisecond parts them. A system message or one without a
// time also breaks the group, though its neighbours are only two minutes apart.
test.each<[string, Partial<MessageRecord>[], string[]]>([
  ['one sender', [{}, {}, {}], ['day', '1 name', '2', '3 avatar']],
  ['two senders', [{}, { sender: bob }], ['day', '1 name avatar', '2 name avatar']],
  ['five minutes', [{}, { created_at: noon + 300_000 }], ['day', '1 name', '2 avatar']],
  [
    'more than five minutes',
    [{}, { created_at: noon + 300_001 }],
    ['day', '1 name avatar', '2 name avatar'],
  ],
  [
    'a system message between',
    [{}, { kind: 'system' }, {}],
    ['day', '1 name avatar', '2', '3 name avatar'],
  ],
  [
    'a message without a time',
    [{}, { created_at: 0 }, {}],
    ['day', '1 name avatar', '2 name avatar', '3 name avatar'],
  ],
  [
    'midnight',
    [
      { created_at: new Date(2026, 4, 20, 23, 59).getTime() },
      { created_at: new Date(2026, 4, 21, 0, 1).getTime() },
    ],
    ['day', '1 name avatar', 'day', '2 name avatar'],
  ],
])('messages are grouped: %s', (_case, messages, expected) => {
  expect(drawn(history(...messages))).toEqual(expected);
});

test('a failed message shows as pending while it is about to be sent again, and keeps its row', () => {
  const messages = history({}, { seq: null, status: 'failed', sender: me as never });
  const last = (isDeparting: boolean) => rowsOf(messages, { isDeparting }).at(-1);
  expect(last(true)).toMatchObject({ m: { id: messages[1]!.id, status: 'pending' } });
  // The message with the changed status must not be copied anew for each build, or its row would
  // be a new object.
  expect(last(true)).toBe(last(true));
  expect(last(false)).toMatchObject({ m: messages[1], key: (last(true) as { key: string }).key });
  const refused = [{ ...messages[1]!, refusal: 'muted_by_admin' }]; // won't be sent again
  expect(rowsOf(refused, { isDeparting: true }).at(-1)).toMatchObject({ m: refused[0] });
});

test('the unread divider splits a group and stands above a message that counts as unread', () => {
  const messages = history({}, {}, {}, {});
  expect(drawn(messages, { firstUnread: 3 })).toEqual([
    'day',
    '1 name',
    '2 avatar',
    'unread',
    '3 name',
    '4 avatar',
  ]);
  // The rows are day, 1, 2, 3, unread, 4: neither the deleted message nor the one in the user's
  // own private thread counts as unread, so the divider slides down to message 4.
  const gone = history({}, { kind: 'deleted' }, { private: true, private_thread: me.id }, {});
  expect(drawn(gone, { firstUnread: 2 }).indexOf('unread')).toBe(4);
  const joined = history({}, { kind: 'system', sender: me as never });
  expect(drawn(joined, { firstUnread: 2 })).not.toContain('unread');
  // Message 3 now follows the user's own system message. It gets the divider only while lastUnread
  // reaches it; with lastUnread at 2 nothing is left to mark.
  const answered = [...joined, ...history({}, {}, {}).slice(2)];
  expect(drawn(answered, { firstUnread: 2, lastUnread: 3 }).indexOf('unread')).toBe(3);
  expect(drawn(answered, { firstUnread: 2, lastUnread: 2 })).not.toContain('unread');
});

// The result is an index into the list of seqs. When 9 is the first one loaded, older unread
// messages may still be missing above, so there is no divider unless the window was opened there.
// A null belongs to an unsent message and is passed over.
test.each<[string, (number | null)[], number, boolean, number]>([
  ['the first unread message is loaded', [7, 8], 7, false, 0],
  ['a read one stands above', [5, 9], 7, false, 1],
  ['the messages above aren’t loaded', [9, 10], 7, false, -1],
  ['the window was opened there', [9, 10], 7, true, 0],
  ['the first row is an unsent message', [null, 8], 7, true, 1],
  ['all messages are read', [5, 6], 7, true, -1],
])('the place of the unread divider when %s', (_case, seqs, firstUnread, anchored, expected) => {
  expect(unreadDividerIndex(seqs, firstUnread, anchored)).toBe(expected);
});

test('messages that were unread on entry stay marked as unread', () => {
  const entry: ChatEntryRecord = {
    lastReadSeq: 10,
    unread: 5,
    lastSeq: 15,
    seq: 11,
    anchor: 'unread',
  };
  expect(firstUnreadSeq(entry)).toBe(11);
  expect(firstUnreadSeq(entry, 12)).toBe(13);
  expect(firstUnreadSeq({ ...entry, unreadAnchor: 14 })).toBe(14);
  expect(firstUnreadSeq({ ...entry, unread: 0 })).toBeUndefined();
  expect(isAnchoredAtUnread(entry, 11)).toBe(true);
  expect(isAnchoredAtUnread({ ...entry, unreadAnchor: 14 }, 11)).toBe(false);
  expect(isAnchoredAtUnread(entry, null)).toBe(false);
});

test('messages of blocked or hidden people have no rows', () => {
  const messages = history({}, { sender: bob }, {});
  // With message 2 gone, 1 and 3 become neighbours from one sender and form a single group.
  const expected = ['day', '1 name', '3 avatar'];
  expect(drawn(messages, { blocked: new Set([bob.id]) })).toEqual(expected);
  expect(drawn(messages, { hidden: [bob.id] })).toEqual(expected);
  expect(drawn(history({ private: true, private_thread: ann.id }))).toEqual([]);
});

test('a message keeps its row when the server accepts it', () => {
  const mine = { id: 'm_1', sender: { ...aPerson('me'), id: me.id } };
  const [, pending] = rowsOf([aMessage({ ...mine, seq: null, status: 'pending' })]);
  const [, accepted] = rowsOf([aMessage({ ...mine, seq: 5 })]);
  // The id stays m_1 while seq goes from null to 5, so the key can't depend on seq.
  expect(accepted!.key).toBe(pending!.key);
  expect(new Set(rowsOf(history({}, {}, {})).map(({ key }) => key)).size).toBe(4);
});

test('rows stay the same objects while nothing about them changes', () => {
  const messages = history({}, {}, {});
  const before = rowsOf(messages);
  const after = rowsOf([...messages, aMessage({ seq: 4, created_at: noon + 180_000 })]);
  // Message 3 gets a new row because it is no longer the last of its group and loses its avatar;
  // the day, 1 and 2 are reused.
  expect(after.map((row) => before.includes(row))).toEqual([true, true, true, false, false]);
});

test('mentions of the user and replies to them are marked', () => {
  const mine = { sender: { ...aPerson('me'), id: me.id } };
  const messages = history({ text: 'hi @Myself' }, mine, { reply_to: 2 }, { reply_to: 1 });
  // The mention matches the username in spite of its capital, and of the two replies only the one
  // to message 2, the user's own, is marked.
  const marks = rowsOf(messages).flatMap((row) => (row.type === 'msg' ? [row.mentionsMe] : []));
  expect(marks).toEqual([true, false, true, false]);
});

// A page shares rows with the earlier list and brings more than one message. From 21–60 to 1–40,
// messages 21 to 40 are shared and 20 are new. The range from 1 to 0 gives an empty list, and
// filling that doesn't count as a page.
test.each([
  ['older messages above', [10, 20], [1, 20], true],
  ['newer messages below', [1, 10], [1, 20], true],
  ['a page above, and as many gone below', [21, 60], [1, 40], true],
  ['a new message', [1, 10], [1, 11], false],
  ['a single older message', [2, 10], [1, 10], false],
  ['another part of the chat', [1, 10], [50, 90], false],
  ['the first messages', [1, 0], [1, 20], false],
])('tells whether a change loaded a page of history: %s', (_, before, after, isPage) => {
  const whole = history(...Array.from({ length: 100 }, () => ({})));
  const rows = ([from, to]: number[]) => rowsOf(whole.slice(from! - 1, to));
  expect(bringsPage(rows(before), rows(after))).toBe(isPage);
});
