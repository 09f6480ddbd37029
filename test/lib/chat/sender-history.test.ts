/*
 * Runs the history of one sender's messages against a local server, from a failed first page
 * through a retry to live changes. The loader hands each new state to publish, and the test reads
 * the latest one from history. Server events are awaited step by step, because their order
 * relative to the held page matters.
 */
import { serverForAll } from '../../local-server';
import { eventually, quiet, signIn, stopClock } from '../store/live-phone';

stopClock();

const server = serverForAll();

type History = import('@/ui/chat/people/sender-history').SenderHistory;

test('the history of one sender loads, retries and follows live changes', async () => {
  server.join('lobby', 'bob');
  for (const text of ['one', 'two', 'three']) server.write('lobby', 'ann', text);
  server.write('lobby', 'eve', 'from Eve');
  const store = await signIn(server, 'bob');
  await eventually(() => expect(store.useStore.getState().chats.lobby).toBeDefined());
  void store.openChat('lobby');
  const { changeCursor } =
    require('@/lib/store/window/change-feed') as typeof import('@/lib/store/window/change-feed');
  await eventually(() => expect(changeCursor('lobby')).not.toBe('')); // it is up to date
  await quiet();

  const { startSenderHistory } =
    require('@/ui/chat/people/sender-history') as typeof import('@/ui/chat/people/sender-history');
  let history: History | undefined;
  let resets = 0;
  // Has to come before the start, which requests the first page by itself.
  server.refuse('GET /chats/:id/messages', 500, 'server_error');
  const loader = startSenderHistory({
    key: 'scope',
    chatId: 'lobby',
    senderIds: [server.user('ann').id],
    publish: (next) => (history = next),
    onReset: () => (resets += 1),
  });
  const texts = () => history?.messages.map(({ text }) => text);
  await eventually(() => expect(history).toMatchObject({ loading: false, failed: true }));

  // An edit arrives while the page with the old text is still on its way.
  const held = server.hold('GET /chats/:id/messages');
  void loader.next();
  await held.arrived;
  server.edit('lobby', 1, 'ONE');
  // The store must know the edit before the page is released; otherwise the page could arrive
  // first and the edit would simply follow it.
  await eventually(() => expect(store.useStore.getState().msgs.lobby?.[0]?.text).toBe('ONE'));
  held.release();
  await eventually(() => expect(texts()).toEqual(['ONE', 'two', 'three']));
  expect(history).toMatchObject({ loading: false, failed: false, before: undefined });

  server.write('lobby', 'ann', 'four');
  server.delete('lobby', 2);
  // The deleted "two" goes away, and "four" isn't expected to join the loaded messages.
  await eventually(() => expect(texts()).toEqual(['ONE', 'three']));
  loader.stop();
  expect(resets).toBe(0);
  await store.logout();
});
