/*
 * Opens the mute sheet for one chat or for many and checks what it sends, what the store holds
 * afterwards and what the user is told. `open` puts a user in the chats, signs in, waits until the
 * store has them, then mounts the host and calls the function that opens the sheet. The local
 * server serves all the tests, so each signs in as a different user and looks only at that user's
 * requests.
 */
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import { BRAND } from '@/lib/brand';
import { openBulkMute, openChatMute } from '@/lib/mute-target';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { appStore, signIn, signOut } from '../whole-app';

const server = serverForAll();
// Points the app at the local server before any test signs in.
beforeAll(() => {
  BRAND.api = server.api;
});
afterEach(signOut);

const chatOf = (id: string) => appStore().useStore.getState().chats[id];
/**
 * Keeps only the requests of one account, since the server also records those of the other tests.
 */
const sentBy = (name: string) =>
  server
    .seen('PATCH /chats/:id/me')
    .filter(({ account }) => account === `u_${name}`)
    .map(({ body }) => body);
const press = (role: 'radio' | 'button' | 'checkbox' | 'switch', name: string) =>
  fireEvent.press(screen.getByRole(role, { name }));

/** Opens a mute sheet for a user who is in these chats. */
async function open(name: string, chats: string[], show: () => void) {
  chats.forEach((id) => server.join(id, name));
  await signIn(server, name);
  // The keys must equal the list exactly, order included, so a user who is already in other chats
  // would never get past this wait.
  await waitFor(() => expect(Object.keys(appStore().useStore.getState().chats)).toEqual(chats));
  const { MuteSheetHost } =
    require('@/ui/mute/MuteSheetHost') as typeof import('@/ui/mute/MuteSheetHost');
  render(<MuteSheetHost />);
  // The host is mounted first, and opening the sheet then changes state on screen, hence the
  // `act`.
  act(show);
  await screen.findByRole('button', { name: 'Cancel' }); // its code loads now
}

test('a custom mute lasts until it is turned off, and shows when the sheet opens again', async () => {
  await open('ann', ['lobby'], () => openChatMute('lobby'));
  press('radio', 'Custom mute');
  // No end was chosen, so the mute has none, and `mute_until` is sent as null below.
  expect(screen.getByRole('radio', { name: 'Until turned off' })).toBeChecked();
  expect(screen.queryByRole('switch', { name: 'Join requests' })).toBeNull();
  press('switch', 'Replies to me');
  press('button', 'Save');
  await waitFor(() => expect(said()).toBe('Notification settings saved.'));
  // The one switch turned on becomes the one entry in `mute_keep`.
  expect(sentBy('ann')).toEqual([
    { muted: true, mute_mode: 'custom', mute_until: null, mute_keep: ['replies'] },
  ]);
  expect(screen.queryByRole('button', { name: 'Save' })).toBeNull();

  act(() => openChatMute('lobby'));
  await screen.findByText('Muted until turned off');
  screen.getByText('Custom mute');
  press('button', 'Unmute');
  await waitFor(() => expect(said()).toBe('Notifications unmuted'));
  expect(chatOf('lobby')?.muted).toBe(false);
});

test('an invalid date shows an error and isn’t sent', async () => {
  await open('ben', ['lobby'], () => openChatMute('lobby'));
  press('radio', 'Choose date and time');
  const wrong = 'Enter a future date and time within 365 days.';
  // Hours end at 23:59, so 24:00 is refused on the device.
  fireEvent.changeText(screen.getByLabelText('Time in 24-hour format'), '24:00');
  press('button', 'Save');
  screen.getByText(wrong);
  // Choosing a fixed length makes the typed time irrelevant, so its error has to go.
  press('radio', '1 hour');
  expect(screen.queryByText(wrong)).toBeNull();
  expect(sentBy('ben')).toEqual([]);
});

test('a refusal keeps the sheet open, with its reason and the choices', async () => {
  await open('cas', ['lobby'], () => openChatMute('lobby'));
  server.refuse('PATCH /chats/:id/me', 403, 'forbidden');
  press('radio', '1 week');
  press('button', 'Save');
  await screen.findByText('You don’t have permission to do this');
  expect(screen.getByRole('radio', { name: '1 week' })).toBeChecked();
  // The store must not keep a mute that the server refused.
  expect(chatOf('lobby')?.muted).toBe(false);
});

test('muting many chats reports how many of them failed', async () => {
  // Nobody joined `gone`, so its update fails: 1 of 3. The other two stay muted, as a failure
  // doesn't undo the rest.
  await open('dan', ['one', 'two'], () => openBulkMute(['one', 'gone', 'two'], 'All groups'));
  screen.getByText('All groups');
  expect(screen.queryByRole('radio', { name: 'Only from selected people' })).toBeNull();
  press('button', 'Save');
  await screen.findByText('Couldn’t update notifications for 1 of 3 chats.');
  expect([chatOf('one')?.muted, chatOf('two')?.muted]).toEqual([true, true]);
  press('button', 'Unmute');
  await waitFor(() => expect(said()).toBe('Notifications unmuted'));
});

test('at most fifty people can be selected, and an empty selection unmutes', async () => {
  // Runs from 100 to 150, which makes 51 people, more than the limit of fifty.
  for (let i = 100; i < 151; i += 1) server.join('lobby', `p${i}`);
  // Eve's saved selection holds someone who isn't in the loaded list but still takes one of the
  // fifty places.
  server.join('lobby', 'eve', { notifyOnly: ['u_on_another_page'] });
  await open('eve', ['lobby'], () => openChatMute('lobby'));
  screen.getByText('Only from selected people');
  const lift = server.refuse('GET /chats/:id/members', 500, 'server_error');
  press('button', 'Edit mute settings');
  // Saving is blocked while the list of people hasn't loaded.
  expect(screen.getByRole('button', { name: 'Save' })).toBeDisabled();
  const retry = await screen.findByRole('button', { name: 'Try again' });
  lift();
  fireEvent.press(retry);

  const people = await screen.findAllByRole('checkbox');
  // 49 presses and the unseen person make 50, so the next box is disabled. Clearing one box frees
  // a place and enables it again.
  people.slice(0, 49).forEach((person) => fireEvent.press(person));
  screen.getByText('You can select up to 50 people.');
  expect(people[49]).toBeDisabled();
  fireEvent.press(people[0]!);
  expect(people[49]).toBeEnabled();
  press('button', 'Clear selection');
  press('button', 'Save');
  await waitFor(() => expect(said()).toBe('Notifications unmuted'));
  // Clearing also removes the person who isn't listed, and an empty selection is sent as null
  // rather than as an empty list.
  expect(sentBy('eve')).toEqual([{ notify_only: null }]);
});
