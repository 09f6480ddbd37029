/*
 * Checks the unread mentions of one chat in three places: the store's list of numbers with its
 * count, the requests sent, and the server's own record. Before each test the lobby holds four
 * unread mentions, numbered 1 to 4. Marking takes numbers off the phone's list at once and tells
 * the server afterwards, so most tests look both before and after the request settles. A mark that
 * fails gives its numbers back.
 */
import { bobSignsIn, quiet, server, state, store } from './live-phone';

/**
 * Reads the list and the count together, since they must agree at every moment.
 */
const unread = () => [state().unreadMentionSeqs['lobby'], state().chats['lobby']?.unread_mentions];
const marks = () => server.seen('POST /chats/lobby/mentions/read').map(({ body }) => body);
const onServer = () => [...(server.world.chats.get('lobby')?.members.get('u_bob')?.mentions ?? [])];

bobSignsIn(() => {
  server.join('lobby', 'bob');
  for (const text of ['one', 'two', 'three', 'four']) {
    server.write('lobby', 'ann', `${text} @bob_user`);
  }
});
beforeEach(async () => {
  // The page is limited to one message, but the numbers of all four unread mentions arrive with
  // it.
  await store.fetchChatMentions('lobby', { limit: 1, unread: true });
  expect(unread()).toEqual([[1, 2, 3, 4], 4]);
});

test('mentions load page by page', async () => {
  const page = await store.fetchChatMentions('lobby', { before: 4, limit: 2 });
  // Pages run from new to old and exclude the number given as before; message 1 is still to come,
  // hence has_older.
  expect(page.messages.map(({ seq }) => seq)).toEqual([3, 2]);
  expect(page.has_older).toBe(true);
});

test('seen mentions disappear at once, and are sent in one request after another', async () => {
  const slow = server.hold('POST /chats/lobby/mentions/read');
  // The duplicate and the fraction are dropped, so [1] is sent. The second call sends just [2], as
  // 1 is already marked.
  const first = store.markMentionsRead('lobby', { seqs: [1, 1, 0.5] });
  const second = store.markMentionsRead('lobby', { seqs: [1, 2] });
  expect(unread()).toEqual([[3, 4], 2]);
  await slow.arrived;
  await quiet();
  // The second request must wait while the first is held.
  expect(marks()).not.toContainEqual({ seqs: [2] });
  slow.release();
  await first;
  expect(unread()).toEqual([[3, 4], 2]); // the first answer still listed the second one
  await second;
  expect(marks()).toEqual([{ seqs: [1] }, { seqs: [2] }]);
  expect(onServer()).toEqual([3, 4]);
  await store.markMentionsRead('lobby', { seqs: [1, 2] });
  // Neither number is unread any more, so no third request is made.
  expect(marks()).toHaveLength(2);
});

test.each([
  ['all mentions', { all: true as const }, []],
  ['the mentions up to a place', { up_to: 3 }, [4]],
])('%s can be marked as read at once', async (_name, choice, left) => {
  const marked = store.markMentionsRead('lobby', choice);
  // up_to includes its own number: 3 marks 1, 2 and 3 and leaves 4. The list changes before the
  // server has answered.
  expect(unread()).toEqual([left, left.length]);
  await marked;
  expect([onServer(), ...unread()]).toEqual([left, left, left.length]);
});

test('mentions marked offline come back and can be marked again', async () => {
  server.disconnect();
  // Offline, the calls resolve instead of rejecting, and the returned numbers are the sign of
  // failure. They must not be remembered as already marked, or the repetition below would send
  // nothing.
  await Promise.all([
    store.markMentionsRead('lobby', { seqs: [1] }),
    store.markMentionsRead('lobby', { seqs: [2] }),
  ]);
  expect(unread()).toEqual([[1, 2, 3, 4], 4]);
  server.reconnect();
  await store.markMentionsRead('lobby', { seqs: [1, 2] });
  expect(onServer()).toEqual([3, 4]);
});

test('when only the later of two marks fails, only its mentions come back', async () => {
  const first = store.markMentionsRead('lobby', { seqs: [1] });
  const second = store.markMentionsRead('lobby', { seqs: [2] });
  await first;
  server.disconnect();
  await second;
  server.reconnect();
  // Number 1 was confirmed before the connection broke, so undoing the second mark must not
  // restore the list from before both.
  expect(unread()).toEqual([[2, 3, 4], 3]);
});

test('a page of mentions that arrives after the user has left the chat is refused', async () => {
  const slow = server.hold('GET /chats/lobby/mentions');
  const page = store.fetchChatMentions('lobby');
  await slow.arrived;
  // The role is changed on the phone alone. The server still answers as to a member, so it is the
  // phone that must refuse the page and keep the list empty.
  store.patchChat('lobby', { role: null });
  slow.release();
  await expect(page).rejects.toMatchObject({ status: 403, code: 'not_member' });
  expect(unread()).toEqual([[], 0]);
});
