/*
 * Checks when the desktop shell is asked for a system notification, with the platform module
 * replaced by a mock that records the calls. The app goes to the background and five seconds pass,
 * yet messages must still arrive over the live connection.
 */
import { serverForAll } from '../../local-server';
import { appGoes, eventually, quiet, signIn, stopClock } from './live-phone';

/**
 * Jest lifts `jest.mock` above the other code and lets its factory use outer variables only if
 * their names begin with "mock".
 */
const mockNotify = jest.fn();
jest.mock('@/platform/desktop', () => ({
  isDesktop: true,
  desktop: { notify: mockNotify },
  desktopRequestUrl: (url: string) => url,
}));

const server = serverForAll();

test('the desktop shell shows system notifications, and stays connected when the user leaves the window', async () => {
  stopClock();
  server.fill('lobby', ['ann', 'bob'], 1);
  const parent = server.chat('group').id;
  for (const name of ['ann', 'bob']) server.join('derived', name);
  // A chat with a parent gets a notification without sender or text, so 'secret' must not appear
  // in it.
  server.chat('derived', { parent });
  const store = await signIn(server, 'bob');
  await eventually(() => expect(store.useStore.getState().chats['derived']).toBeDefined());
  await store.openChat('lobby');
  await eventually(() => expect(server.world.hub.isOpen('u_bob', 'lobby')).toBe(true));

  appGoes('background');
  jest.advanceTimersByTime(5_000);
  await quiet();
  server.write('lobby', 'ann', 'hello');
  server.write('lobby', 'bob', 'my own');
  await eventually(() =>
    expect(mockNotify.mock.calls).toEqual([['lobby', 'Ann: hello', '/chat/lobby']]),
  );
  server.write('derived', 'ann', 'secret');
  await eventually(() =>
    expect(mockNotify).toHaveBeenLastCalledWith('derived', 'Messages', '/chat/derived'),
  );
  // Bob's own message, written between the other two, has added no call.
  expect(mockNotify).toHaveBeenCalledTimes(2);
  await store.logout();
});
