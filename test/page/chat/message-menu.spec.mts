import type { Page } from '@playwright/test';
import { expect, test } from '../app.mts';

test.use({ user: 'bob' });

const menu = (page: Page) => page.getByRole('menu');
const item = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true });

test.beforeEach(async ({ server, open }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'Shall we meet?');
  await open('/chat/lobby');
});

test('the right button opens the menu of a message, which reacts and answers', async ({
  page,
  server,
}) => {
  const words = page.getByText('Shall we meet?').first();
  await words.click({ button: 'right' });
  await page.getByRole('dialog').getByRole('button', { name: '🔥' }).click();
  await expect(menu(page)).toHaveCount(0);
  await expect
    .poll(() => server.asSeenBy('ann', 'lobby', 1)?.reactions)
    .toEqual({ '🔥': ['u_bob'] });

  await words.click({ button: 'right' });
  await item(page, 'Reply').click();
  await expect(page.getByText('Reply to Ann')).toBeVisible();
});

test('the menu is opened, walked through and closed by keys alone', async ({ page }) => {
  const message = page.getByRole('button', { name: 'Shall we meet?' });
  await message.focus();
  await page.keyboard.press('Shift+F10');
  await expect(page.getByRole('dialog').locator(':focus')).toBeVisible();
  await page.keyboard.press('ArrowDown');
  await expect(item(page, 'Reply')).toBeFocused();
  await page.keyboard.press('ArrowUp');
  await expect(menu(page).getByRole('menuitem').last()).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(menu(page)).toHaveCount(0);
  await expect(message).toBeFocused();
});

test('Escape closes the quick reactions', async ({ page }) => {
  await page.getByText('Shall we meet?').first().click();
  await expect(page.getByRole('toolbar')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('toolbar')).toBeHidden();
});
