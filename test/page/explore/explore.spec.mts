/*
 * Searches for communities and enters one that Bob hasn't joined, following the address, the focus
 * and the way back. The shared setup puts the community 'club' on the server before each test.
 */
import { expect, test } from '../app.mts';
import { button } from '../conversation.mts';

test.use({ user: 'bob' });

test.beforeEach(({ server }) => {
  server.join('home', 'bob');
  server.chat('club', { title: 'Rowing club', kind: 'community', accessMode: 'subscribers' });
});

test('a search is still there after a visit to a result, and Escape ends it', async ({
  page,
  open,
}) => {
  await open('/explore');
  const field = page.getByRole('searchbox');
  await field.fill('row');
  const found = page.locator('#found-club');
  await found.click();
  await expect(page).toHaveURL(/\/group\/club$/);
  await expect(page.getByRole('heading', { name: 'Rowing club' })).toBeVisible();
  await page.goBack();
  await expect(field).toHaveValue('row');
  // Going back restores the focus as well as the text, so a keyboard user continues at the result
  // they opened.
  await expect(found).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(field).toHaveValue('');
  await expect(field).toBeFocused();
  await expect(page).toHaveURL(/\/explore$/);
});

test('adding the address that has paid opens the community from its preview', async ({
  page,
  server,
  open,
}) => {
  // The payment belongs to an address other than the one Bob uses, so the community opens only
  // after that address is added.
  server.pay('club', 'paid@kelvor.test');
  await open('/group/club');
  const add = button(page, 'Did you register with another email?');
  await add.click();
  await button(page, 'Cancel').click();
  await expect(add).toBeFocused();
  await add.click();
  await page.getByRole('textbox', { name: 'Course registration email' }).fill('paid@kelvor.test');
  await button(page, 'Send code').click();
  // Nothing is pressed after this: the complete code is enough to go on.
  await page.getByRole('textbox', { name: /^Verification code/ }).fill('123456');
  await expect(page).toHaveURL(/\/chat\/club$/);
  await button(page, 'Back').click();
  await expect(page).toHaveURL(/\/chats$/);
});
