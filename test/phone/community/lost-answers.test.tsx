/*
 * Checks what the app tells a user when the connection breaks during a change, or when somebody
 * else was faster. The server can lose an answer, so the change is made but the app doesn't hear
 * of it, or lose a request, so nothing is made. The app then repeats the call or looks up the
 * state, and has to report what really holds. Most tests follow one path: set up the server, visit
 * the page, arrange the loss, act, and read the notice or the page.
 */
import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { addLesson, askAboutLesson } from '../../../server/api/course';
import { sendScheduled } from '../../../server/api/scheduled';
import { cooldownsOf, noteEvent } from '../../../server/api/security';
import { serverForAll } from '../../local-server';
import { lastNotice, said, untilSaid } from '../notices';
import { address, findRow, goBack, signOut, visit } from '../whole-app';

const server = serverForAll();
afterEach(signOut);

/**
 * The notice shown while the app finds out what became of a call. Tests that change the server
 * during this look-up wait for it first.
 */
const CHECKING = /^No answer yet/;

/**
 * Presses one after the other, waiting for each to appear, so a later name may belong to something
 * that the press before it opens.
 */
const press = async (...names: (string | RegExp)[]) => {
  for (const name of names) fireEvent.press(await findRow(name));
};
const says = (text: string | RegExp) => screen.findByText(text);

/**
 * Can be called repeatedly: later calls give the same chat, so a message scheduled through one is
 * found through another.
 */
const runners = () => server.chat('runners', { kind: 'group', title: 'Runners' });

/**
 * Due in 1e7 ms, almost three hours ahead, so it doesn't fall due by itself during a test.
 */
const schedule = () =>
  runners().scheduled.set('s1', {
    id: 's1',
    sender: 'u_ann',
    text: 'later',
    hidden: false,
    replyTo: null,
    sendAt: Date.now() + 1e7,
  });

/** A lesson of a course that ann runs. */
const teach = () => {
  server.join('school', 'ann', { role: 'owner' });
  const chat = server.chat('school', { kind: 'community', title: 'Sailing', course: true });
  return addLesson(server.world, chat, { title: 'Knots' });
};

/**
 * One change whose answer gets lost, with what is needed to make it and to see that it counts as
 * done.
 */
interface Case {
  page: string;
  /** Sets up what ann acts on. */
  prepare: () => unknown;
  /**
   * Method and path as the server's routes are written here. The same string picks the answer to
   * lose and counts the requests seen, so both speak of the same call.
   */
  call: string;
  act: () => Promise<unknown>;
  shows: () => Promise<unknown>;
  /** The call can be repeated, and is. */
  isRepeated?: true;
}

test.each<[string, Case]>([
  [
    'an accepted invitation',
    {
      page: '/invites',
      prepare: () => {
        server.join('club', 'bob', { role: 'owner' });
        server.chat('club', { title: 'Harbour Club' });
        // Kept by invited account, then by chat, with the inviter as the value: bob invites ann to
        // the club.
        server.world.invitations.set('u_ann', new Map([['club', 'u_bob']]));
      },
      call: 'POST /me/invites/club',
      act: () => press('Join: Harbour Club'),
      shows: async () => {
        await waitFor(() => expect(address()).toBe('/chat/club'));
        expect(said()).toBe('It went through after all');
      },
    },
  ],
  [
    'an approved applicant',
    {
      page: '/chat/info/runners',
      prepare: () => {
        server.user('cid');
        runners().joinRequests.set('u_cid', { at: 1 });
      },
      call: 'POST /chats/runners/requests/:rid',
      act: () => press('Edit', 'Approve: Cid'),
      shows: () => says(/^.?Cid.? was added to the group/),
    },
  ],
  [
    'a new updates channel',
    {
      page: '/chat/private-settings/runners',
      prepare: () => undefined,
      call: 'POST /chats/runners/updates-channel',
      act: async () => {
        await press('Create updates channel');
        // The page and its dialog each have a button of this name. Waiting for the dialog's text
        // ensures that `at(-1)` takes the dialog's button; earlier it would press the one on the
        // page again.
        await screen.findByText(/will automatically join/);
        fireEvent.press(screen.getAllByRole('button', { name: 'Create updates channel' }).at(-1)!);
      },
      shows: () => says('Updates channel created.'),
      isRepeated: true,
    },
  ],
  [
    'an archived channel',
    {
      page: '/chat/private-settings/runners',
      prepare: () => {
        // The link is set on both sides, the group naming its channel and the channel its parent,
        // and ann owns both.
        runners().updatesChannel = server.chat('news', { parent: 'runners' }).id;
        server.join('news', 'ann', { role: 'owner' });
      },
      call: 'DELETE /chats/runners/updates-channel',
      act: async () => {
        await press('Archive updates channel');
        await screen.findByText(/can’t/);
        fireEvent.press(screen.getAllByRole('button', { name: 'Archive updates channel' }).at(-1)!);
      },
      shows: () => says('Updates channel archived.'),
    },
  ],
  [
    'a scheduled message that was sent at once',
    {
      page: '/chat/scheduled/runners',
      prepare: schedule,
      call: 'POST /chats/runners/scheduled/:sid/send',
      act: () => press('Send now'),
      shows: () => says('No scheduled messages'),
    },
  ],
  [
    'a removed email address',
    {
      page: '/settings/emails',
      prepare: () => server.user('ann', { moreEmails: ['ann@old.example'] }),
      call: 'POST /me/emails/remove',
      act: async () => {
        await press('Remove email: ann@old.example');
        await screen.findByText('Removing this email leaves your group memberships unchanged.');
        fireEvent.press(screen.getAllByRole('button', { name: 'Remove email' }).at(-1)!);
      },
      shows: () => says('Additional addresses (0/5)'),
    },
  ],
  [
    'a cancelled scheduled message',
    {
      page: '/chat/scheduled/runners',
      prepare: schedule,
      call: 'DELETE /chats/runners/scheduled/:sid',
      act: async () => {
        await press('Cancel');
        await screen.findByText('Cancel this message?');
        fireEvent.press(screen.getAllByRole('button', { name: 'Cancel' }).at(-1)!);
      },
      shows: () => says('No scheduled messages'),
      isRepeated: true,
    },
  ],
  [
    'a deleted lesson',
    {
      page: '/course/manage/school',
      prepare: () => teach(),
      call: 'DELETE /lessons/:id',
      act: () => press('Delete: Knots', 'Delete'),
      shows: () => says(/^Add your first lesson/),
      isRepeated: true,
    },
  ],
  [
    'an answered question',
    {
      page: '/course/questions/school',
      prepare: () => {
        const asked = { account: 'u_bob', t: 0, body: 'Which rope?', askBot: false };
        askAboutLesson(server.world, server.chat('school'), teach(), asked);
      },
      call: 'POST /questions/:id/answered',
      act: () => press('Answered'),
      shows: () => says('No questions awaiting a reply'),
      isRepeated: true,
    },
  ],
  [
    'a signed-out device',
    {
      page: '/settings/sessions',
      // A second session of ann's, the one to be signed out. Once it is gone, no 'Sign out' is
      // left on the page.
      prepare: () => server.signIn('ann', 'desktop'),
      call: 'DELETE /sessions/:id',
      act: () => press(/^Sign out: /),
      shows: () => waitFor(() => expect(screen.queryByText('Sign out')).toBeNull()),
      isRepeated: true,
    },
  ],
])('%s counts as done when the answer is lost', async (_what, { page, prepare, ...rest }) => {
  server.join('runners', 'ann', { role: 'owner' });
  // Comes before the visit, so that the page loads with it in place. The loss is arranged only
  // after the visit, just before the act.
  prepare();
  await visit(server, 'ann', page);
  server.loseAnswer(rest.call);
  await rest.act();
  await rest.shows();
  // A call that is safe to repeat reaches the server twice, the second time for the answer. Any
  // other must arrive once, since a second one might act again, and its outcome is looked up
  // instead.
  expect(server.seen(rest.call)).toHaveLength(rest.isRepeated ? 2 : 1);
  // There may be no notice at all, where the page itself shows the result. Only an error is ruled
  // out.
  expect(lastNotice()?.kind).not.toBe('err');
});

test.each([
  ['sends', 'Send now', undefined],
  ['cancels', 'Cancel', 'Cancel this message?'],
])(
  'a user who %s a scheduled message that was already sent is told so',
  async (_, name, question) => {
    server.join('runners', 'ann', { role: 'owner' });
    schedule();
    await visit(server, 'ann', '/chat/scheduled/runners');
    // Found before the server sends the message, so the press comes from a page that still shows
    // it as waiting.
    const deed = await findRow(name);
    sendScheduled(server.world, runners(), 's1');
    fireEvent.press(deed);
    if (question) {
      await screen.findByText(question);
      fireEvent.press(screen.getAllByRole('button', { name }).at(-1)!);
    }
    await says('This message has already been sent or canceled.');
    await says('No scheduled messages');
  },
);

test('a message that is sent while it is being cancelled isn’t reported as cancelled', async () => {
  server.join('runners', 'ann', { role: 'owner' });
  schedule();
  await visit(server, 'ann', '/chat/scheduled/runners');
  // The request is lost here, not the answer: the message is still scheduled when the look-up
  // begins.
  server.loseRequest('DELETE /chats/runners/scheduled/:sid');
  // Begins to watch before the press, so that the notice can't come and go unseen.
  const isChecked = untilSaid(CHECKING);
  await press('Cancel');
  await screen.findByText('Cancel this message?');
  fireEvent.press(screen.getAllByRole('button', { name: 'Cancel' }).at(-1)!);
  await isChecked;
  // Now the message is missing from the schedule, just as after a cancellation. The app must tell
  // the two apart, and the chat's last text proves that it was sent.
  sendScheduled(server.world, runners(), 's1');
  await says('This message has already been sent or canceled.');
  expect(server.textsIn('runners').at(-1)).toBe('later');
});

test('a channel that another admin has archived counts as archived', async () => {
  server.join('runners', 'ann', { role: 'owner' });
  runners().updatesChannel = server.chat('news', { parent: 'runners' }).id;
  server.join('news', 'ann', { role: 'owner' });
  await visit(server, 'ann', '/chat/private-settings/runners');
  await press('Archive updates channel');
  await screen.findByText(/can’t/);
  // The other admin's work, done while ann's dialog is open. The result is the one she wanted, so
  // it is reported as her success.
  runners().updatesChannel = null;
  fireEvent.press(screen.getAllByRole('button', { name: 'Archive updates channel' }).at(-1)!);
  await says('Updates channel archived.');
});

test('an account that a colleague has unlocked is reported as already unlocked', async () => {
  server.user('ann', { platformAdmin: true });
  server.join('school', 'bob');
  const cooldowns = cooldownsOf(server.world);
  cooldowns.set('u_bob', Date.now() + 1e7);
  noteEvent(server.world, server.chat('school'), 'u_bob', { kind: 'switch', from: 'A', to: 'B' });
  await visit(server, 'ann', '/chat/security/__platform__');
  await press('Lift device cooldown: Bob');
  await screen.findByText('Bob', { exact: true });
  // Lifted by the colleague between the opening of the dialog and its confirmation, so ann's call
  // finds nothing left to unlock.
  cooldowns.clear();
  fireEvent.press(screen.getAllByRole('button', { name: 'Lift device cooldown' }).at(-1)!);
  await says('Already unlocked.');
  await waitFor(() => expect(screen.queryByText('Lift device cooldown')).toBeNull());
});

test('a key whose answer was lost is reported as useless, and can be revoked', async () => {
  server.join('runners', 'ann', { role: 'owner' });
  server.world.features.integrations_external = true;
  await visit(server, 'ann', '/chat/access/runners');
  // The key is created, but the answer that would have brought it is gone. What remains for ann is
  // to revoke it.
  server.loseAnswer('POST /chats/runners/api-keys');
  await press('Create a key');
  await says(/^The connection broke before the key could be shown/);
  await press('OK', 'Revoke key');
});

test('a setting whose answer was lost shows the server’s value as soon as that can be loaded', async () => {
  server.join('school', 'ann', { role: 'owner' });
  server.chat('school', { kind: 'community', title: 'Sailing', course: true });
  server.world.features.device_enforcement = true;
  server.world.deviceControls.limits = true;
  await visit(server, 'ann', '/chat/devices/school');
  const tracking = () => screen.getByRole('switch', { name: /^Turn on tracking/ });
  // The value before the press. The test expects its opposite later, and so doesn't depend on
  // which way the switch starts.
  const { checked } = (await screen.findByRole('switch', { name: /^Turn on tracking/ })).props
    .accessibilityState;
  server.loseAnswer('PUT /chats/school/device-watch');
  // Set up only after the page has opened, so it strikes a load that follows the change. The
  // switch must reach the server's value all the same.
  server.refuse('GET /chats/school/device-events', 502, 'bad_gateway');
  fireEvent.press(tracking());
  await says('It went through after all');
  await waitFor(() => expect(server.seen('GET /chats/school/device-events')).toHaveLength(2));
  await waitFor(() => expect(tracking().props.accessibilityState.checked).toBe(!checked));
  expect(said()).toBe('It went through after all'); // no notice of the failed load after it
});

// `otherwise` is what a colleague does during the look-up. It takes the place of `shows`, as the
// outcome is no longer the user's own.
test.each<[string, Pick<Case, 'page' | 'prepare' | 'call' | 'act'> & { otherwise: () => unknown }]>(
  [
    [
      'an applicant',
      {
        page: '/chat/info/runners',
        prepare: () => {
          server.user('dan');
          runners().joinRequests.set('u_dan', { at: 1 });
        },
        call: 'POST /chats/runners/requests/:rid',
        act: () => press('Edit', 'Approve: Dan'),
        // The request disappears but Dan doesn't become a member, so a missing request alone
        // doesn't prove that ann's approval worked.
        otherwise: () => runners().joinRequests.delete('u_dan'),
      },
    ],
    [
      'a scheduled message',
      {
        page: '/chat/scheduled/runners',
        prepare: schedule,
        call: 'POST /chats/runners/scheduled/:sid/send',
        act: () => press('Send now'),
        // Removed without being sent: the chat has no such message, so 'Send now' can't be
        // reported as done.
        otherwise: () => runners().scheduled.delete('s1'),
      },
    ],
  ],
)(
  'a colleague’s different decision about %s is reported instead of the user’s own',
  async (_what, given) => {
    server.join('runners', 'ann', { role: 'owner' });
    given.prepare();
    await visit(server, 'ann', given.page);
    // Ann's request never arrives, which leaves the colleague's decision as the only one the
    // server knows.
    server.loseRequest(given.call);
    const isChecked = untilSaid(CHECKING);
    await given.act();
    await isChecked;
    given.otherwise();
    await waitFor(() => expect(said()).toMatch(/by somebody else|sent or canceled/));
    // Somebody else's decision is news, not a failure, so the notice isn't an error.
    expect(lastNotice()?.kind).toBe('ok');
  },
);

test('a user who leaves during the look-up gets the result', async () => {
  server.join('runners', 'ann', { role: 'owner' });
  runners().joinRequests.set(server.user('cid').id, { at: 1 });
  await visit(server, 'ann', '/chat/info/runners');
  server.loseAnswer('POST /chats/runners/requests/:rid');
  const isChecked = untilSaid(CHECKING);
  await press('Edit', 'Approve: Cid');
  await isChecked;
  // Leaves the page while the look-up is still running. The result has to be announced even though
  // the page that started the call has been left.
  goBack();
  await waitFor(() => expect(said()).toMatch(/^It went through/));
});
