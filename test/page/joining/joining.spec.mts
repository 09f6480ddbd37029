/*
 * Drives the ways into a chat through the page: invitation links under `/i/`, the `/join/`
 * address, a form with questions, and a payment made with another address. Each test sets up chats
 * and members on `server`, opens an address and then acts as a user would. A failure or delay is
 * started before the click it should hit, and ended through what the call gave back, so the same
 * page can carry on. The first test starts signed out; the others share the user `ann`.
 */
import type { Page } from '@playwright/test';
import { addInvite } from '../../../server/api/joining';
import { expect, test } from '../app.mts';
import { button, en, field, POST, write } from '../conversation.mts';

/**
 * One string serves both to refuse the call and to find it in `server.seen`, so the two can't
 * differ.
 */
const JOIN = 'POST /chats/:id/join';
const row = (page: Page, id: string) => page.locator(`#row-${id}`);

/**
 * The keys go to whatever has the focus, so the field must have it before typing starts. No Enter
 * follows: the last digit has to be enough to go on.
 */
async function signInByCode(page: Page) {
  await expect(page.getByLabel(en['emailAccounts.codeLabel'])).toBeFocused();
  await page.keyboard.type('123456');
}

test('an invitation is kept for a new user through sign-in, profile and a restart', async ({
  page,
  server,
  open,
}) => {
  server.join('club', 'bob', { role: 'owner' });
  server.chat('club', { title: 'Harbour Club', visibility: 'private' });
  await open(`/i/${server.invite('club')}`);
  await expect(button(page, en['welcome.continueWithEmailWelcome'])).toBeVisible();
  // This time the invitation's address isn't given, so the club that appears after the profile can
  // only come from what the visit before has left behind.
  await open();
  await button(page, en['welcome.continueWithEmailWelcome']).click();
  await expect(page.getByLabel(en['email.whatsYourEmailAddressEmail'])).toBeFocused();
  await page.keyboard.type('somebody@kelvor.test\n');
  await signInByCode(page);
  await expect(page.getByLabel(en['profile.yourNameProfile'])).toBeFocused();
  await page.keyboard.type('Somebody\n');
  await page.getByLabel(en['settings.username']).fill('somebody_new');
  await button(page, en['profile.getStartedProfile']).click();

  // Signing up doesn't join by itself: the user is brought to the invitation and still has to
  // press the button.
  await expect(page.getByRole('heading', { name: 'Harbour Club' })).toBeVisible();
  await button(page, en['explore.joinExplore']).click();
  await page.waitForURL('**/chat/club');
  await expect(field(page)).toBeVisible();
  await button(page, en['common.back']).click();
  await page.waitForURL('**/chats');
  await expect(row(page, 'club')).toBeVisible();
});

test.describe('signed in', () => {
  test.use({ user: 'ann' });

  test('offline, an invitation offers a retry and isn’t called invalid', async ({
    page,
    server,
    open,
  }) => {
    server.join('club', 'bob', { role: 'owner' });
    server.chat('club', { title: 'Harbour Club' });
    // With `Infinity` the loss lasts until `lift()`, however often the page asks.
    const lift = server.loseRequest('GET /invites/:token', Infinity);
    await open(`/i/${server.invite('club', { needsApproval: true })}`);
    const again = button(page, en['common.tryAgain']);
    await expect(again).toBeVisible();
    // A text that hasn't appeared yet also counts as hidden, so this check means something only
    // after the retry button is there.
    await expect(page.getByText(en['i.invalidLinkToken'])).toBeHidden();
    lift();
    await again.click();
    await button(page, en['academy.requestToJoinHandle']).click();
    await expect(page.getByText(en['i.yourRequestWasSentToTheAdminsToken'])).toBeVisible();
  });

  test('people who can’t join see the reason on each page for joining', async ({
    page,
    server,
    open,
  }) => {
    server.chat('club', { title: 'Harbour Club' }).banned.add(server.user('ann').id);
    const banned = page.getByText(en['academy.youreBannedFromThisGroupHandle']);
    await open('/join/club');
    await expect(banned).toBeVisible();
    // Here the ban shows only after a click on the button, whereas `/join/club` tells it at once.
    await open(`/i/${server.invite('club')}`);
    await button(page, en['explore.joinExplore']).click();
    await expect(banned).toBeVisible();
    await open(`/i/${server.invite('club', { revoked: true })}`);
    await expect(page.getByText(en['i.thisLinkWasRevokedToken'])).toBeVisible();
    await open('/i/unheard_of');
    await expect(page.getByText(en['i.invalidLinkToken'])).toBeVisible();
    // The address becomes `/i/..%2Fchats`, so the token is a single part that contains a slash.
    // Put into a request's path without encoding, it would lead to `/chats`; it has to end as an
    // invalid link instead.
    await open(`/i/${encodeURIComponent('../chats')}`);
    await expect(page.getByText(en['i.invalidLinkToken'])).toBeVisible();
  });

  test('a link that was revoked meanwhile no longer offers to join', async ({
    page,
    server,
    open,
  }) => {
    server.join('club', 'bob', { role: 'owner' });
    // The test needs the invitation itself and not just its token, because it changes `revoked`
    // while the page is already open.
    const link = addInvite(server.world, 'club');
    await open(`/i/${link.token}`);
    const join = button(page, en['explore.joinExplore']);
    await expect(join).toBeVisible();
    link.revoked = true;
    await join.click();
    await expect(join).toHaveCount(0);
    await expect(page.getByText(en['i.thisLinkWasRevokedToken']).first()).toBeVisible();
  });

  test('a user who paid with another address can switch accounts and join', async ({
    page,
    server,
    open,
  }) => {
    server.join('lobby', 'ann');
    server.join('course', 'bob', { role: 'owner' });
    server.chat('course', { title: 'Sailing', visibility: 'private', paid: true });
    server.user('carl');
    const payment = server.pay('course', 'carl@kelvor.test');
    await open('/chat/lobby');
    // The message has to remain unsent, since the warning about signing out below depends on it.
    server.refuse(POST, 500, 'server_error', { times: Infinity });
    await write(page, 'not sent yet');
    await expect.poll(() => server.log.length).toBeGreaterThan(0); // so it is on the disk

    await open(`/join/course?s=${payment}`);
    await expect(
      page.getByText(/You paid using .*carl@kelvor.test.*ann@kelvor.test/),
    ).toBeVisible();
    const change = button(page, en['join.signInWithYourSubscriptionEmailId']);
    await change.click();
    await expect(page.getByText(en['settings.signOutLosesUnsent'])).toBeVisible();
    // Cancelling must leave the user signed in on the same page, from where the second click asks
    // again.
    await button(page, en['common.cancel']).click();
    await expect(page.getByText(en['settings.signOutLosesUnsent'])).toBeHidden();
    await change.click();
    await button(page, en['settings.signOut']).click();
    await signInByCode(page); // the address that has paid gets a code
    await page.waitForURL('**/chat/course');
    await expect(field(page)).toBeVisible();
    await button(page, en['common.back']).click();
    await expect(row(page, 'course')).toBeVisible();
  });

  test('a community asks its questions, and answers survive a failure', async ({
    page,
    server,
    open,
  }) => {
    server.join('club', 'bob', { role: 'owner' });
    const joinForm = { questions: ['Why?', 'Since when?'], rules: 'Be kind.', review: true };
    server.chat('club', { title: 'Harbour Club', joinForm });
    await open('/join/club');
    await page.waitForURL('**/join-form/club');
    const send = button(page, en['joinform.sendRequestId']);
    await page.getByLabel('Why?').fill(' For the sea ');
    // Three spaces don't count as an answer. The rules are accepted next, so this blank is all
    // that still keeps the button disabled.
    await page.getByLabel('Since when?').fill('   ');
    await page.getByRole('switch').click();
    await expect(send).toBeDisabled();
    await page.getByLabel('Since when?').fill('Today');

    // The call fails, and the answers stay.
    const lift = server.refuse(JOIN, 500, 'server_error', { times: Infinity });
    await send.click();
    await expect(page.getByText(en['api.somethingWentWrongTryAgain'])).toBeVisible();
    lift();
    // The field keeps the spaces around the answer as they were typed; they are missing only in
    // the request that is checked below.
    await expect(page.getByLabel('Why?')).toHaveValue(' For the sea ');
    await send.click();
    await expect(
      page.getByText(en['joinform.yourAnswersWereSubmittedWellLetYouKnow']),
    ).toBeVisible();
    await page.waitForURL('**/chats');
    // The latest request is the one that went through after `lift()`.
    expect(server.seen(JOIN).at(-1)?.body).toEqual({
      answers: ['For the sea', 'Today'],
      accept_rules: true,
    });
  });

  test('a user who leaves while joining isn’t moved and gets no notice', async ({
    page,
    server,
    open,
  }) => {
    server.join('club', 'bob', { role: 'owner' });
    server.chat('club', { title: 'Harbour Club' });
    await open(`/i/${server.invite('club')}`);
    // The hold has to be in place before the click. Waiting for `arrived` then makes sure that the
    // user leaves while the request is under way, neither before it nor after its answer.
    const held = server.hold('POST /invites/:token/redeem');
    await button(page, en['explore.joinExplore']).click();
    await held.arrived;
    await button(page, en['common.back']).click();
    await page.waitForURL('**/chats');
    held.release();
    await expect(row(page, 'club')).toBeVisible(); // still joined
    // The row shows that the answer has been handled, so a move to `/chat/club` would be noticed
    // here; the `$` rules out longer addresses.
    expect(page.url()).toMatch(/\/chats$/);
  });
});
