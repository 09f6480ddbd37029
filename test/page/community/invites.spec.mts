/*
 * Creates an invite link through the form, compares it with the clipboard, revokes it, and then
 * takes ann's role away while the form is open again. The clipboard permissions must come first,
 * because the test reads back what the page has copied.
 */
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

test('a new link is copied and shown, and can be revoked', async ({
  page,
  context,
  server,
  open,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  server.chat('team', { kind: 'group' });
  server.join('team', 'ann', { role: 'owner' });
  await open('/chat/invites/team');
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await button('Create a link').click();
  await page.getByPlaceholder('Link name (optional)').fill('Spring');
  await page.getByRole('radio', { name: 'Custom limit' }).click();
  await expect(button('Create link')).toBeDisabled();
  // The letter must not reach the limit: "25x" becomes the 25 shown in the list.
  await page.getByPlaceholder('Number').fill('25x');
  await button('Create link').click();
  await expect(page.getByText('Link created and copied')).toBeVisible();
  // Each ".?" admits one extra character before a number.
  await expect(page.getByText(/^.?0 of .?25 · Time left: .?7 days$/)).toBeVisible();
  const copied = await page.evaluate(() => navigator.clipboard.readText());
  await expect(page.getByText(copied)).toBeVisible();

  await button('More options: Spring').click();
  await page.getByRole('menuitem', { name: 'Revoke link' }).click();
  await button('Revoke link').click();
  await expect(page.getByText('Revoked links')).toBeVisible();

  await button('Create a link').click();
  await expect(button('Create link')).toBeVisible();
  server.join('team', 'ann', { role: 'member', perms: [] });
  await expect(button('Create link')).toBeHidden();
  await expect(page.getByText('Only admins can do this')).toBeVisible();
});
