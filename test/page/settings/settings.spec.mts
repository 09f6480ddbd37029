/*
 * Checks that settings outlive the page and that its screens react well to slow or removed things.
 * The first test changes a folder, a text size and the font size, waits for each to be stored, and
 * reads them back in a new page. The others follow the focus after a deletion and the progress
 * shown while the server is held.
 */
import type { Page } from '@playwright/test';
import { expect, stored, test } from '../app.mts';

test.use({ user: 'ann' });

async function addFolder(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'New folder' }).click();
  const editor = page.getByRole('dialog');
  await editor.getByRole('textbox', { name: 'Folder name' }).fill('Trading');
  // The click waits until the chat is listed, so it also works while the chats are still loading.
  await editor.getByRole('checkbox', { name: 'lobby' }).click();
  await editor.getByRole('button', { name: 'Save' }).click();
  await expect(editor).toBeHidden();
}

test('settings are stored at once, so that they survive a kill', async ({ page, server, open }) => {
  server.join('lobby', 'ann');
  server.delay('GET /sync', 500, 1); // the chats load while the folder is being created
  await open('/settings/folders');
  await addFolder(page);
  await expect(page.getByText('Chats: 1')).toBeVisible();

  // Must come before the next goto, which ends the page and whatever it holds in memory alone.
  await stored(page, 'Trading');
  await page.goto(`${server.url}/settings/chat`);
  await page.getByRole('radio', { name: '20' }).click();
  await stored(page, '"textSize":20');
  await page.goto(`${server.url}/settings/font-size`);
  const slider = page.getByRole('slider', { name: 'Font size' });
  await slider.focus();
  // End moves the slider to its highest value, 135%.
  await page.keyboard.press('End');
  await expect(slider).toHaveAttribute('aria-valuetext', '135%');
  await stored(page, 'interfaceFontPercent135');
  await page.close();

  // A new page in the same context shares the storage but not the memory, so what it shows was
  // really stored.
  const again = await page.context().newPage();
  await again.goto(`${server.url}/settings`);
  await expect(again.getByRole('button', { name: /^Font size/ })).toContainText('135%');
  await again.goto(`${server.url}/settings/chat`);
  await expect(again.getByRole('radio', { name: '20' })).toBeChecked();
  await again.goto(`${server.url}/chats`);
  await expect(again.getByText('Trading')).toBeVisible();
});

test('deleting a folder by keys keeps the focus on that screen', async ({ page, server, open }) => {
  server.join('lobby', 'ann');
  await open('/settings/folders');
  await addFolder(page);

  await page.getByRole('button', { name: 'Delete, Trading' }).press('Enter');
  await page.getByRole('button', { name: 'Delete', exact: true }).press('Enter');
  // The focused button goes away together with the folder, so the focus needs a new place.
  await expect(page.getByRole('heading', { name: 'Chat folders' })).toBeFocused();
});

test('opening saved messages shows progress while the server creates them', async ({
  page,
  server,
  open,
}) => {
  await open('/settings');
  // Held before the click; the chat's address can't appear until the release, which leaves time to
  // see the progress.
  const held = server.hold('POST /saved');
  await page.getByText('Saved messages').click();
  await expect(page.getByText('Opening chat…')).toBeVisible();
  held.release();
  await expect(page).toHaveURL(/\/chat\/sv_/);
});
