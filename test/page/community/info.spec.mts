/*
 * Drives the information page of one community in a browser while the test changes the server's
 * data directly, then compares what the page shows with what the server holds. Before each test
 * bob becomes the owner of the group, while ann, who is signed in, stays outside. A test that
 * needs her as a member, admin or owner therefore has to join her before it opens the page.
 * Refusals, held calls and lost answers are set up before the click that is meant to meet them.
 */
import { expect, loseOneAnswer, test } from '../app.mts';

const GROUP = 'runners';
const INFO = `/chat/info/${GROUP}`;

test.use({ user: 'ann' });

test.beforeEach(({ server }) => {
  server.chat(GROUP, { title: 'Runners', kind: 'group', about: 'Sundays at seven' });
  server.join(GROUP, 'bob', { role: 'owner' });
});

test('an admin who loses the right to edit sees the form disappear, and finds it unchanged when the right returns', async ({
  page,
  server,
  open,
}) => {
  const rights = ['edit_info', 'approve'] as const;
  server.join(GROUP, 'ann', { role: 'admin', perms: [...rights] });
  await open(INFO);
  await page.getByRole('button', { name: 'Edit' }).click();
  const name = page.getByRole('textbox', { name: 'Community name' });
  await name.fill('Morning Runners');

  // Joining again changes ann's permissions while her form is open with unsaved text. Without
  // edit_info the field and the Save button must go, but approve still entitles her to the Edit
  // page, so its heading stays.
  server.join(GROUP, 'ann', { perms: ['approve'] });
  await expect(name).toBeHidden();
  await expect(page.getByRole('button', { name: 'Save' })).toBeHidden();
  await expect(page.getByRole('heading', { name: 'Edit' })).toBeVisible();
  // With no role and no permissions left, the Edit page itself must give way to the plain
  // information view.
  server.join(GROUP, 'ann', { role: 'member', perms: [] });
  await expect(page.getByRole('heading', { name: 'Group information' })).toBeVisible();

  server.chat(GROUP, { about: 'Sundays at eight' }); // written by another admin meanwhile
  server.join(GROUP, 'ann', { role: 'admin', perms: [...rights] });
  // The server still holds the title Runners here, so this value can only be the draft that ann
  // typed before she lost her rights.
  await expect(name).toHaveValue('Morning Runners');
  // The first save gets a 400. The draft must outlive that error so that the next press of Save
  // can send it again.
  server.refuse(`PATCH /chats/${GROUP}`, 400, 'refused');
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect(name).toHaveValue('Morning Runners');
  server.chat(GROUP, { about: 'Sundays at nine' }); // changed once more, without an event
  // Another change to the description accompanies the save whose answer is lost, so a repeated
  // save that wrote its old text would undo it.
  const writeMeanwhile = () => server.chat(GROUP, { about: 'Sundays at ten' });
  await loseOneAnswer(page, `**/chats/${GROUP}`, writeMeanwhile);
  await page.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByRole('heading', { name: 'Morning Runners' })).toBeVisible();
  // Index 0 is the refused save and index 1 the next one. Ann never typed a description, so
  // "Sundays at nine" shows that the untouched field was read anew from the server before sending.
  expect(server.seen(`PATCH /chats/${GROUP}`)[1]?.body).toMatchObject({ about: 'Sundays at nine' });
  // Ann's title and the other admin's last description must both survive. If "nine" had been
  // written after "ten", it would show here.
  expect(server.chat(GROUP)).toMatchObject({ title: 'Morning Runners', about: 'Sundays at ten' });
});

test('a very long name leaves the rest of its page visible', async ({ page, server, open }) => {
  // 18 characters times 300 make a name of 5,400 characters. Ann, bob and the group all get it,
  // because the three addresses below show a different one of them each.
  const name = 'Featherstonehaugh '.repeat(300);
  server.user('ann', { name });
  server.user('bob', { name });
  server.chat(GROUP, { title: name });
  server.join(GROUP, 'ann');
  for (const [address, below] of [
    [INFO, 'Mute'],
    ['/user/u_bob', 'Block'],
    ['/profile', 'Edit profile'],
  ] as const) {
    await open(address);
    // Nothing is scrolled before this check, so a name that took up its full height would push the
    // button off the screen and fail the test.
    await expect(page.getByRole('button', { name: below, exact: true })).toBeInViewport();
  }
});

test('a join request whose decision failed is shown again', async ({ page, server, open }) => {
  server.join(GROUP, 'ann', { role: 'admin', perms: ['approve'] });
  for (const name of ['cid', 'eve', 'fay']) {
    // The requests are keyed by account id, which is u_ and the name, as in the u_cid and u_eve of
    // the calls below.
    server.chat(GROUP).joinRequests.set(server.user(name).id, { at: 1, note: `I am ${name}` });
  }
  await open(INFO);
  await page.getByRole('button', { name: 'Edit' }).click();
  await expect(page.getByText('Join requests (3)')).toBeVisible();
  const decision = (what: string, name: string) =>
    page.getByRole('button', { name: `${what}: ${name}` });

  // Cid's approval is kept waiting while Eve's rejection fails, so the page has to handle the
  // failure of one decision with another still undecided.
  const held = server.hold(`POST /chats/${GROUP}/requests/u_cid`);
  server.refuse(`POST /chats/${GROUP}/requests/u_eve`, 500, 'server_error');
  await decision('Approve', 'Cid').click();
  await held.arrived;
  // The held call has no answer yet, so the row must disappear on the press itself and not on
  // success.
  await expect(decision('Approve', 'Cid')).toBeHidden();
  await decision('Reject', 'Eve').click(); // at the same time as the other
  await expect(page.getByText('We can’t tell whether it went through')).toBeVisible();
  await expect(decision('Reject', 'Eve')).toBeVisible();
  // Of three requests Cid's is hidden while it waits, and Eve's has come back after the failure.
  // That leaves Eve and Fay, hence 2.
  await expect(page.getByText('Join requests (2)')).toBeVisible();
  held.release();
  // Releasing only lets the held call go on, so the membership is polled until it appears.
  await expect.poll(() => server.chat(GROUP).members.has('u_cid')).toBe(true);
  await decision('Reject', 'Eve').click();
  await expect(page.getByText('Request declined')).toBeVisible();
  server.chat(GROUP).joinRequests.delete('u_fay'); // another admin was faster
  await decision('Approve', 'Fay').click();
  await expect(page.getByText('This request is no longer pending.')).toBeVisible();
  // Fay's row must not return like Eve's did: this answer is final, and with no request left the
  // heading goes too.
  await expect(page.getByText(/^Join requests/)).toBeHidden();
  // Only Cid was let in. The keys are sorted because a Map lists them in the order of insertion,
  // which doesn't matter here.
  expect([...server.chat(GROUP).members.keys()].sort()).toEqual(['u_ann', 'u_bob', 'u_cid']);
});

test('2,000 join requests render only 20 at a time', async ({ page, server, open }) => {
  server.join(GROUP, 'ann', { role: 'admin', perms: ['approve'] });
  for (let i = 0; i < 2000; i += 1)
    server.chat(GROUP).joinRequests.set(server.user(`guest${i}`).id, { at: i });
  await open(INFO);
  await page.getByRole('button', { name: 'Edit' }).click();
  await expect(page.getByText('Join requests (2,000)')).toBeVisible();
  // Each rendered request has one Approve button, so counting these counts the rows: 20 at first
  // and 40 after one press, while the heading gives the full 2,000.
  const approve = page.getByRole('button', { name: /^Approve/ });
  await expect(approve).toHaveCount(20);
  await page.getByRole('button', { name: 'Show more' }).click();
  await expect(approve).toHaveCount(40);
});

test('a community that the app doesn’t know yet can be loaded again', async ({
  page,
  server,
  open,
}) => {
  await open(INFO);
  await expect(page.getByText('Chat unavailable')).toBeVisible();
  // The membership is written straight into the map because server.join can update an open page,
  // as the first test shows, and here Try again has to do that. Bob's record supplies the other
  // fields; account and role must follow the spread, or his values would win.
  server.world.chats.get(GROUP)!.members.set('u_ann', {
    ...server.world.chats.get(GROUP)!.members.get('u_bob')!,
    account: 'u_ann',
    role: 'member',
  });
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByRole('heading', { name: 'Runners' })).toBeVisible();
  await page.getByRole('button', { name: 'Leave' }).click();
  // The button in the dialog has the same name as the one that opened it, so it is looked up
  // inside the dialog.
  await page.getByRole('dialog').getByRole('button', { name: 'Leave' }).click();
  await expect(page).toHaveURL(/\/chats$/);
  expect(server.chat(GROUP).members.has('u_ann')).toBe(false);
});

test('the tabs below the card can be used by keys', async ({ page, server, open }) => {
  server.join(GROUP, 'ann');
  await open(INFO);
  const tab = (name: string) => page.getByRole('tab', { name });
  await tab('Members').focus();
  await page.keyboard.press('ArrowRight');
  // The arrow key has to move the focus to the neighbouring tab. Selection is checked only after
  // Enter.
  await expect(tab('Media')).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(tab('Media')).toHaveAttribute('aria-selected', 'true');
  await expect(page.getByText('No photos or videos')).toBeVisible();
  // Showing the other panel must not take the focus from the tab, or the next arrow key would have
  // nothing to act on.
  await expect(tab('Media')).toBeFocused();
});

test('the tabs stay in place when the next one has little content', async ({
  page,
  server,
  open,
}) => {
  server.join(GROUP, 'ann');
  // Twenty members make the first tab long enough to scroll, while the Media tab stays empty.
  for (let i = 0; i < 20; i += 1) server.join(GROUP, `member${i}`);
  await open(INFO);
  const tab = (name: string) => page.getByRole('tab', { name });
  // boundingBox gives null for an element that isn't visible, which counts as 0 here. Rounding
  // removes fractions of a pixel, so that positions can be compared with toBe.
  const top = async (name: string) => Math.round((await tab(name).boundingBox())?.y ?? 0);
  await expect(page.getByText('Member3', { exact: true })).toBeVisible();
  const unscrolled = await top('Members');
  // Wheel events go to whatever is under the pointer, so the mouse has to be over the page's
  // content first.
  await tab('Members').hover();
  await page.mouse.wheel(0, 150);
  await expect.poll(() => top('Members')).toBe(unscrolled - 150);
  await tab('Media').click();
  await expect(page.getByText('No photos or videos')).toBeVisible();
  // Both tabs should sit at the same height: a row that stood at 400 is at 250 after the scroll
  // and must stay there. If the page shrank with the short panel, the browser would reduce the
  // scroll position and the tabs would jump down.
  await expect.poll(() => top('Media')).toBe(unscrolled - 150);
});

test('an owner can transfer the community even if the answers are lost', async ({
  page,
  server,
  open,
}) => {
  server.join(GROUP, 'ann', { role: 'owner' });
  // The setup made bob the owner. Joining him again as a member leaves ann as the only one.
  server.join(GROUP, 'bob', { role: 'member', perms: [] });
  await open(INFO);
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.getByRole('button', { name: 'Transfer ownership' }).click();
  const field = page.getByRole('textbox');
  await field.fill('@Nobody!');
  // The field tidies what is typed: capitals become small and the exclamation mark is dropped, but
  // the leading @ stays.
  await expect(field).toHaveValue('@nobody');
  await page.getByRole('button', { name: 'Send confirmation code' }).click();
  await expect(page.getByText('This person must be a member of the community.')).toBeVisible();
  await field.fill('bob_user');
  server.loseAnswer(`POST /chats/${GROUP}/transfer`); // the browser repeats the call by itself
  await page.getByRole('button', { name: 'Send confirmation code' }).click();
  await expect(page.getByText(/transfer ownership to Bob/)).toBeVisible();

  const code = server.codeFor('ann@kelvor.test')!;
  const confirm = page.getByRole('button', { name: 'Transfer ownership' });
  // The wrong code must differ from the real one even if that happens to be 000000, so 111111
  // takes its place in that case.
  await field.fill(code === '000000' ? '111111' : '000000');
  await confirm.click();
  await expect(page.getByText('The code is incorrect')).toBeVisible();
  // A code typed in two groups has to be accepted: 123456 is entered as "123 456".
  await field.fill(`${code.slice(0, 3)} ${code.slice(3)}`);
  server.loseAnswer(`POST /chats/${GROUP}/transfer/confirm`);
  await confirm.click();
  // Losing the answer to the confirmation must not turn into an error message, although ann has no
  // way to see the first answer.
  await expect(page.getByText('Bob now owns the community, and you are an admin.')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Leave' })).toBeVisible();
  expect(server.chat(GROUP).members.get('u_bob')).toMatchObject({ role: 'owner' });
});

test('an owner can name another heir when the first one has left', async ({
  page,
  server,
  open,
}) => {
  server.join(GROUP, 'ann', { role: 'owner' });
  server.join(GROUP, 'cid');
  await open(`/chat/transfer/${GROUP}`);
  await page.getByRole('textbox').fill('cid_user');
  await page.getByRole('button', { name: 'Send confirmation code' }).click();
  await expect(page.getByText(/transfer ownership to Cid/)).toBeVisible();
  // Cid leaves after the code was sent, so the first step has accepted him and only the
  // confirmation can notice that he is gone.
  server.chat(GROUP).members.delete('u_cid');
  await page.getByRole('textbox').fill(server.codeFor('ann@kelvor.test')!);
  await page.getByRole('button', { name: 'Transfer ownership' }).click();
  await expect(page.getByText('This person must be a member of the community.')).toBeVisible();
  // The button for sending a code belongs to the first step. Its return means that ann can enter
  // another member instead of being stuck with a code for Cid.
  await expect(page.getByRole('button', { name: 'Send confirmation code' })).toBeVisible();
});

test('a team can resolve reports and reopen them', async ({ page, server, open }) => {
  // The empty permissions are deliberate: the role of admin alone must be enough to handle
  // reports.
  server.join(GROUP, 'ann', { role: 'admin', perms: [] });
  const { seq } = server.write(GROUP, 'cid', 'buy now');
  // The report is sent to the API with bob's token because the browser is signed in as ann. The
  // fields of target are spread last and complete the common ones.
  const report = (id: string, target: object) =>
    fetch(`${server.api}/reports`, {
      method: 'POST',
      headers: {
        authorization: `Bearer ${server.signIn('bob')}`,
        'content-type': 'application/json',
        'x-lang': 'en',
        'x-app-cap': 'support, private',
      },
      body: JSON.stringify({ id, reason: 'spam', comment: '', scope: 'admins', ...target }),
    });
  await report('r1', { target_kind: 'message', target_id: `${seq}`, seq, chat_id: GROUP });
  await open(`/chat/reports/${GROUP}`);
  await expect(page.getByText('Message from Cid')).toBeVisible();
  await page.getByRole('button', { name: 'Resolved' }).click();
  await page.getByRole('button', { name: 'Reopen report' }).click();
  await expect(page.getByRole('button', { name: 'Resolved' })).toBeVisible();
  await page.getByRole('button', { name: 'Open message' }).click();
  // The pattern has no end anchor, so the address may carry more after the group, such as the
  // position of the message.
  await expect(page).toHaveURL(new RegExp(`/chat/${GROUP}`));
  await expect(
    page.getByRole('button', { name: /Message from Cid|buy now/ }).first(),
  ).toBeVisible();
});

test('the owner of an updates channel can rename it, and a refused name stays in the field', async ({
  page,
  server,
  open,
}) => {
  // The channel belongs to the group of the setup, in which ann isn't a member. She owns the
  // channel alone, so the page must not offer her a way to the parent.
  const channel = { title: 'News', kind: 'community', format: 'channel', parent: GROUP } as const;
  server.chat('news', { ...channel, visibility: 'private' });
  server.join('news', 'ann', { role: 'owner' });
  await open('/chat/info/news');
  await expect(page.getByRole('heading', { name: 'Updates channel' })).toBeVisible();
  await expect(page.getByRole('button', { name: 'Runners' })).toBeHidden(); // not a member there
  await page.getByRole('button', { name: 'Rename channel' }).click();
  const sheet = page.getByRole('dialog');
  const name = sheet.getByRole('textbox');
  await expect(name).toHaveValue('News');
  // A name made of spaces counts as empty, so it can't be saved.
  await name.fill('  ');
  await expect(sheet.getByRole('button', { name: 'Save' })).toBeDisabled();
  await name.fill('N');
  // Only the first save is refused. The sheet must stay open with "N" in the field, and the second
  // save, with another name, goes through.
  server.refuse('PATCH /chats/news', 400, 'refused');
  await sheet.getByRole('button', { name: 'Save' }).click();
  await expect(page.getByText('Something went wrong').first()).toBeVisible();
  await expect(name).toHaveValue('N');
  await name.fill('Races');
  await sheet.getByRole('button', { name: 'Save' }).click();
  await expect(sheet).toBeHidden();
  await expect(page.getByText('Races')).toBeVisible();
});
