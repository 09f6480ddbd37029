/*
 * Checks the console's pages for feature switches, join requirements and verification platforms,
 * and what these settings do in the apps of other users. The tests act as the admin eva, change
 * the server's world behind the page's back where a colleague would, and open a second user's page
 * where the effect shows elsewhere. Many checks depend on timing: the page has to have loaded, or
 * a call has to be held, before the world changes. The bodies received by the server then show
 * whether a save sent too much, too little or something stale.
 */
import type { Locator, Page } from '@playwright/test';
import {
  addVerified,
  askForReview,
  platformsOf,
  requireAccounts,
  requirementsOf,
} from '../../../server/api/verification';
import { stored } from '../app.mts';
import { expect, test } from '../people.mts';

test.use({ user: 'eva' });
test.beforeEach(({ server }) => {
  server.user('eva', { platformAdmin: true });
});

test('a feature that is switched off disappears from all users’ apps at once', async ({
  page,
  server,
  open,
  visitAs,
}) => {
  server.world.features.ads = true;
  server.join('lobby', 'bob');
  const bob = await visitAs('bob', '/settings');
  const row = bob.getByText('Advertise on Kelvor');
  await expect(row).toBeVisible();
  // Bob's live connection must be open before the switch changes, as the row has to disappear
  // without a reload of his page.
  await expect.poll(() => server.world.hub.isOpen('u_bob')).toBe(true);

  await open('/admin/features');
  const ads = page.getByRole('switch', { name: 'Kelvor ads' });
  // Refuses one call, so the first press fails and the switch has to return to on. The second
  // press goes through.
  server.refuse('PATCH /admin/features', 400, 'refused');
  await ads.click();
  await expect(page.getByText('Something went wrong')).toBeVisible();
  await expect(ads).toBeChecked();
  await ads.click();
  await expect(ads).not.toBeChecked();
  await expect(row).toHaveCount(0);

  // Switched on again so that Bob can open the ads page. The last press then turns the feature off
  // while he is on it.
  await ads.click();
  await expect(row).toBeVisible();
  await row.click();
  await expect(bob.getByText('This feature is currently unavailable')).toHaveCount(0);
  await ads.click();
  await expect(bob.getByText('This feature is currently unavailable')).toBeVisible();
});

// The last entry is a function because the page, and with it the button to press, exists only
// inside a test.
for (const [screen, call, press] of [
  ['features', 'PATCH /admin/features', (page) => page.getByRole('switch').first()],
  ['pricing', 'PUT /admin/pricing', (page) => page.getByRole('button', { name: 'Save pricing' })],
] as [string, string, (page: Page) => Locator][]) {
  test(`a user who is no longer staff sees “${screen}” disappear at the first refusal`, async ({
    page,
    server,
    open,
  }) => {
    await open(`/admin/${screen}`);
    const held = server.hold(call);
    await press(page).click();
    await held.arrived;
    server.user('eva').platformAdmin = false; // the start would notice an earlier change
    held.release();
    await expect(page.getByText('This page is for platform admins only')).toBeVisible();
    await expect(press(page)).toHaveCount(0);
  });
}

test('a feature’s page waits for the server’s switches, and the next start has them at once', async ({
  page,
  server,
  open,
}) => {
  server.world.features.ads = true;
  const off = page.getByText('This feature is currently unavailable');
  // Measured titles are rendered twice for a moment.
  const title = page.getByText('Advertise on Kelvor').first();
  // While both calls are held, the page can't know the switches. It has to show its title without
  // claiming that the feature is off.
  const answers = [server.hold('GET /me'), server.hold('GET /sync')];
  await open('/ads');
  await expect(title).toBeVisible();
  await expect(off).toHaveCount(0);
  for (const { release } of answers) release();
  await expect(page.getByRole('button', { name: 'New ad' })).toBeVisible();
  // The next start can show the row only from what the page has stored, so this waits until the
  // switch is there. Both calls fail from then on, and nothing else could supply it.
  await stored(page, '"ads":true');

  for (const call of ['GET /me', 'GET /sync'])
    server.refuse(call, 500, 'server_error', { times: Infinity });
  await open('/settings');
  await expect(title).toBeVisible();
});

test('a join rule shows a user whom it keeps out their own number', async ({
  page,
  server,
  open,
  visitAs,
}) => {
  server.chat('makers', { title: 'Makers' });
  server.user('bob');
  addVerified(server.world, 'u_bob', { provider_id: 'youtube', handle: '@bob', metric: 12 });
  server.join('makers', 'eva');
  await open('/chat/info/makers');
  await page.getByRole('button', { name: 'Edit' }).click();
  const row = page.getByRole('button', { name: 'Automatic access criteria' });
  await expect(row).toContainText('Off');
  await row.click();
  const official = page.getByRole('switch', { name: 'Official community' });
  // The form must be there before the colleague saves, so that its own state is the older one,
  // without Instagram.
  await expect(official).toBeVisible();
  // A colleague saves another requirement meanwhile.
  requireAccounts(server.world, 'makers', [{ provider_id: 'instagram', min_metric: 5 }], 'all');
  await official.click();
  await page.getByRole('switch', { name: 'YouTube' }).click();
  // A count has no decimals, so the comma can only group digits here and the rule below gets 1000.
  // In a price the same text would be refused.
  await page.getByLabel('Minimum subscribers count').fill('1,000');
  await page.getByRole('button', { name: 'Save requirements' }).click();
  await expect(page.getByText('Requirements saved')).toBeVisible();
  await expect(row).toContainText('On');
  // Saving adds YouTube and keeps the Instagram rule, which was stored after the form had opened.
  expect(requirementsOf(server.world).get('makers')?.rules).toEqual([
    { provider_id: 'instagram', min_metric: 5 },
    { provider_id: 'youtube', min_metric: 1000 },
  ]);

  const bob = await visitAs('bob', '/group/makers');
  await bob.getByRole('button', { name: /^Join/ }).click();
  // The required 1,000 is shortened to 1K and stands next to Bob's own 12, which is too low, so he
  // doesn't become a member.
  await expect(bob.getByText(/1K subscribers.*12/)).toBeVisible();
  expect(server.chat('makers').members.has('u_bob')).toBe(false);
});

test('a new platform can’t replace an existing one, and is recognised when its answer was lost', async ({
  page,
  server,
  open,
}) => {
  await open('/admin/provider/new');
  const id = page.getByRole('textbox', { name: 'Platform ID in English' });
  // The ID is trimmed and put in lower case before it is compared, so this one meets the existing
  // `snapchat`, whose name must stay as it was.
  await id.fill(' Snapchat ');
  await page.getByRole('textbox', { name: 'Name' }).fill('Another');
  const save = page.getByRole('button', { name: 'Save' });
  await save.click();
  await expect(page.getByText('A platform with this ID already exists')).toBeVisible();
  expect(platformsOf(server.world).get('snapchat')?.name).toBe('Snapchat');

  await id.fill('TikTok');
  // The platform is stored, but no answer arrives until `lift` is called. The page must then
  // recognise `tiktok` as its own entry and close, rather than report that the ID already exists.
  const lift = server.loseAnswer('PUT /admin/verify/providers/:id', Infinity);
  await save.click();
  await expect(page.getByText(/We’re checking/)).toBeVisible();
  lift();
  await expect(save).toHaveCount(0);
  expect(platformsOf(server.world).get('tiktok')).toMatchObject({ name: 'Another', enabled: true });
});

test('saving a platform doesn’t invent fields that the server has left out', async ({
  page,
  server,
  open,
}) => {
  const known = { id: 'website', name: 'Website', method: 'manual', inbox: null, enabled: 1 };
  const answer = { providers: [known], reviews: [] };
  // The pattern has to match the whole address, so it replaces the answer of the list alone. The
  // PUT has a longer path and still reaches the server, where its body can be read.
  await page.route('**/api/admin/verify', (route) => route.fulfill({ json: answer }));
  await open('/admin/provider/website');
  await page.getByRole('textbox', { name: 'Name' }).fill('Page');
  const save = page.getByRole('button', { name: 'Save' });
  await save.click();
  await expect(save).toHaveCount(0);
  const [sent] = server.seen('PUT /admin/verify/providers/:id');
  // Apart from the new name, the body equals the answer above: no field is added for what was
  // missing, and `enabled` stays the number 1 instead of becoming true.
  expect(sent?.body).toEqual({ ...known, name: 'Page' });
});

test('a count typed for one account is sent only with its own review', async ({
  page,
  server,
  open,
}) => {
  for (const name of ['ann', 'bob']) {
    server.user(name);
    askForReview(server.world, `u_${name}`, 'snapchat', `${name}.snaps`);
  }
  await open('/admin/verify');
  await expect(page.getByText('Review requests (2)')).toBeVisible();
  const count = page.getByLabel('followers count');
  await count.first().fill('2,500');
  await page.getByRole('button', { name: 'Reject' }).first().click();
  await expect(page.getByText('Review requests (1)')).toBeVisible();
  // With the first review gone, the other one moves up to its place. The 2,500 typed for the first
  // must not move into its field.
  await expect(count).toHaveValue('');
  await page.getByRole('button', { name: 'Approve' }).click();
  await expect(page.getByText('Review requests')).toHaveCount(0);
  // The typed count goes as digits without the comma, and an empty field goes as null.
  expect(server.seen('POST /admin/verify/reviews/:id').map(({ body }) => body)).toEqual([
    { approve: false, metric: '2500' },
    { approve: true, metric: null },
  ]);
});
