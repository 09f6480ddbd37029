/*
 * Checks that changes made elsewhere reach the signed-in phone through the live connection. Bob's
 * phone holds the store, while a `Device` posts to the same server as ann or as bob on his
 * desktop. The expectations then poll the phone's state until it agrees. Each test starts with a
 * fresh lobby that ann owns and that allows private chats.
 */
import { Device } from '../server/device';
import { bobSignsIn, eventually, quiet, server, state, store } from './live-phone';

const lobby = () => state().chats['lobby']!;

bobSignsIn(() => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.chat('lobby', { privateChat: true });
});

test('a mention read on another device is read here, and one that was edited away doesn’t count', async () => {
  const elsewhere = new Device(server, 'bob', 'desktop');
  for (const text of ['one', 'two', 'three']) server.write('lobby', 'ann', `${text} @bob_user`);
  // Reads the list and the counter together, since they have to change in step: reading 2 leaves
  // [1, 3] and 2, and editing the mention out of message 1 leaves [3] and 1.
  const unread = () => [state().unreadMentionSeqs['lobby'], lobby().unread_mentions];
  await eventually(() => expect(unread()).toEqual([[1, 2, 3], 3]));
  await elsewhere.post('/chats/lobby/mentions/read', { seqs: [2] });
  await eventually(() => expect(unread()).toEqual([[1, 3], 2]));
  server.edit('lobby', 1, 'nobody');
  await eventually(() => expect(unread()).toEqual([[3], 1]));
});

test('a voice room appears when it starts and disappears when it ends', async () => {
  const ann = new Device(server, 'ann');
  await ann.post('/chats/lobby/room/start');
  await eventually(() => expect(lobby().room).toMatchObject({ live: true }));
  await ann.post('/chats/lobby/room/end');
  await eventually(() => expect(lobby().room).toBeNull());
});

test('an accepted request opens its private chat, and request screens hear of each change', async () => {
  // Required inside the test because `signIn` has set the server's address by now, and the app
  // reads that once.
  const { subscribePrivateRequests, useOwnPrivateRequestsStore } =
    require('@/lib/private-requests') as typeof import('@/lib/private-requests');
  const heard: string[] = [];
  const stop = subscribePrivateRequests((chatId) => heard.push(chatId));
  const requests = () => useOwnPrivateRequestsStore.getState().requests;
  await useOwnPrivateRequestsStore.getState().enqueue('lobby', 'may I ask?');
  await eventually(() => expect(requests()).toMatchObject([{ status: 'pending' }]));
  await quiet();

  // Emptied in place, as the subscriber keeps pushing into this same array. What is heard from
  // here on comes after the request was made.
  heard.length = 0;
  const ann = new Device(server, 'ann');
  await ann.post(`/chats/lobby/private/requests/${requests()[0]!.id}`, { action: 'accept' });
  await eventually(() => expect(requests()).toMatchObject([{ status: 'accepted' }]));
  await eventually(() =>
    expect(Object.values(state().chats).map(({ kind }) => kind)).toContain('support'),
  );
  expect(heard).toContain('lobby');
  stop();
});

test('leaving a community on another device removes it here, with its messages', async () => {
  await store.openChat('lobby');
  const elsewhere = new Device(server, 'bob', 'desktop');
  // The chat's socket has to be open first, so that the phone leaves a chat it is really watching.
  await eventually(() => expect(server.world.hub.isOpen('u_bob', 'lobby')).toBe(true));
  await elsewhere.post('/chats/lobby/leave');
  // Holds whether the chat is gone from the state or is kept without a role.
  await eventually(() => expect(lobby()?.role ?? null).toBeNull());
  expect(state().msgs['lobby'] ?? []).toEqual([]);
});
