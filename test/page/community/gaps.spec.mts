/*
 * Opens three of a club owner's pages with answers in which optional fields are null, and checks
 * that readable text stands in their place. The club is made a paid one first. Each answer is set
 * up before the page that asks for it is opened, since otherwise the server's own data would be
 * shown.
 */
import { sell } from '../../../server/api/paid.ts';
import type { Cents } from '../../../src/lib/records/money.ts';
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

test('pages have no gaps where the server leaves out optional fields', async ({
  page,
  server,
  open,
}) => {
  Object.assign(server.world.features, { payments: true, integrations_external: true });
  server.join('club', 'ann', { role: 'owner' });
  sell(server.world, server.chat('club'), { month: 900 as Cents });
  const answer = (path: string, json: object) =>
    page.route(`**/api/chats/club/${path}`, (route) => route.fulfill({ json }));

  const nobody = { id: '1', kind: 'ban', at: Date.now(), actor: { name: 'Bob' } };
  await answer('audit', { events: [{ ...nobody, target: null, detail: { seq: null } }] });
  await open('/chat/audit/club');
  // With no target in the event, the sentence falls back to the word "Member".
  await expect(page.getByText('Bob banned Member from the community')).toBeVisible();

  // Neither renewing nor having an end date, this subscription has to be described without a date.
  const cat = { user_id: '', name: 'Cat', plan: 'year', renews: false, ends_at: null };
  await answer('paid/subscribers', { subscribers: [cat] });
  await open('/chat/paid/club');
  await expect(page.getByText('Ends without renewal')).toBeVisible();

  // The address of the hook is null, yet the key has to appear after the check is added.
  await answer('sources', { signing_secret: 'whsec_1', hook_url: null });
  await open('/chat/access/club');
  await page.getByText('Add a check from my platform').click();
  await page.getByRole('textbox').fill('https://club.example/paid');
  await page.getByRole('button', { name: 'Add', exact: true }).click();
  await expect(page.getByText('Signing key')).toBeVisible();
  await expect(page.getByText('whsec_1')).toBeVisible();
});
