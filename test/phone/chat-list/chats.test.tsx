/*
 * Drives the chat list of the whole app against a local server: how much it renders, how it
 * filters, what it says while empty or offline, and how its actions and invitations behave. A test
 * prepares chats on the server and folders in the preferences, signs a user in, and then changes
 * either side and waits for the list to follow. Rows appear only after a layout event, which has
 * to be sent by hand here. Preferences outlive a test, so folders are emptied after each one.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { countPerfChatRowRender } from '@/lib/perf';
import { setPrefs } from '@/lib/prefs';
import type * as HubModule from '@/lib/store/live/account-socket';
import { serverForAll } from '../../local-server';
import { address, appStore, openApp, signIn, signOut } from '../whole-app';

// The module stays as it is apart from the counter, whose calls now record the id of each chat row
// that renders.
jest.mock('@/lib/perf', () => ({
  ...jest.requireActual('../../../src/lib/perf.ts'),
  countPerfChatRowRender: jest.fn(),
}));

/**
 * The mock below reads this property at the time of the call, so a test can put in a promise that
 * is still open and thereby slow down the sign-out.
 */
const mockSecrets = { deleted: Promise.resolve() };
jest.mock('@/platform/secure-store', () => ({
  ...jest.requireActual('@/platform/secure-store'),
  readSecret: async () => null,
  writeSecret: async () => undefined,
  deleteSecret: () => mockSecrets.deleted,
}));

AppState.currentState = 'active';
const server = serverForAll();
afterEach(async () => {
  act(() => setPrefs({ folders: [] }));
  await signOut();
});

/** The list renders rows only once it knows its size, and may mount again while chats arrive. */
const giveRoom = () => {
  const size = { x: 0, y: 0, width: 390, height: 600 };
  for (const list of screen.UNSAFE_queryAllByType('RCTScrollView' as never))
    fireEvent(list, 'layout', { nativeEvent: { layout: size } });
};
/**
 * Sends the size again on each try, because a list that has mounted anew since the last try has no
 * size and shows no rows.
 */
const chat = (name: string | RegExp) =>
  waitFor(() => {
    giveRoom();
    return screen.getByRole('button', { name });
  });
const button = (name: string) => screen.getByRole('button', { name });
/**
 * Returns once the row of folder tabs is there. Rows of chats may still be missing, so tests wait
 * for those themselves.
 */
const openChats = async (name: string) => {
  openApp(server, '/chats');
  await signIn(server, name);
  await waitFor(() => expect(address()).toBe('/chats'));
  await screen.findByRole('tab', { name: /^All/ });
};

test('a new message among 2,000 chats renders one row', async () => {
  for (let i = 0; i < 2_000; i += 1) server.join(`many${i}`, 'ann');
  server.write('many0', 'bob', 'first');
  await openChats('ann');
  await chat(/Bob: first/);
  // Rendering caused by the first load has to settle, or it would be counted against the message
  // sent below.
  await act(() => new Promise((done) => setTimeout(done, 500)));
  const rows = jest.mocked(countPerfChatRowRender);
  // Counts different chats, not calls, as a row may render several times while loading. Of the
  // 2,000 chats, fewer than 40 may have rendered.
  expect(new Set(rows.mock.calls.flat()).size).toBeLessThan(40);

  rows.mockClear();
  act(() => void server.write('many0', 'bob', 'again'));
  await chat(/Bob: again/);
  // The chat is already at the top, so its row stays in place: exactly one call, for this chat.
  expect(rows.mock.calls).toEqual([['many0']]);

  rows.mockClear();
  act(() => void server.write('many1500', 'bob', 'from far below'));
  await chat(/Bob: from far below/);
  // This chat comes up from outside the rendered part, and its row may render more than once on
  // the way. No other row may render with it.
  expect(new Set(rows.mock.calls.flat())).toEqual(new Set(['many1500']));
});

test('chips and search filter the list together; deleting the open folder shows all chats', async () => {
  server.join('walks', 'eve');
  server.chat('walks', { title: 'Night walks' });
  server.join('films', 'eve');
  server.chat('films', { title: 'Night films' });
  // The folder holds one of the two chats whose titles both contain "Night", so folder and search
  // can be told apart.
  setPrefs({ folders: [{ id: 'f1', name: 'Outside', chats: ['walks'] }] });
  await openChats('eve');
  await chat(/^Night films/);

  fireEvent.press(screen.getByRole('tab', { name: 'Outside' }));
  await waitFor(() => expect(screen.queryByRole('button', { name: /^Night films/ })).toBeNull());
  fireEvent.press(button('Search your communities'));
  const field = screen.getByLabelText('Search your communities');
  // There is a chat with this word, but not in the open folder, so nothing is found. The next word
  // is in both titles in another case, and finds just the one from the folder.
  fireEvent.changeText(field, 'films');
  await screen.findByText('No results');
  fireEvent.changeText(field, 'NIGHT');
  await chat(/^Night walks/);
  fireEvent.press(button('Back'));

  // The folder is still open after the search is closed. The chat outside of it can return only if
  // the list falls back to all chats.
  act(() => setPrefs({ folders: [] }));
  await chat(/^Night films/);
  expect(screen.getByRole('tab', { name: 'All' })).toBeSelected();
});

test('the text for an empty list waits for the server’s answer', async () => {
  const held = server.hold('GET /sync');
  server.user('new');
  await openChats('new');
  // The request has reached the server and waits there, so the app can't know yet whether the list
  // is empty.
  await held.arrived;
  expect(screen.queryByText('You haven’t joined any communities yet')).toBeNull();
  held.release();
  await screen.findByText('You haven’t joined any communities yet');

  act(() => server.disconnect());
  await screen.findByText('Waiting for connection…');
  act(() => server.reconnect());
  await screen.findByText('Kelvor');
});

test('a chat list that failed to load can be loaded again', async () => {
  server.join('lobby', 'kim');
  // Nine refusals are enough to outlast attempts the app makes by itself before it offers the
  // button. Lifting them first lets the pressed attempt succeed.
  const lift = server.refuse('GET /sync', 500, 'server_error', { times: 9 });
  await openChats('kim');
  const retry = await screen.findByRole('button', { name: 'Try again' });
  lift();
  fireEvent.press(retry);
  await waitFor(() => expect(appStore().useStore.getState().chatOrder).toEqual(['lobby']));
});

test('a long press shows a chat’s actions, and a refused pin is undone with a notice', async () => {
  server.join('lobby', 'dan');
  server.chat('lobby', { title: 'Lobby' });
  server.write('lobby', 'bob', 'hello');
  setPrefs({ folders: [{ id: 'f1', name: 'Work', chats: [] }] });
  await openChats('dan');
  // The sheet counts as open if it offers either form of the pin action, whatever the chat's
  // state.
  const sheet = () => screen.queryByRole('button', { name: /^(Pin to top|Unpin)$/ });
  const hold = async () => {
    await waitFor(() => expect(sheet()).toBeNull()); // the last sheet has closed
    await waitFor(() => {
      giveRoom();
      // The list may replace its first rows before the press, so each try looks the row up again.
      if (!sheet()) fireEvent(screen.getByRole('button', { name: /^Lobby/ }), 'longPress');
      expect(sheet()).not.toBeNull();
    });
  };
  const isPinned = () => appStore().useStore.getState().chats.lobby?.pinned;

  await hold();
  fireEvent.press(button('Add to “Work” folder'));
  // The sheet is opened again to see that the folder now has the chat: the same place offers to
  // remove it.
  await hold();
  button('Remove from “Work”');
  server.refuse('PATCH /chats/:id/me', 403, 'forbidden');
  fireEvent.press(button('Pin to top'));
  // The pin shows at once, before the server has answered. The refusal then takes it back and
  // brings up the notice.
  expect(isPinned()).toBe(true);
  await waitFor(() => expect(isPinned()).toBe(false));
  await screen.findByText('You don’t have permission to do this');

  await hold();
  fireEvent.press(button('Mark as read'));
  await waitFor(() => expect(server.seen('POST /chats/:id/read')).toHaveLength(1));
  await hold();
  expect(screen.queryByRole('button', { name: 'Mark as read' })).toBeNull();
  // The sheet is still open for this chat, and has to go when the chat does.
  act(() => appStore().forgetChat('lobby'));
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Pin to top' })).toBeNull());
});

test('new invitations show at once', async () => {
  server.join('walks', 'ann', { role: 'owner' });
  server.user('fay');
  await openChats('fay');
  expect(screen.queryByRole('button', { name: /invite/ })).toBeNull();
  const { isHubOpen } = require('@/lib/store/live/account-socket') as typeof HubModule;
  // The server announces invitations over this connection, so it must be open before the first
  // one.
  await waitFor(() => expect(isHubOpen()).toBe(true));
  const invite = (id: string) => {
    // Builds a new map from the present one, or from nothing for the first invitation. The second
    // call therefore keeps the first invitation, and the server has two to report.
    server.world.invitations.set(
      'u_fay',
      new Map(server.world.invitations.get('u_fay')).set(id, 'u_ann'),
    );
    server.world.hub.toAccount('u_fay', { type: 'invite' });
  };
  act(() => invite('walks'));
  await screen.findByRole('button', { name: 'You’re invited to a community' });
  act(() => invite('lobby'));
  fireEvent.press(await screen.findByRole('button', { name: 'You have 2 community invites' }));
  await waitFor(() => expect(address()).toBe('/invites'));
});

test('invitations aren’t requested while a slow sign-out is still running', async () => {
  server.join('club', 'ann');
  await openChats('ann');
  await waitFor(() => expect(server.seen('GET /me/invites').length).toBeGreaterThan(0));
  let forget = () => {};
  // A promise runs its function at once, so forget is already the real release when the sign-out
  // starts.
  mockSecrets.deleted = new Promise((done) => (forget = done));
  const leaving = appStore().logout();
  const asked = server.seen('GET /me/invites').length;
  // This change would normally make the app ask for invitations. The pause gives a wrong request
  // time to reach the server before the count is compared.
  act(() => appStore().useStore.setState({ inviteTick: 1 }));
  await act(() => new Promise((done) => setTimeout(done, 300)));
  expect(server.seen('GET /me/invites')).toHaveLength(asked);
  // The sign-out has to finish within the test, as the clean-up after it signs out as well.
  forget();
  await leaving;
});
