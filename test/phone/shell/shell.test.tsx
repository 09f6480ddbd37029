/*
 * Checks how the app's shell chooses its screens: at the start, after signing in, from links and
 * notification taps, and on the back button. The tests compare the whole stack of screens as well
 * as the address, since a wrong screen underneath shows only when going back. Links wait in the
 * key-value store until someone is signed in. The tap source is mocked, so a test can place a tap
 * before the start or send one later.
 */
import { act, screen, waitFor } from '@testing-library/react-native';
import type { Href } from 'expo-router';
import { BackHandler, DeviceEventEmitter, Platform } from 'react-native';
import { kvGet, kvSet, readRows } from '@/lib/db';
import { openChatScreen, router } from '@/lib/navigation';
import type { NoticeTap } from '@/platform/push';
import { serverForAll } from '../../local-server';
import { address, goBack, isAt, openApp, screens, signIn, signOut } from '../whole-app';

/**
 * Holds the tap that opened the app and the listeners for later ones. The functions below read it
 * when called, so a test can change it before opening the app.
 */
const mockTaps = { last: null as NoticeTap | null, listeners: new Set<(tap: NoticeTap) => void>() };
jest.mock('@/platform/push', () => ({
  ...jest.requireActual('../../../src/platform/push.ts'),
  lastTap: () => mockTaps.last,
  forgetLastTap: () => {
    mockTaps.last = null;
  },
  onTap: (listener: (tap: NoticeTap) => void) => {
    mockTaps.listeners.add(listener);
    // Ending a subscription removes its listener, so the size of the set tells whether the app is
    // listening.
    return () => mockTaps.listeners.delete(listener);
  },
}));

const server = serverForAll();
afterEach(signOut);

test.each(['/chat/lobby', '/'])(
  'a signed-out user who opens %s gets the welcome screen, with nothing to go back to',
  async (link) => {
    openApp(server, link);
    // One entry in the stack means that the link's own screen isn't left underneath.
    await waitFor(() => expect(screens()).toEqual(['(auth)']));
    expect(address()).toBe('/welcome');
  },
);

test('links opened before signing in are followed afterwards, the invitation on top', async () => {
  openApp(server);
  await isAt('/welcome');
  // Stored while the welcome screen is open, so both links are pending when the sign-in ends.
  kvSet('pending_join', { id: 'lobby', s: 'pay_1' });
  kvSet('pending_invite', 'a_token');
  await signIn(server, 'ann');
  // The invitation is pushed last, so going back from it leads to the join screen and then to the
  // tabs.
  await waitFor(() => expect(screens()).toEqual(['(tabs)', 'join/[id]', 'i/[token]']));
  expect(address()).toBe('/i/a_token');
  // The server has answered for one of them.
  await waitFor(() => expect(kvGet('pending_invite')).toBeNull());
  expect(kvGet('pending_join')).toEqual({ id: 'lobby', s: 'pay_1' });
});

test('an invitation that got no answer from the server is kept for the next start', async () => {
  // The request is lost however often it is tried, so the server never gets to answer for the
  // invitation.
  server.loseRequest('GET /invites/:token', Infinity);
  openApp(server);
  await isAt('/welcome');
  kvSet('pending_invite', 'a_token');
  await signIn(server, 'ann');
  await isAt('/i/a_token');
  await screen.findByText('No internet connection');
  goBack();
  await isAt('/chats');
  await act(() => new Promise((done) => setTimeout(done, 100))); // nor is it opened again at once
  expect(address()).toBe('/chats');
  // Only an answer may remove the stored invitation; having shown its screen isn't enough.
  expect(kvGet('pending_invite')).toBe('a_token');
});

test('a chat has only one screen, however often it is opened', async () => {
  for (const id of ['lobby', 'other']) server.join(id, 'ann');
  openApp(server);
  await signIn(server, 'ann');
  await isAt('/chats');
  act(() => openChatScreen('lobby'));
  await isAt('/chat/lobby');
  act(() => openChatScreen('other'));
  await isAt('/chat/other');
  expect(screens()).toEqual(['(tabs)', 'chat/[id]', 'chat/[id]']);
  // The lobby is already in the stack, so the app returns to it and drops the other chat above:
  // three screens become two. The 15 goes along as the place to jump to.
  act(() => openChatScreen('lobby', 15));
  await waitFor(() => expect(screens()).toEqual(['(tabs)', 'chat/[id]']));
  expect(address()).toMatch(/^\/chat\/lobby\?seq=/); // the number leaves the address after the jump
});

// A plain lookup of such an id in an object would find an inherited member instead of nothing, and
// the app would take it for a chat.
test.each(['/chat/info/__proto__', '/chat/constructor', '/user/u_bob?chatId=valueOf'])(
  '%s names a property that every object has, and leads nowhere',
  async (link) => {
    openApp(server);
    await signIn(server, 'ann');
    await isAt('/chats');
    act(() => router.push(link as Href));
    await screen.findByText('Link not found');
  },
);

test('the notification tap that opened the app is followed once, and not after the next sign-in', async () => {
  const tap = { id: 'n1', action: 'open', data: { type: 'message', chat_id: 'lobby', seq: '7' } };
  mockTaps.last = tap;
  server.join('lobby', 'ann');
  const held = server.hold('GET /chats/:id/messages'); // the number goes once the chat stands there
  openApp(server);
  await signIn(server, 'ann');
  await isAt('/chat/lobby?seq=7');
  held.release();
  // The same tap now also arrives through the listeners; its id has been dealt with already.
  act(() => mockTaps.listeners.forEach((listener) => listener(tap)));
  await signOut();
  await isAt('/welcome');
  // A signed-out app must not follow taps, so its listener has to be gone.
  expect(mockTaps.listeners.size).toBe(0);
  await signIn(server, 'ann');
  await isAt('/chats');
  // The stack is checked once the app listens again, as by then it would have followed a leftover
  // tap.
  await waitFor(() => expect(mockTaps.listeners.size).toBe(1));
  expect(screens()).toEqual(['(tabs)']);
});

if (Platform.OS === 'android') {
  test('the back button leaves the app from the first screen, once everything is stored', async () => {
    const exit = jest.spyOn(BackHandler, 'exitApp');
    openApp(server);
    await signIn(server, 'ann');
    act(() => openChatScreen('lobby'));
    await isAt('/chat/lobby');
    // Sends the event that React Native emits for Android's back button.
    const pressBack = () => act(() => DeviceEventEmitter.emit('hardwareBackPress'));
    pressBack();
    await isAt('/chats');
    expect(exit).not.toHaveBeenCalled();
    // Leaves a write pending, which the exit has to wait for.
    kvSet('draft', 'kept');
    pressBack();
    // A second press during that wait must not lead to a second exit.
    pressBack();
    expect(exit).not.toHaveBeenCalled();
    await waitFor(() => expect(exit).toHaveBeenCalledTimes(1));
    // Read from the database itself, since kvGet could answer before the value is stored. Values
    // are kept as JSON, hence the inner quotes.
    expect(await readRows("SELECT v FROM kv WHERE k = 'draft'")).toEqual([{ v: '"kept"' }]);
  });
}
