/*
 * Checks how the places that a user has read are shown, stored and reported to a local server. A
 * valid markRead changes the chat in the state at once, while its receipt stays pending until the
 * server confirms the place. chat() and pendingRead give the app's side, sent() the requests that
 * the server has seen. The request follows only after later() has moved the fake timers.
 */
import { kvGet, kvSet } from '@/lib/db';
import { PRIVATE_SEQUENCE_START as PRIVATE } from '@/lib/private-messages';
import { appGoes, bobSignsIn, eventually, quiet, server, store } from './live-phone';

let reads: typeof import('@/lib/store/chats/read-receipts');
const chat = () => store.useStore.getState().chats['lobby'];
const sent = () =>
  server.seen('POST /chats/lobby/read').map(({ body }) => (body as { seq: number }).seq);
const later = (ms = 350) => jest.advanceTimersByTime(ms);

bobSignsIn(() => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 20);
});
beforeEach(() => {
  reads = require('@/lib/store/chats/read-receipts');
});

test('reading shows at once and is sent once', async () => {
  // The 5 comes after the 7 and must not move the place back. 20 messages less 7 leave 13 unread,
  // and one request carries only the highest place.
  for (const seq of [3, 7, 5]) store.markRead('lobby', seq);
  expect(chat()).toMatchObject({ last_read_seq: 7, unread: 13 });
  later();
  await eventually(() => expect(reads.pendingRead('lobby')).toBe(0));
  expect(sent()).toEqual([7]);
  expect(server.world.chats.get('lobby')?.members.get('u_bob')?.lastRead).toBe(7);
});

test('reading up to the user’s own last message marks that as read too', async () => {
  server.write('lobby', 'bob', 'mine');
  await store.openChat('lobby');
  store.markRead('lobby', 19);
  // Bob's own message is number 21, so place 19 leaves two unread. Place 20 leaves only his own,
  // and the place moves on to 21.
  expect(chat()).toMatchObject({ last_read_seq: 19, unread: 2 });
  store.markRead('lobby', 20);
  expect(chat()).toMatchObject({ last_read_seq: 21, unread: 0 });
});

test('invalid places, and reading in the background, change nothing', async () => {
  store.markRead('lobby', 5);
  // None of these is a step forward: 4 and 5 aren't beyond the current place, 6.5 isn't whole, and
  // the last lies in the number range of private messages.
  for (const seq of [0, -1, 4, 5, 6.5, PRIVATE + 1]) store.markRead('lobby', seq);
  appGoes('background');
  store.markRead('lobby', 9);
  expect([chat()?.last_read_seq, reads.pendingRead('lobby')]).toEqual([5, 5]);
});

test('a place read during a request is sent after it', async () => {
  store.markRead('lobby', 3);
  const slow = server.hold('POST /chats/lobby/read');
  later();
  await slow.arrived;
  store.markRead('lobby', 9);
  later();
  await quiet();
  // The second delay has run out while the first request was still held. Its answer doesn't send
  // the 9 by itself: that takes another later().
  slow.release();
  await quiet();
  expect(sent()).toEqual([3]);
  later();
  await eventually(() => expect(reads.pendingRead('lobby')).toBe(0));
  expect(sent()).toEqual([3, 9]);
});

test('a receipt that fails offline is stored, and sent on the next connection', async () => {
  server.loseRequest('POST /chats/lobby/read');
  store.markRead('lobby', 12);
  later();
  await quiet();
  expect(kvGet('pending-read-receipts')).toEqual({ lobby: 12 });
  // With the module's memory emptied, the 12 can come only from the stored value.
  reads.forgetAllReads();
  reads.restorePendingReads();
  reads.flushPendingReads();
  await eventually(() => expect(sent()).toEqual([12]));
  await eventually(() => expect(kvGet('pending-read-receipts')).toEqual({}));
});

test('damaged stored receipts are ignored', () => {
  kvSet('pending-read-receipts', { a: 0, b: -3, c: 1.5, d: PRIVATE, e: '7', lobby: 7 });
  reads.restorePendingReads();
  expect(['a', 'b', 'c', 'd', 'e', 'lobby'].map(reads.pendingRead)).toEqual([0, 0, 0, 0, 0, 7]);
});

test('an answer behind the sent place keeps the receipt pending', async () => {
  // The answer confirms 4 although 5 was sent, so it doesn't settle the receipt.
  server.answerPage('POST /chats/lobby/read', {
    type: 'application/json',
    body: '{"last_read_seq":4}',
  });
  store.markRead('lobby', 5);
  later();
  await quiet();
  expect(reads.pendingRead('lobby')).toBe(5);
});

test('a refused receipt removes the user from the chat, and the receipt with it', async () => {
  server.refuse('POST /chats/lobby/read', 403, 'not_member');
  server.kick('lobby', 'bob');
  store.markRead('lobby', 5);
  later();
  await eventually(() => expect(chat()?.role ?? null).toBeNull());
  expect(reads.pendingRead('lobby')).toBe(0);
});
