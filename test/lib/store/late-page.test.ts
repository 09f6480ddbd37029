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

test('what was asked for an earlier window does not take the place of a later one', async () => {
  server.join('lobby', 'bob');
  server.fill('lobby', ['ann'], 1_000);
  store = await signIn(server, 'bob');
  const shown = () => store.useStore.getState().msgs.lobby?.at(-1)?.seq;
  await eventually(() => expect(store.useStore.getState().chats.lobby).toBeDefined());
  void store.openChat('lobby', new Promise(() => {}), 40);
  await eventually(() => expect(shown()).toBeLessThan(100));

  const latest = server.hold('GET /chats/:id/messages');
  const jump = store.openLatest('lobby');
  await latest.arrived;
  const { refreshWindow } =
    require('@/lib/store/window/paging') as typeof import('@/lib/store/window/paging');
  // Brings the old window up to date: first its changes, then, since nothing is known of them, the window itself.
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
  for (let round = 0; round < 8; round += 1) await quiet(); // it would come in several pages
  expect(shown()).toBe(1_000);
});
