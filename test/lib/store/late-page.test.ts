/*
 * Checks a race between two loads of the same chat: a refresh of an old window is still waiting
 * for its answer when the jump to the latest messages finishes. The server holds each request, so
 * the test decides the order of the answers. The late answer must not move the window away from
 * message 1,000.
 */
import { type LocalServer, startServer } from '../../../server';
import { eventually, quiet, signIn, stopClock } from './live-phone';

let server: LocalServer;
let store: Awaited<ReturnType<typeof signIn>>;
beforeAll(async () => {
  stopClock();
  server = await startServer();
});
afterAll(async () => {
  await store.logout();
  await server.close();
});

test('a late page of an earlier window doesn’t replace the current window', async () => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 1_000);
  store = await signIn(server, 'bob');
  const shown = () => store.useStore.getState().msgs.lobby?.at(-1)?.seq;
  await eventually(() => expect(store.useStore.getState().chats.lobby).toBeDefined());
  // Not awaited, because the promise passed in never settles. The test watches the window instead,
  // which must end below message 100 of 1,000.
  void store.openChat('lobby', new Promise(() => {}), 40);
  await eventually(() => expect(shown()).toBeLessThan(100));

  // The three holds name the same route, so each request has to arrive before the next hold is
  // placed. Otherwise a hold could catch the wrong request.
  const latest = server.hold('GET /chats/:id/messages');
  const jump = store.openLatest('lobby');
  await latest.arrived;
  const { refreshWindow } =
    require('@/lib/store/window/paging') as typeof import('@/lib/store/window/paging');
  // Refreshes the old window: requests its changes first and, as these aren't known, the whole
  // window.
  const changes = server.hold('GET /chats/:id/messages');
  void refreshWindow('lobby');
  await changes.arrived;
  const reread = server.hold('GET /chats/:id/messages');
  changes.release();
  await reread.arrived;
  latest.release();
  await jump;
  expect(shown()).toBe(1_000);
  reread.release();
  // The late window would come in several pages.
  for (let round = 0; round < 8; round += 1) await quiet();
  expect(shown()).toBe(1_000);
});
