/*
 * Covers the ways into a chat that the user isn't in yet: the preview of a community, invitations
 * and short links. Every test starts from an emptied world in which bob has only the chat 'home'.
 * Then open() starts the app on the chats, signs bob in, waits for the synced list and goes to the
 * page under test, so that there is a screen to go back to. Many tests change the world behind the
 * app's back, or hold an answer while the user moves on, and then compare the address and the
 * stack of screens.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { enter } from '../../../server/api/member';
import { requireAccounts } from '../../../server/api/verification';
import { type Chat, newMember } from '../../../server/world';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { address, appStore, goBack, goTo, openApp, screens, signIn, signOut } from '../whole-app';

AppState.currentState = 'active';

const PAGE = 'GET /chats/:id';
const JOIN = 'POST /chats/:id/join';

const server = serverForAll();
afterEach(signOut);
beforeEach(() => {
  server.world.chats.clear();
  server.calls.length = 0;
  server.join('home', 'bob');
});

const community = (change: Partial<Chat> = {}) =>
  server.chat('club', { title: 'Rowing club', kind: 'community', ...change });

/**
 * The chats named here must already have bob as a member, or the wait for the list runs out. It
 * makes sure that a later change on the server meets an app that already has its list.
 */
async function open(screenAddress = '/group/club', chats = ['home']) {
  openApp(server, '/chats');
  await signIn(server, 'bob');
  await waitFor(() =>
    expect(appStore().useStore.getState().chatOrder).toEqual(expect.arrayContaining(chats)),
  );
  goTo(screenAddress);
}

const press = async (name: string | RegExp) =>
  fireEvent.press(await screen.findByRole('button', { name }));
/**
 * Gives late effects time to happen before a test states that something did not. It waits inside
 * act, so that updates in the meantime are applied.
 */
const settled = () => act(() => new Promise((done) => setTimeout(done, 150)));

describe('the preview of a community', () => {
  test('opens the chat once when an admin approves the pending request', async () => {
    const chat = community({ visibility: 'request' });
    await open();
    await press('Request to join');
    await screen.findByText('Your request is waiting for admin approval.');
    // Changes the membership on the server directly, as an approval would.
    enter(server.world, chat, server.user('bob').id);
    await waitFor(() => expect(address()).toBe('/chat/club'));
    await waitFor(() => expect(said()).toBe('Your request was approved. Welcome!'));
    await settled();
    // The preview is gone from the stack, and the chat is there just once.
    expect(screens()).toEqual(['(tabs)', 'chat/[id]']);
  });

  test('allows a new request as soon as the last one was declined', async () => {
    const chat = community({ visibility: 'request' });
    await open();
    await press('Request to join');
    await screen.findByText('Your request is waiting for admin approval.');
    // Emptied before the event goes out, so that a page that reloads because of it finds no
    // request.
    chat.joinRequests.clear();
    server.world.hub.toAccount('u_bob', { type: 'declined' });
    await screen.findByRole('button', { name: 'Request to join' });
  });

  test('opens the chat of a member even if the chat list lacks it, and doesn’t come back', async () => {
    community();
    await open('/chats');
    // The list stays without the club however often the app syncs, although bob is about to become
    // a member.
    server.answerPage('GET /sync', { type: 'application/json', body: '{"chats":[]}', times: 99 });
    server.join('club', 'bob');
    goTo('/chat/club');
    await waitFor(() => expect(server.seen('GET /chats/:id/messages')).not.toEqual([]));
    await settled();
    expect(address()).toBe('/chat/club');
    // Preview and chat could send the user back and forth, with a page request each time. A small
    // limit on these requests shows that they don't.
    expect(server.seen(PAGE).filter(({ path }) => path === '/chats/club').length).toBeLessThan(3);
    server.liftFaults();
  });

  test('lets a member join again who was removed while the app was closed', async () => {
    // Bob joins before community() gives the chat its title; that call keeps the members, or the
    // wait for 'club' below would fail.
    server.join('club', 'bob');
    community();
    await open('/chats', ['home', 'club']);
    // The stored list: the server hasn't answered yet.
    const synced = server.hold('GET /sync');
    // Removed while the sync is held, so the app still takes bob for a member when it goes to the
    // preview. The released answer corrects that, and the button to join appears.
    server.chat('club').members.delete('u_bob');
    goTo('/group/club');
    await synced.arrived;
    synced.release();
    await press('Join');
    await waitFor(() => expect(address()).toBe('/chat/club'));
  });

  test.each([
    ['a ban', (chat: Chat) => chat.banned.add('u_bob'), 'You’re banned from this group'],
    [
      'a new rule of approval',
      (chat: Chat) => (chat.visibility = 'request'),
      'Your request is waiting for admin approval.',
    ],
    [
      'a restriction to subscribers',
      (chat: Chat) => (chat.accessMode = 'subscribers'),
      'This group is for course registrants.',
    ],
  ])('reports %s that came after it was opened', async (_change, happen, words) => {
    const chat = community();
    await open();
    // Found before the change, so the press comes from a page that still shows the old rules.
    const join = await screen.findByRole('button', { name: 'Join' });
    happen(chat);
    fireEvent.press(join);
    await screen.findByText(words);
    expect(screen.queryByRole('button', { name: 'Join' })).toBeNull();
  });

  // Each case pairs the page that must come first with the demand that leads there: questions to
  // answer, or accounts to verify.
  test.each([
    [
      '/join-form/club',
      (chat: Chat) => (chat.joinForm = { questions: ['Why?'], rules: '', review: false }),
    ],
    ['/verify?chat=club', () => requireAccounts(server.world, 'club', [])],
  ])('leads to %s first if needed, unless the user has left meanwhile', async (next, demand) => {
    // The community is created as the argument, so it exists even for the second demand, which
    // ignores what it is given.
    demand(community());
    await open();
    const held = server.hold(JOIN);
    await press('Join');
    await held.arrived;
    // First round: the answer that would lead on to the next page comes after the user has gone
    // back, and mustn't move them.
    goBack();
    held.release();
    await settled();
    expect(address()).toBe('/chats');

    goTo('/group/club');
    await press('Join');
    await waitFor(() => expect(address()).toBe(next));
    // Takes the demand back, as later tests use the same world. It runs after both cases, though
    // only the second needs it.
    requireAccounts(server.world, 'club', null);
  });

  test('for subscribers sends a note to the owner, and says what the user’s address lacks', async () => {
    community({ accessMode: 'subscribers' });
    await open();
    await screen.findByText('bob@kelvor.test');
    const note = screen.getByPlaceholderText('Message to the community owner (optional)');
    fireEvent.changeText(note, '  I paid in June ');
    await press('Request access');
    await screen.findByText('We found no registration for this course with your current email.');
    // One request in all, with the spaces around the note removed.
    expect(server.seen(JOIN).map(({ body }) => body)).toEqual([{ note: 'I paid in June' }]);

    await press('Did you register with another email?');
    // The example address in its placeholder tells that the email form is open. Cancelling it
    // leaves the user on the preview.
    await screen.findByPlaceholderText(/@/);
    await press('Cancel');
    expect(address()).toBe('/group/club');
  });

  test('requests nothing for an invalid id, and can retry after a failure', async () => {
    community();
    await open('/group/a.b');
    await screen.findByText('Chat unavailable');
    // The id with a dot is turned down within the app, before anything is asked of the server.
    expect(server.seen(PAGE)).toEqual([]);

    // Without a number of times the refusal is used up by the first load, so the retry gets
    // through.
    server.refuse(PAGE, 500, 'server_error');
    goTo('/group/club');
    await press('Try again');
    await screen.findByRole('button', { name: 'Join' });
  });
});

describe('invitations', () => {
  test('can be declined one by one, and accepting one opens its chat', async () => {
    const { id: ann } = server.user('ann');
    const chats = ['club', 'choir'];
    for (const id of chats) server.chat(id, { title: id, kind: 'community' });
    // Maps each chat to the person who invited bob to it.
    server.world.invitations.set('u_bob', new Map(chats.map((id) => [id, ann])));
    await open('/invites');
    await screen.findByText('choir');
    // Added after the list was loaded. It can appear only because declining one invitation loads
    // the list again.
    server.chat('chess', { title: 'chess', kind: 'community' });
    server.world.invitations.get('u_bob')!.set('chess', ann);
    await press('No, thanks: choir');
    await screen.findByText('chess'); // came meanwhile
    expect(screen.queryByText('choir')).toBeNull();
    await press('Join: club');
    await waitFor(() => expect(address()).toBe('/chat/club'));
    expect(appStore().useStore.getState().chatOrder).toContain('club');
    expect(screens()).toEqual(['(tabs)', 'chat/[id]']);
  });
});

test('invitations that were answered elsewhere cause no error', async () => {
  const { id: ann } = server.user('ann');
  const [club, choir] = ['club', 'choir'].map((id) => server.chat(id, { title: id }));
  // The world holds this very map, so the deletions below take effect on the server while the app
  // still shows both invitations.
  const waiting = new Map([club!, choir!].map(({ id }) => [id, ann]));
  server.world.invitations.set('u_bob', waiting);
  await open('/invites');
  await screen.findByText('choir');
  waiting.delete('club');
  // Bob is in the club already and the invitation is gone, yet joining from the outdated row must
  // simply open the chat.
  club!.members.set('u_bob', newMember('u_bob', 'member', 0));
  await press('Join: club');
  await waitFor(() => expect(address()).toBe('/chat/club'));

  goTo('/invites');
  const decline = await screen.findByRole('button', { name: 'No, thanks: choir' });
  // Declining what no longer exists just removes the row, without a notice.
  waiting.clear();
  fireEvent.press(decline);
  await waitFor(() => expect(screen.queryByText('choir')).toBeNull());
  expect(said()).toBeUndefined();
});

describe('a short link', () => {
  const RESOLVE = 'GET /resolve';

  test('is replaced by the page that it names', async () => {
    community({ handle: 'rowing' });
    await open('/link/c/@rowing');
    await waitFor(() => expect(address()).toBe('/group/club'));
    // The link's own screen is replaced, so going back doesn't resolve it again.
    expect(screens()).toEqual(['(tabs)', 'group/[id]']);
  });

  test('of a mention opens the person with the chat’s id', async () => {
    server.user('ann');
    // The link carries a username and the page an id: ann_user becomes u_ann, and chat becomes
    // chatId.
    await open('/link/u/ann_user?chat=home');
    await waitFor(() => expect(address()).toBe('/user/u_ann?chatId=home'));
  });

  test('that names nothing leads to the chats, and one without an answer can be retried', async () => {
    community({ handle: 'rowing' });
    // Starts on the preview, so that ending up on the chats is the work of the failed link.
    await open('/group/club');
    await screen.findByRole('button', { name: 'Join' });
    goTo('/link/u/nobody');
    await waitFor(() => expect(said()).toMatch(/^(We couldn’t find|No user)/));
    await waitFor(() => expect(address()).toBe('/chats'));

    server.refuse(RESOLVE, 500, 'server_error');
    goTo('/link/c/rowing');
    await press('Try again');
    await waitFor(() => expect(address()).toBe('/group/club'));
  });

  test('does nothing after the user has left it', async () => {
    await open('/chats');
    const held = server.hold(RESOLVE);
    // A link that would show a notice, as the test above proves, so the silence after going back
    // means something.
    goTo('/link/u/nobody');
    await held.arrived;
    goBack();
    held.release();
    await settled();
    expect(said()).toBeUndefined();
    expect(address()).toBe('/chats');
  });
});
