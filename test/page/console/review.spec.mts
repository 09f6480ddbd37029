/*
 * Checks who gets into the console and what staff can do there with reports and with the search
 * through communities. The tests put chats, messages and reports straight into the local server,
 * act on the page, and read the result from the page, the stored texts or the list of calls. Held
 * calls keep an answer back for as long as a check needs it, which shows the page while it is
 * loading or lets an older answer arrive after a newer one.
 */
import { report } from '../../../server/api/report';
import { expect, test } from '../people.mts';

test.use({ user: 'eva' });
test.beforeEach(({ server }) => {
  server.user('eva', { platformAdmin: true });
});

test('users who aren’t staff can’t see any console page, not even by its address', async ({
  server,
  visitAs,
}) => {
  // Bob owns the chat, which must not be enough for the pages about that same chat either.
  server.join('lobby', 'bob', { role: 'owner' });
  const page = await visitAs('bob', '/settings');
  await expect(page.getByText('Chat settings')).toBeVisible();
  await expect(page.getByText('Manage verification')).toHaveCount(0);
  for (const name of [
    'money',
    'pricing',
    'storage',
    'ads',
    'reports',
    'search',
    'chat/lobby',
    'stats',
    'features',
    'devices',
    'verify',
    'provider/new',
    'provider/instagram',
    'rules/lobby',
    'capture-programs',
    'device-changes',
  ]) {
    await page.goto(`${server.url}/admin/${name}`);
    await expect(page.getByText('This page is for platform admins only')).toBeVisible();
  }
  // The pages don't merely hide an answer: none of the visits sent a call with `admin` or `rules`
  // in its path.
  expect(server.calls.filter(({ path }) => /admin|rules/.test(path))).toEqual([]);
});

test('reported content is removed at once, but suspending its author needs a confirmation', async ({
  page,
  server,
  open,
  visitAs,
}) => {
  const spam = server.write('lobby', 'bob', 'buy my coins');
  server.write('lobby', 'tom', 'a quiet day');
  const file = (id: string, seq: number, reason: 'spam' | 'scam') =>
    report(server.world, {
      id,
      by: 'u_tom',
      reason,
      comment: '',
      target: { kind: 'message', id: String(seq), chat: 'lobby', seq },
    });
  file('rp_a', spam.seq, 'spam');
  file('rp_b', server.write('lobby', 'bob', 'send me your card').seq, 'scam');
  // Bob's page is opened while his account is still in order, so the reload at the end shows what
  // the suspension does to a running session.
  const bob = await visitAs('bob', '/chats');
  await open('/admin/reports');
  await expect(page.getByText('Open reports (2)')).toBeVisible();

  // Pressed by key, because the focus is what matters: its button disappears with the report, and
  // the focus has to land on the next report instead of getting lost.
  await page.getByRole('button', { name: 'Remove content' }).first().press('Enter');
  await expect(page.getByText('Open reports (1)')).toBeVisible();
  await expect(page.getByRole('group', { name: 'send me your card' })).toBeFocused();
  expect(server.textsIn('lobby')).toEqual(['a quiet day', 'send me your card']);

  const dialog = page.getByRole('dialog');
  await page.getByRole('button', { name: 'Suspend account' }).click();
  await dialog.getByRole('button', { name: 'Cancel' }).click();
  await expect(dialog).toHaveCount(0);
  expect(server.user('bob').suspended).toBe(false);
  await page.getByRole('button', { name: 'Suspend account' }).click();
  // The button in the dialog has the same name as the one that opened it, so it is looked up
  // inside the dialog.
  await dialog.getByRole('button', { name: 'Suspend account' }).click();
  await expect(page.getByText('No open reports')).toBeVisible();
  // The suspension also removes the reported message and closes its report, without a separate
  // press on “Remove content”.
  expect(server.textsIn('lobby')).toEqual(['a quiet day']);
  await bob.reload();
  await expect(bob).toHaveURL(/welcome/);
});

test('staff who open a link see no refusal while their account loads', async ({
  page,
  server,
  open,
}) => {
  // The app requests the account when it starts, the screen once more, and a slow start again.
  const asked = Array.from({ length: 8 }, () => server.hold('GET /me'));
  await open('/admin/features');
  // Index 1 is the second request, so the check happens when the account has been asked for twice
  // and not answered once. The remaining holds catch repeated requests, which would otherwise be
  // answered early.
  await asked[1]!.arrived;
  await expect(page.getByRole('progressbar')).toBeVisible();
  await expect(page.getByText('This page is for platform admins only')).toHaveCount(0);
  asked.forEach(({ release }) => release());
  await expect(page.getByText('GIF search')).toBeVisible();
});

test('a list that fails to load isn’t shown as empty, and can be loaded again', async ({
  page,
  server,
  open,
}) => {
  server.refuse('GET /admin/reports', 500, 'server_error');
  await open('/admin/reports');
  await expect(page.getByText('This page couldn’t be loaded.')).toBeVisible();
  await expect(page.getByText('No open reports')).toHaveCount(0);
  await page.getByRole('button', { name: 'Try again' }).click();
  await expect(page.getByText('No open reports')).toBeVisible();
});

test('all communities are searched in batches, and a found message can be deleted for everybody', async ({
  page,
  server,
  open,
}) => {
  for (let i = 0; i < 14; i += 1) server.write(`club${i}`, 'bob', `coins ${i}`);
  // Adds 90 newer messages to the last club, so the message to be found lies well above the end of
  // its chat.
  server.fill('club13', ['bob'], 90);
  await open('/admin/search');
  const field = page.getByRole('textbox', { name: 'Keyword' });
  // Without its spaces the keyword has one character, which is too short, so no search is sent.
  await field.fill(' c ');
  await field.press('Enter');
  await expect(page.getByText('Enter a keyword with at least 2 characters')).toBeVisible();
  expect(server.seen('GET /admin/search')).toEqual([]);

  await field.fill('coins');
  await field.press('Enter');
  // One batch covers 12 communities. With 14 clubs that leaves 2 for the next batch, and each club
  // has one match.
  await expect(page.getByText('Results: 12 · Communities searched: 12')).toBeVisible();
  // Continues the shown search, whatever the field now contains.
  await field.fill('coins 13');
  const more = page.getByRole('button', { name: 'Continue searching' });
  await more.scrollIntoViewIfNeeded();
  await more.click();
  await expect(page.getByText('Results: 14 · Communities searched: 14')).toBeVisible();

  // The late answer to an older search changes nothing.
  const old = server.hold('GET /admin/search');
  await field.fill('bob');
  await field.press('Enter');
  await old.arrived;
  await field.fill('coins 13');
  await field.press('Enter');
  // “coins 13” exists only in `club13`, which isn't among the first 12 communities. A batch
  // without a match must still offer to continue.
  await expect(page.getByText('Results: 0 · Communities searched: 12')).toBeVisible();
  await page.getByRole('button', { name: 'Continue searching' }).click();
  await expect(page.getByText('Results: 1 · Communities searched: 14')).toBeVisible();
  // Released after the newer search has finished. If the old answer were taken over, the result
  // pressed next or the totals at the end would be different.
  old.release();

  await page.getByRole('button', { name: 'coins 13' }).click();
  await expect(page.getByText('Admin review')).toBeVisible();
  const found = page.getByRole('main').getByText('coins 13');
  // The chat has to open at the found message and not at its end, 90 messages further down.
  await expect(found).toBeInViewport();
  await page.getByRole('button', { name: 'Delete message' }).last().click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect(found).toHaveCount(0);
  expect(server.textsIn('club13')).not.toContain('coins 13');

  await page.getByRole('button', { name: 'Back' }).click();
  // Going back shows the search as it was left, with the same totals, though the message found has
  // been deleted since.
  await expect(page.getByText('Results: 1 · Communities searched: 14')).toBeVisible();
});
