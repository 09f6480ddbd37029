/*
 * Follows private message requests through the whole app, as the team that reviews them, the
 * member who wrote one, and the owner who changes the settings. Each test makes a new group on the
 * shared local server, signs in through `open` and goes to a screen by its address. Changes from
 * outside are made in the server's world, and the app learns of them by a pushed event or by its
 * next load. Refused and held requests show what the screens do while a call is failing or
 * unfinished.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { blockSender } from '../../../server/api/private-request';
import type { Chat } from '../../../server/world';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { address, appStore, findRow, goBack, goTo, openApp, signIn, signOut } from '../whole-app';

// Set before the app opens, so that it counts as being in the foreground.
AppState.currentState = 'active';

const COUNTS = 'GET /me/private-requests';
const BLOCKS = 'GET /chats/:id/private/blocks';
const SETTINGS = 'PUT /chats/:id/private-settings';

const server = serverForAll();
afterEach(signOut);

let made = 0;
/** A group with its owner Ann, the admin Cid and the member Bob. */
function aGroup(change: Partial<Chat> = {}): string {
  // Groups of earlier tests stay on the server, so each needs an id of its own.
  made += 1;
  const id = `group${made}`;
  // Without members the old groups can't turn up in the lists or counts of the users who sign in
  // next.
  for (const chat of server.world.chats.values()) chat.members.clear(); // those of earlier tests
  server.chat(id, { title: 'Runners', kind: 'group', privateChat: true, ...change });
  server.join(id, 'ann', { role: 'owner' });
  server.join(id, 'cid', { role: 'admin' });
  server.join(id, 'bob');
  return id;
}

async function open(name: string, screenAddress: string): Promise<void> {
  openApp(server, '/chats');
  await signIn(server, name);
  // Waits for the chats, so that a screen opened by address finds its group in the store.
  await waitFor(() => expect(appStore().useStore.getState().chatOrder).not.toEqual([]));
  if (screenAddress !== '/chats') goTo(screenAddress);
}

const button = (name: string | RegExp) => screen.getByRole('button', { name });
const press = (name: string | RegExp) => fireEvent.press(button(name));

test('a team sees above the chats how many requests wait, and opens each from there', async () => {
  const group = aGroup();
  server.writeToTeam(group, 'bob', 'first');
  // A held request counts as well: one waiting and one on hold make the 2 in the button's label.
  server.writeToTeam(group, 'bob', 'second', { held: true });
  await open('ann', '/chats');
  await findRow('Message requests (2)');

  const news = { type: 'private_request_updated', chat_id: group, request_id: 'x' } as const;
  // Both refusals hit the reload that the event below sets off.
  server.refuse(COUNTS, 500, 'server_error', { times: 2 });
  act(() => server.world.hub.toAccount('u_ann', news));
  // Four calls make room for the first load, the two refused ones and one that is answered. The
  // button must then still show its count.
  await waitFor(() => expect(server.seen(COUNTS).length).toBeGreaterThanOrEqual(4));
  button('Message requests (2)');

  press('Message requests (2)');
  await waitFor(() => expect(address()).toBe('/private-requests'));
  await findRow(/^Bob, Runners, first/);
  fireEvent.press(screen.getByRole('tab', { name: 'On hold (1)' }));
  fireEvent.press(await findRow(/^Bob, Runners, second/));
  // The address carries `reviewer=held`, as the request was opened from the tab for those on hold.
  await waitFor(() => expect(address()).toMatch(/^\/message-request\/.*reviewer=held/));

  goBack();
  // Ann loses her role on the server, and the sync brings this to the app. The list must then give
  // way to the explanation.
  server.join(group, 'ann', { role: 'member' });
  await act(() => appStore().sync(true));
  await screen.findByText(/^Requests appear here when you can review them/);
});

test('a member sees their pending request above the chats until it is decided', async () => {
  const group = aGroup();
  const request = server.writeToTeam(group, 'bob', 'may I ask');
  await open('bob', '/chats');
  fireEvent.press(await findRow(/^Runners, may I ask.* Request$/));
  await waitFor(() => expect(address()).toBe(`/message-request/${group}?request=${request.id}`));
  goBack();
  // Changes the server's own record before the event goes out, so a reload after it also finds the
  // request decided.
  request.status = 'rejected';
  const decided = { chat_id: group, request_id: request.id } as const;
  act(() => server.world.hub.toAccount('u_bob', { type: 'private_request_rejected', ...decided }));
  await waitFor(() => expect(screen.queryByRole('button', { name: / Request$/ })).toBeNull());
});

test('blocked senders can be unblocked while the group takes no requests', async () => {
  // With private chats off, the list of blocked senders must still open.
  const group = aGroup({ privateChat: false });
  blockSender(server.world, group, server.user('bob').id);
  blockSender(server.world, group, server.user('eve').id);
  await open('ann', `/chat/private-blocks/${group}`);
  await findRow('Unblock: Bob');
  screen.getAllByText('Today');

  // Keeps the call unanswered until `release`, so the screen can be checked while it is under way.
  const held = server.hold('DELETE /chats/:id/private/blocks/:uid');
  fireEvent.press(await findRow('Unblock: Bob'));
  await held.arrived;
  // One unblocking at a time: the other row is locked until the answer comes.
  expect(button('Unblock: Eve')).toBeDisabled();
  // Set before the release, so it is the reload after the unblocking that fails.
  server.refuse(BLOCKS, 500, 'server_error');
  held.release();
  await screen.findByText('Couldn’t load blocked request senders.');
  await waitFor(() => expect(said()).toBe('Request sender unblocked.'));
  // Bob goes because the unblocking itself succeeded, though the list couldn't be loaded again.
  // Eve's row stays and works.
  expect(screen.queryByRole('button', { name: 'Unblock: Bob' })).toBeNull();
  expect(button('Unblock: Eve')).toBeEnabled();

  // Unlike the 500 above, a 404 says that the chat can't be found, so the rows already loaded are
  // removed too. The next try gets the real list again.
  server.refuse(BLOCKS, 404, 'chat_not_found');
  press('Try again');
  await waitFor(() => expect(screen.queryByRole('button', { name: 'Unblock: Eve' })).toBeNull());
  press('Try again');
  await findRow('Unblock: Eve');
});

test.each([
  ['private-blocks', 'cid', 'Only eligible team members can review private chat requests.'],
  ['private-settings', 'cid', 'Only group owners can change these settings.'],
  ['private-requests', 'bob', 'No message requests'],
])('%s can’t be opened by %s where only the owner decides', async (name, user, words) => {
  // With `privateTo` set to coaches even the admin Cid is turned away, and the member Bob sees an
  // empty list.
  const group = aGroup({ privateTo: 'coaches' });
  await open(user, `/chat/${name}/${group}`);
  await screen.findByText(words);
});

describe('the settings of a group', () => {
  const toggle = (name: RegExp) => screen.getByRole('switch', { name });

  test('turning off private chats asks for confirmation, which stays open until that succeeds', async () => {
    const group = aGroup();
    const request = server.writeToTeam(group, 'bob', 'hello');
    await open('ann', `/chat/private-settings/${group}`);
    await waitFor(() => expect(toggle(/^Temporary/)).toBeChecked());
    fireEvent.press(toggle(/^Temporary/));
    await screen.findByText(
      'Open private chats will close, and pending requests will be cancelled.',
    );
    // The first press only asks; nothing is sent before the confirmation.
    expect(server.seen(SETTINGS)).toEqual([]);

    // After the refusal the switch still shows the server's state, and the same confirmation
    // button can be pressed again.
    server.refuse(SETTINGS, 403, 'owner_only');
    press('Turn off private chats');
    await screen.findByText('Only the community owner can do this.');
    expect(toggle(/^Temporary/)).toBeChecked();
    press('Turn off private chats');
    await waitFor(() => expect(toggle(/^Temporary/)).not.toBeChecked());
    // Confirming has cancelled Bob's waiting request on the server, as the warning said.
    expect(request.status).toBe('cancelled');
    expect(appStore().useStore.getState().chats[group]?.private_chat).toBeFalsy();

    // The switch is locked while a change is being saved, so the next choice waits until it is
    // free.
    await waitFor(() => expect(toggle(/^Temporary/)).toBeEnabled());
    const coachesOnly = () => screen.getByRole('radio', { name: /^Coaches only/ });
    fireEvent.press(coachesOnly());
    await waitFor(() => expect(coachesOnly()).toBeChecked());
    expect(server.chat(group).privateTo).toBe('coaches');
  });

  test('a group can create only one updates channel ever', async () => {
    const group = aGroup();
    await open('ann', `/chat/private-settings/${group}`);
    const confirm = async (name: string, outcome: string) => {
      fireEvent.press(await screen.findByRole('button', { name }));
      await screen.findByRole('button', { name: 'Cancel' });
      // The confirmation has a button with the same name as the one on the screen. Once Cancel is
      // there the confirmation is open, and its button is the last in the tree.
      fireEvent.press(screen.getAllByRole('button', { name }).at(-1)!);
      await waitFor(() => expect(said()).toBe(outcome));
    };
    await confirm('Create updates channel', 'Updates channel created.');
    // The server sets this id when the channel is created, so it can be read only now.
    const channel = server.chat(group).updatesChannel!;
    expect(appStore().useStore.getState().chats).toHaveProperty(channel);
    await confirm('Archive updates channel', 'Updates channel archived.');
    expect(appStore().useStore.getState().chats).not.toHaveProperty(channel);
    await screen.findByText('Updates channel archived.');

    // Opens the screen anew, where creating a channel is offered again. The server's refusal then
    // removes the button, since an archived channel still uses up the group's only one.
    goBack();
    goTo(`/chat/private-settings/${group}`);
    const refusal = 'This group’s updates channel was archived. You can’t create another one.';
    await confirm('Create updates channel', refusal);
    expect(screen.queryByRole('button', { name: 'Create updates channel' })).toBeNull();
  });
});
