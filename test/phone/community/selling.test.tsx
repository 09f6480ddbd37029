/*
 * Covers what an owner does to run a paid community: setting prices, managing renewals, creating
 * access keys, limiting who can join and handling scheduled messages. Before each test a club
 * owned by Ann is prepared with the payment features on, and open signs her in and waits until the
 * club is in the store. Tests then act on the screen and compare the request bodies with what was
 * typed, because a price passes through text, a number and cents. Changes from elsewhere are made
 * straight on the server's data.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { cents } from '@/lib/currency';
import { sell, subscribe } from '../../../server/api/paid';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { appStore, goBack, goTo, openApp, signIn, signOut } from '../whole-app';

const mockClipboard = jest.fn(async (_text: string) => true);
// The arrow function looks up mockClipboard when something is copied. Jest moves this call to the
// top, where the constant doesn't have its value yet.
jest.mock('expo-clipboard', () => ({ setStringAsync: (text: string) => mockClipboard(text) }));

const server = serverForAll();
afterEach(signOut);

beforeEach(() => {
  Object.assign(server.world.features, { payments: true, integrations_external: true });
  server.chat('club', { title: 'Runners' });
  server.join('club', 'ann', { role: 'owner' });
});

const button = (name: string | RegExp) => screen.getByRole('button', { name });
const press = async (name: string | RegExp) =>
  fireEvent.press(await screen.findByRole('button', { name }));

async function open(address: string): Promise<void> {
  openApp(server, '/chats');
  await signIn(server, 'ann');
  await waitFor(() => expect(appStore().useStore.getState().chats).toHaveProperty('club'));
  goTo(address);
}

test('a price typed as 9,5 is sent and shown as 9.5', async () => {
  await open('/chat/paid/club');
  await press('Turn on paid subscriptions');
  expect(said()).toBe('Enter a price for the plan: Monthly');

  // A function and not a stored element, so that the field is looked up again after the visit to
  // another screen.
  const field = () => screen.getByLabelText('Monthly subscription ($)');
  fireEvent.changeText(field(), '9,5');
  // Visiting another screen keeps the typed price.
  goTo('/earnings');
  await screen.findByText('Available to withdraw');
  goBack();
  // More than one load means that the page has fetched its data again, so the typed price is
  // tested against a reload.
  await waitFor(() => expect(server.seen('GET /chats/:id/paid').length).toBeGreaterThan(1));
  await press('Turn on paid subscriptions');
  await waitFor(() => expect(said()).toBe('Plans saved'));
  expect(server.seen('PUT /chats/:id/paid').at(-1)!.body).toEqual({
    plans: { month: 9.5, year: null, once: null },
    enabled: true,
  });
  expect(field().props.value).toBe('9.5');
  expect(appStore().useStore.getState().chats.club).toMatchObject({ paid: true });

  const prices = () => server.seen('PUT /chats/:id/paid').map(({ body }) => body);
  // 1.000 could mean one or a thousand, so it is held back with a hint. 1,000 is taken as a
  // thousand. Two requests in total, for 9.5 and 1000, prove that the unclear price wasn't sent.
  fireEvent.changeText(field(), '1.000');
  screen.getByText('Write 1000 for a thousand, or 1.00 for one');
  await press('Save plans');
  fireEvent.changeText(field(), '1,000');
  await press('Save plans');
  await waitFor(() => expect(prices()).toHaveLength(2));
  expect(prices()[1]).toMatchObject({ plans: { month: 1000 } });
});

test('a price set on another device meanwhile stays', async () => {
  const club = server.chat('club');
  sell(server.world, club, { month: cents(900), year: cents(9900) });
  await open('/chat/paid/club');
  fireEvent.changeText(await screen.findByLabelText('Monthly subscription ($)'), '12');
  // The yearly price goes from 9900 to 100,000 cents, that is from 99 to 1000 dollars, after Ann's
  // page has loaded. She edits the monthly one alone, so her save must carry 12 and 1000, not the
  // old 99.
  sell(server.world, club, { month: cents(900), year: cents(100_000) });
  await press('Save plans');
  await waitFor(() =>
    expect(server.seen('PUT /chats/:id/paid').at(-1)?.body).toMatchObject({
      plans: { month: 12, year: 1000, once: null },
    }),
  );
});

test('figures that fail to reload disappear, but typed prices stay', async () => {
  await open('/chat/paid/club');
  const field = () => screen.findByLabelText('Monthly subscription ($)');
  fireEvent.changeText(await field(), '7');
  goTo('/earnings');
  await screen.findByText('Available to withdraw');
  // Set after the first load, so the refusal hits the reload on coming back.
  server.refuse('GET /chats/:id/paid', 500, 'server_error');
  goBack();
  await screen.findByText('This page couldn’t be loaded.');
  // Old figures must not stay beside the error, but the price typed before has to be there again
  // after Try again.
  expect(screen.queryByText('Subscription plans')).toBeNull();
  await press('Try again');
  expect((await field()).props.value).toBe('7');
});

test('turning off renewal affects only the selected subscribers', async () => {
  for (const name of ['bob', 'cid']) {
    const { account } = server.join('club', name);
    subscribe(server.world, server.chat('club'), account, 'month');
  }
  await open('/chat/paid/club');
  fireEvent.press(await screen.findByRole('checkbox', { name: /^Cid/ }));
  await press('Turn off renewal (1 selected)');
  // The first button carries the number selected and leads to a confirmation, whose button has the
  // plain name.
  await press('Turn off renewal');
  await waitFor(() => expect(said()).toBe('Renewal turned off'));
  expect(server.seen('POST /chats/:id/paid/cancel-renewal').map(({ body }) => body)).toEqual([
    { user_ids: ['u_cid'] },
  ]);
  // Cid has no renewal left to turn off and loses the checkbox, while Bob, who wasn't selected,
  // keeps his.
  await waitFor(() => expect(screen.queryByRole('checkbox', { name: /^Cid/ })).toBeNull());
  screen.getByRole('checkbox', { name: /^Bob/ });
});

test('a double press creates one key, which is shown once and stored nowhere', async () => {
  await open('/chat/access/club');
  const create = await screen.findByRole('button', { name: 'Create a key' });
  fireEvent.press(create);
  // The same element is pressed twice in a row with no wait between, and once more when the key is
  // showing. The log must still hold a single request.
  fireEvent.press(create);
  const key = (await screen.findByText(/^kv_\w{20,}$/)).props.children as string;
  fireEvent.press(create);
  await press('Copy');
  await waitFor(() => expect(mockClipboard).toHaveBeenCalledWith(key));
  expect(server.seen('POST /chats/:id/api-keys')).toHaveLength(1);

  const { kvGet } = require('@/lib/db') as typeof import('@/lib/db');
  // Turning the whole state and the saved preferences into text finds the key at whatever depth it
  // might have been kept.
  expect(JSON.stringify([appStore().useStore.getState(), kvGet('prefs')])).not.toContain(key);
});

test('a refused change of who can join is undone', async () => {
  await open('/chat/access/club');
  const only = () => screen.getByRole('switch', { name: /^Subscribers only/ });
  await screen.findByText('Subscribers only');
  server.refuse('PUT /chats/:id/access', 403, 'owner_only');
  fireEvent.press(only());
  await waitFor(() => expect(said()).toBe('Only the community owner can do this.'));
  expect(only()).not.toBeChecked();

  // The refusal was used up by the first press, so the same switch can now be turned on for real.
  fireEvent.press(only());
  fireEvent.press(
    await screen.findByRole('switch', { name: /^Allow non-subscribers to request to join/ }),
  );
  await waitFor(() => expect(server.chat('club').accessMode).toBe('subscribers'));
});

test('a scheduled message can be postponed and cancelled', async () => {
  const chat = server.chat('club');
  const sendAt = server.world.now() + 3_600_000;
  const entry = { id: 'm1', sender: 'u_ann', text: 'Off we go', replyTo: null, sendAt };
  // The map holds this very object, so the new time set by the server can be read from entry
  // afterwards.
  chat.scheduled.set('m1', entry);
  await open('/chat/scheduled/club');
  await press('Change time');
  await press('Tomorrow at 9 AM');
  await waitFor(() => expect(said()).toMatch(/^Rescheduled for Tomorrow at/));
  // Tomorrow at 9 is later than an hour from now at any time of day: even at 23:30 the original
  // time is just 0:30.
  expect(entry.sendAt).toBeGreaterThan(sendAt);

  await screen.findByText('Off we go');
  fireEvent.press(button('Cancel'));
  await screen.findByText('Cancel this message?');
  // The message's own button is also called Cancel, so the last match is taken to reach the one in
  // the confirmation.
  fireEvent.press(screen.getAllByRole('button', { name: 'Cancel' }).at(-1)!);
  await screen.findByText('No scheduled messages');
});
