/*
 * Plays through the explore tab of the whole app against a local server: joining featured
 * communities, searching them, and retrying a failed load. Each test first fills the server's
 * world with communities, and then open() starts the app, signs bob in and waits for the tab. From
 * there the tests press buttons by their accessible names, and read the outcome from the address,
 * the store, the last notice and the server's record of calls. World and record are shared by the
 * tests, so both are emptied before each one.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { router } from '@/lib/navigation';
import type { Chat } from '../../../server/world';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { address, appStore, goBack, openApp, signIn, signOut } from '../whole-app';

AppState.currentState = 'active';

const EXPLORE = 'GET /explore';
const JOIN = 'POST /chats/:id/join';

const server = serverForAll();
afterEach(signOut);

/**
 * The changes are spread last, so a test can override the defaults too.
 */
const community = (id: string, title: string, change: Partial<Chat> = {}) =>
  server.chat(id, { title, kind: 'community', official: true, ...change });

beforeEach(() => {
  server.world.chats.clear();
  server.calls.length = 0;
});

/**
 * Communities must exist before this runs, because the tab loads its list here.
 */
async function open() {
  openApp(server, '/explore');
  await signIn(server, 'bob');
  act(() => router.navigate('/(tabs)/explore'));
  await screen.findByText('Create a community');
}

const press = async (name: string | RegExp) =>
  fireEvent.press(await screen.findByRole('button', { name }));
const search = (text: string) =>
  fireEvent.changeText(screen.getByPlaceholderText('Companies, communities or people'), text);

test('a featured community is joined with one press, and each outcome shows a notice', async () => {
  community('asks', 'Asks first', { visibility: 'request' });
  community('sold', 'Subscribers', { accessMode: 'subscribers' });
  // The ban is set before the app opens, yet the tab still offers the button: only the answer to
  // the join reveals it.
  community('closed', 'Closed').banned.add(server.user('bob').id);
  community('open', 'Open house');
  await open();

  await press(/^Join, Subscribers/);
  await waitFor(() => expect(said()).toMatch(/^This community is for subscribers only\./));
  await press(/^Join, Closed/);
  await waitFor(() => expect(said()).toBe('You’re banned from this group'));

  // Counted just before the press, so that loads + 1 stands for the one reload that a sent request
  // causes.
  const loads = server.seen(EXPLORE).length;
  await press(/^Join, Asks first/);
  await waitFor(() => expect(said()).toMatch(/^Join request sent\./));
  await waitFor(() => expect(server.seen(EXPLORE)).toHaveLength(loads + 1));

  await press(/^Join, Open house/);
  await waitFor(() => expect(address()).toBe('/chat/open'));
  expect(appStore().useStore.getState().chats['open']?.role).toBe('member');
  goBack();
  await screen.findByRole('button', { name: /^Open, Open house/ });
});

test('after joining, the chat offers a retry while the chat list can’t be loaded', async () => {
  community('open', 'Open house');
  await open();
  // Refused many times over, so that the app's own repeated attempts can't succeed before the
  // faults are lifted.
  server.refuse('GET /sync', 500, 'server_error', { times: 100 });
  await press(/^Join, Open house/);
  await waitFor(() => expect(address()).toBe('/chat/open'));
  await screen.findByText('This page couldn’t be loaded.');
  server.liftFaults();
  await press('Try again');
  await screen.findByPlaceholderText('Write a message');
});

test('a user who leaves the tab while joining isn’t taken to the chat', async () => {
  community('open', 'Open house');
  await open();
  const held = server.hold(JOIN);
  await press(/^Join, Open house/);
  await held.arrived;
  // The user leaves after the request has reached the server and before its answer is let go.
  act(() => router.navigate('/(tabs)/chats'));
  held.release();
  // The join itself still counts. Only after the store knows of it does the short wait begin,
  // which gives an unwanted move to the chat time to happen.
  await waitFor(() => expect(appStore().useStore.getState().chats['open']?.role).toBe('member'));
  await new Promise((done) => setTimeout(done, 100));
  expect(address()).toBe('/chats');
  expect(said()).toBeUndefined();
});

test('only results for the current search text show, whichever answer comes last', async () => {
  community('reading', 'Reading');
  community('rowing', 'Rowing');
  await open();
  await screen.findByRole('button', { name: /^Reading, / });

  // The first load of the tab is forgotten, so that only searches are left in the record.
  server.calls.length = 0;
  const late = server.hold(EXPLORE);
  search('rea');
  await late.arrived;
  // The trailing space is trimmed: the server sees 'row'. Its answer arrives while the one for
  // 'rea' is still held.
  search('row ');
  await screen.findByRole('button', { name: /^Rowing, / });
  late.release();
  await new Promise((done) => setTimeout(done, 100));
  expect(screen.queryByRole('button', { name: /^Reading, / })).toBeNull();
  expect(server.seen(EXPLORE).map(({ query }) => query['q'])).toEqual(['rea', 'row']);

  search('nobody');
  await screen.findByText('No results found');
  fireEvent.press(screen.getByRole('button', { name: 'Clear' }));
  await screen.findByRole('button', { name: /^Reading, / });
});

test('a first load that fails can be retried', async () => {
  community('open', 'Open house');
  // The returned function ends this refusal, which would otherwise never run out.
  const lift = server.refuse(EXPLORE, 500, 'server_error', { times: Infinity });
  await open();
  await screen.findByText('This page couldn’t be loaded.');
  lift();
  await press('Try again');
  await screen.findByRole('button', { name: /^Open house, / });
});
