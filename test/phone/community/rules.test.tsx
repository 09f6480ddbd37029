/*
 * Checks the screens where a group's rules are set, from permissions and filters to reactions,
 * join questions and signals, by running the app against a local server. A test builds a fresh
 * group with aGroup, signs in and opens a page with open, then works through control and press,
 * which wait for the element to appear. The object that aGroup returns is the server's own record,
 * so tests read results from it and edit it to play another admin. Many cases hold, refuse or lose
 * a request to check that edits survive and that the screen ends up agreeing with the server.
 */
import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { useToast } from '@/lib/toast';
import type { Chat } from '../../../server/world';
import { serverForAll } from '../../local-server';
import { said } from '../notices';
import { address, appStore, goTo, openApp, signIn, signOut } from '../whole-app';

/**
 * The placeholder matches whichever group a test uses, so one key serves for setting up faults and
 * for searching the log.
 */
const SETTINGS = 'PUT /chats/:id/settings';

const server = serverForAll();
afterEach(signOut);

/**
 * Gives every group an id of its own, since the server and its chats outlive a single test.
 */
let made = 0;
/** A group with its owner Ann, the admin Cid and the member Bob. */
function aGroup(change: Partial<Chat> = {}): Chat {
  made += 1;
  const id = `group${made}`;
  for (const chat of server.world.chats.values()) chat.members.clear(); // those of earlier tests
  // The spread comes last, so a test can replace the title as well as add other fields.
  const chat = server.chat(id, { title: 'Runners', ...change });
  server.join(id, 'ann', { role: 'owner' });
  server.join(id, 'cid', { role: 'admin' });
  server.join(id, 'bob');
  return chat;
}

/**
 * The named user needs a group before this runs, because the wait for a non-empty chatOrder would
 * otherwise time out.
 */
async function open(name: string, screenAddress: string): Promise<void> {
  openApp(server, '/chats');
  await signIn(server, name);
  await waitFor(() => expect(appStore().useStore.getState().chatOrder).not.toEqual([]));
  goTo(screenAddress);
}

const control = (role: 'switch' | 'radio' | 'button', name: string | RegExp) =>
  screen.findByRole(role, { name });
/**
 * Reads the state that the switch reports to assistive technology, which is what a user would be
 * told.
 */
const isOn = async (name: string | RegExp) =>
  (await control('switch', name)).props.accessibilityState.checked as boolean;
const press = async (role: 'switch' | 'radio' | 'button', name: string | RegExp) =>
  fireEvent.press(await control(role, name));

test('quick changes of several permissions all count, and a refused one is undone', async () => {
  const chat = aGroup();
  await open('ann', `/chat/permissions/${chat.id}`);
  // A refusal is used up by one request, so the others sent to this route can succeed.
  server.refuse(SETTINGS, 403, 'no_permission_edit_info');
  // Holding the request keeps its outcome unknown while the next switches are pressed, so the
  // changes overlap.
  const held = server.hold(SETTINGS);
  await press('switch', /^Send links/);
  await press('switch', /^Send media/);
  await press('switch', /^Send media/);
  await press('switch', /^Create polls/);
  held.release();
  await waitFor(() =>
    expect(chat.memberPerms).toEqual({
      text: true,
      media: false,
      invite: false,
      links: true,
      polls: false,
    }),
  );
  // The switches must settle on the values the server holds: polls off, media off and links on.
  await waitFor(async () => expect(await isOn(/^Create polls/)).toBe(false));
  expect(await isOn(/^Send media/)).toBe(false);
  expect(await isOn(/^Send links/)).toBe(true);
  await waitFor(() => expect(said()).toBeTruthy());
});

// Each row names the page to open, the request whose answer gets lost and the steps that cause it.
// The test body is shared, so a new settings screen can be covered by adding a row.
test.each<[string, { page: string; call: string; act: (chat: Chat) => Promise<unknown> }]>([
  [
    'a permission',
    { page: 'permissions', call: SETTINGS, act: () => press('switch', /^Hide members/) },
  ],
  [
    'the reactions',
    {
      page: 'reactions',
      call: SETTINGS,
      act: async () => {
        await press('radio', 'No reactions');
        await press('button', 'Save');
      },
    },
  ],
  [
    'the join questions',
    {
      page: 'join-form',
      call: 'PUT /chats/:id/join-form',
      act: async () => {
        fireEvent.changeText(await screen.findByLabelText('Community rules'), 'Be kind');
        await press('button', 'Save');
      },
    },
  ],
  [
    'the paid plans',
    {
      page: 'paid',
      call: 'PUT /chats/:id/paid',
      act: async () => {
        fireEvent.changeText(await screen.findByLabelText('Monthly subscription ($)'), '9');
        await press('button', 'Turn on paid subscriptions');
      },
    },
  ],
  [
    'the group type',
    {
      page: 'info',
      call: 'PATCH /chats/:id',
      act: async () => {
        await press('button', 'Edit');
        await press('button', /^Group type/);
        await press('radio', /^Invite only/);
      },
    },
  ],
])('saving %s succeeds even if the answer is lost', async (_, { page, call, act: change }) => {
  // The row's act function is renamed to change in the parameters, because act is already the
  // testing library's helper here.
  const chat = aGroup();
  server.world.features.payments = true;
  await open('ann', `/chat/${page}/${chat.id}`);
  const notices: unknown[] = [];
  // Collects the notices as they come, since an error that is quickly replaced would be missed by
  // looking at the last one.
  const stop = useToast.subscribe((now) => notices.push(now.notice?.text));
  // Clears the log after the page has opened, so the count below covers the change alone.
  server.calls.length = 0;
  server.loseAnswer(call);
  await change(chat);
  // Two requests are expected: the one whose answer was lost and its repeat.
  await waitFor(() => expect(server.seen(call)).toHaveLength(2));
  // Collecting goes on until the interim notice has gone. String turns a missing notice into text,
  // so the match also works when nothing is shown.
  await waitFor(() =>
    expect(String(useToast.getState().notice?.text)).not.toMatch(/We’re checking/),
  );
  stop();
  expect(notices.join()).not.toMatch(/No internet|went wrong/);
});

test('an admin who loses the right to edit permissions sees the switches disappear', async () => {
  const chat = aGroup();
  await open('cid', `/chat/permissions/${chat.id}`);
  await control('switch', /^Send links/);
  expect(screen.queryByText('Content protection')).toBeNull();
  // Editing the record doesn't tell the app, so the sync on the next line is what brings the loss
  // to the screen.
  chat.members.get('u_cid')!.perms = [];
  await act(() => appStore().sync(true));
  await waitFor(() => expect(screen.queryByRole('switch')).toBeNull());
});

test('turning on automatic deletion asks for confirmation, turning it off doesn’t', async () => {
  const chat = aGroup();
  await open('ann', `/chat/permissions/${chat.id}`);
  await press('radio', '1 week');
  await press('button', 'Turn on');
  // One week in seconds: 7 × 24 × 3600 = 604,800.
  await waitFor(() => expect(chat.autoDelete).toBe(604_800));
  await screen.findByText('Messages are deleted 1 week after they’re sent.');
  // Several radios on the page can be called Off, so the last one is taken. No confirmation is
  // pressed after it, and the setting must still change.
  fireEvent.press(screen.getAllByRole('radio', { name: 'Off' }).at(-1)!);
  await waitFor(() => expect(chat.autoDelete).toBe(0));
});

test('banned members that fail to load aren’t shown as none, and one can be unbanned', async () => {
  const chat = aGroup();
  chat.banned.add(server.user('eve').id);
  // The first load fails and the retry succeeds. In between, the page has to offer Try again and
  // not claim that nobody is banned.
  server.refuse('GET /chats/:id/banned', 500, 'server_error');
  await open('ann', `/chat/permissions/${chat.id}`);
  await press('button', 'Try again');
  await screen.findByText('Banned members (1)');
  await press('button', 'Unban: Eve');
  await screen.findByText('No banned members');
  await waitFor(() => expect(said()).toBe('Ban lifted. This member can join again.'));
});

test('blocked words are split as people type them, and entering some turns blocking on', async () => {
  const chat = aGroup();
  await open('ann', `/chat/filters/${chat.id}`);
  const field = await screen.findByLabelText('Blocked words');
  // A comma, an Arabic comma and line breaks separate entries, while the space inside free money
  // doesn't. Blank lines are dropped, and so is the single letter x, which leaves three words.
  fireEvent.changeText(field, 'casino, free money،قمار\n\n x \n');
  // The first save is refused to check that the typed text stays in the field, and the second
  // press then sends it.
  server.refuse('PUT /chats/:id/filters', 400, 'bad_name');
  await press('button', 'Save');
  // Save becoming enabled again marks the end of the refused attempt, so the second press isn't
  // made too early.
  await waitFor(async () => expect(await control('button', 'Save')).toBeEnabled());
  expect(field.props.value).toContain('casino');
  await press('button', 'Save');
  await waitFor(() => expect(address()).toBe('/chats'));
  // The test doesn't touch the mode, so block in the request comes from having entered words.
  expect(server.seen('PUT /chats/:id/filters').at(-1)?.body).toEqual({
    words: ['casino', 'free money', 'قمار'],
    words_mode: 'block',
    phones: 'off',
    emails: 'off',
    links: 'off',
    staff_exempt: true,
  });
});

test.each([
  ['filters', 'Blocked words', 'words'],
  ['join-form', 'Community rules', 'rules'],
] as const)(
  'text typed in %s while the rest is being saved stays there',
  async (name, label, field) => {
    const chat = aGroup();
    await open('ann', `/chat/${name}/${chat.id}`);
    const write = async (text: string) =>
      fireEvent.changeText(await screen.findByLabelText(label), text);
    const put = `PUT /chats/:id/${name}` as const;
    // String makes the two pages comparable: a list holding casino and the plain text casino both
    // become casino.
    const saved = () => String((server.seen(put).at(-1)!.body as Record<string, unknown>)[field]);
    const held = server.hold(put);
    await write('casino');
    await press('button', 'Save');
    // The new text is typed after the request has reached the server, so it can't be part of what
    // is being saved.
    await held.arrived;
    await write('poker');
    held.release();
    await waitFor(() => expect(said()).toBe('Saved, except what you’ve changed since'));
    expect(saved()).toBe('casino');
    await press('button', 'Save');
    await waitFor(() => expect(saved()).toBe('poker'));
    // The first save stays on the page because of the unsaved text, and the second one, with
    // nothing left over, leaves it.
    await waitFor(() => expect(address()).toBe('/chats'));
  },
);

test('a reaction that is switched off is off for the whole group', async () => {
  const chat = aGroup();
  await open('ann', `/chat/reactions/${chat.id}`);
  await press('radio', 'Selected reactions');
  await screen.findByText('Kelvor emoji');
  // Sends the wanted value directly, so the result doesn't depend on the switch's current state as
  // a press would.
  const turn = (name: string, isNowOn: boolean) =>
    fireEvent(screen.getAllByLabelText(name).at(-1)!, 'valueChange', isNowOn);
  // With these five off nothing is selected, and Save has to object at once, which is why the
  // notice is read without waiting.
  for (const name of ['Red heart', 'Thumbs up', 'Fire', 'Applause', 'Grin']) turn(name, false);
  await press('button', 'Save');
  expect(said()).toBe('Select at least one reaction');
  turn('Celebration', true);
  await press('button', 'Save');
  await waitFor(() => expect(said()).toBe('Saved'));
  expect(chat.reactions).toEqual({ mode: 'some', allowed: ['🎉'] });
});

test('saving reactions keeps what another admin has changed meanwhile', async () => {
  const chat = aGroup({ reactions: { mode: 'some', allowed: ['👍', '🔥'] } });
  await open('ann', `/chat/reactions/${chat.id}`);
  await screen.findByText('Kelvor emoji');
  // The page loaded thumbs up and fire, and the server now has thumbs up and celebration. Ann's
  // edit only removes thumbs up, so celebration remains. Saving her whole list would bring fire
  // back.
  chat.reactions = { mode: 'some', allowed: ['👍', '🎉'] };
  fireEvent(screen.getAllByLabelText('Thumbs up').at(-1)!, 'valueChange', false);
  await press('button', 'Save');
  await waitFor(() => expect(said()).toBe('Saved'));
  expect(chat.reactions).toEqual({ mode: 'some', allowed: ['🎉'] });

  server.loseAnswer(SETTINGS);
  server.calls.length = 0;
  fireEvent(screen.getAllByLabelText('Thumbs up').at(-1)!, 'valueChange', true);
  // Two holds, one per attempt, let the test step in between them. Releasing the first lets the
  // save through with its answer lost, and the arrival of the second shows that the retry has
  // begun.
  const [first, second] = [server.hold('GET /sync'), server.hold('GET /sync')]; // each try asks first
  await press('button', 'Save');
  first.release();
  await second.arrived;
  expect(chat.reactions.allowed).toEqual(['🎉', '👍']);
  // Another admin replaces the list before the retry. Adding thumbs up to thumbs up and fire
  // changes nothing, so the result equals their list, and celebration from the first attempt must
  // not return.
  chat.reactions = { mode: 'some', allowed: ['👍', '🔥'] };
  second.release();
  await waitFor(() => expect(server.seen(SETTINGS)).toHaveLength(2));
  expect(chat.reactions).toEqual({ mode: 'some', allowed: ['👍', '🔥'] });
});

test('empty join questions are dropped, and without any people join directly', async () => {
  const chat = aGroup({ joinForm: { questions: ['Why?'], rules: '', review: false } });
  await open('cid', `/chat/join-form/${chat.id}`);
  await press('button', 'Add a question');
  await press('button', 'Add a question');
  // One question plus two added makes three, and the button goes away at that number.
  expect(screen.queryByRole('button', { name: 'Add a question' })).toBeNull();
  // One added field is filled and the other stays empty. The saved list has just Why? and Who?, so
  // the blank one is dropped and the outer spaces are trimmed.
  fireEvent.changeText(screen.getAllByPlaceholderText('Another question')[1]!, ' Who? ');
  chat.joinForm.review = true; // by another admin
  await press('button', 'Save');
  const saved = { questions: ['Why?', 'Who?'], rules: '', review: true };
  await waitFor(() => expect(chat.joinForm).toEqual(saved));
  await waitFor(() => expect(address()).toBe('/chats'));

  goTo(`/chat/join-form/${chat.id}`);
  await press('button', 'Remove 1');
  // The questions move up after a removal, so the one that was second is now number 1.
  await press('button', 'Remove 1');
  await press('button', 'Save');
  await waitFor(() => expect(said()).toBe('Questions turned off. People can join directly'));
});

test('people can be removed quickly from the signal posters, and only members can be added', async () => {
  const chat = aGroup({ signals: true, signalsWho: 'list', signalPosters: ['u_ann', 'u_cid'] });
  await open('ann', `/chat/signals-settings/${chat.id}`);
  await press('button', 'Remove: Ann');
  // Pressed without waiting for the first removal to be saved. If this one started from the
  // original list, Ann would be put back.
  await press('button', 'Remove: Cid');
  await screen.findByText('You haven’t added anyone yet.');
  expect(chat.signalPosters).toEqual([]);

  const field = screen.getByPlaceholderText('@username');
  for (const [typed, left] of [
    ['@Nobody!', '@nobody'],
    ['@Bob_User', ''],
  ] as const) {
    fireEvent.changeText(field, typed);
    await press('button', 'Add');
    // Add becoming enabled again shows that the lookup has finished and the field has its final
    // value.
    await waitFor(async () => expect(await control('button', 'Add')).toBeEnabled());
    expect(field.props.value).toBe(left);
  }
  await waitFor(() => expect(said()).toBe('No member in this community has that username.'));
  expect(chat.signalPosters).toEqual(['u_bob']);
});

test('figures of signals have signs, and missing ones say so', async () => {
  const chat = aGroup({ signals: true });
  await open('bob', `/chat/signals/${chat.id}`);
  await screen.findByText('No signals resolved yet.');
  // getByText throws if the text is missing, so these plain calls are checks in themselves. A
  // group without signals shows zero with no sign and words in place of absent figures.
  screen.getByText('No data yet');
  screen.getByText('No signals posted yet.');
  screen.getByText('0.00%');
});
