/*
 * Tests the browser's back and forward buttons against dialogs that lie above a screen. A script
 * in each page logs its navigations to the console, and `press` listens for that log instead of
 * awaiting a load. The tests then judge by the address and by the dialogs left open.
 */
import { setTimeout } from 'node:timers/promises';
import type { Page } from '@playwright/test';
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

test.beforeEach(({ page }) =>
  page.addInitScript(() =>
    window.navigation.addEventListener('navigate', (event) => console.log(event.navigationType)),
  ),
);

/**
 * Presses the browser's own button. The page may stay, so no navigation can be awaited; asking the
 * page would count as a user's touch.
 */
async function press(page: Page, button: 'goBack' | 'goForward') {
  // Listens before the button is pressed, as the message could otherwise be missed.
  const isHeard = page.waitForEvent('console', (said) => said.text() === 'traverse');
  // Not awaited, and a failure is ignored, because the navigation may be cancelled to close a
  // dialog.
  page[button]().catch(() => undefined);
  await isHeard;
  await setTimeout(200); // until the browser knows whether the page stays
}

test('back closes what is open above a screen, then leaves the screen; forward leaves at once', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'ann');
  server.write('lobby', 'bob', 'Shall we meet?');
  const overlay = page.getByRole('dialog');
  const chat = page.getByRole('button', { name: /^lobby/ });
  await open('/chats');
  await chat.click();
  await page.getByRole('button', { name: /^Bob, Shall we meet/ }).click({ button: 'right' });
  await expect(overlay).toBeVisible();
  // The first press closes the menu and keeps the chat; the second one leaves it.
  await press(page, 'goBack');
  await expect(overlay).toHaveCount(0);
  await expect(page).toHaveURL(/\/chat\/lobby$/);
  await press(page, 'goBack');
  await expect(page).toHaveURL(/\/chats$/);

  // This sheet belongs to no screen, so leaving a screen doesn't close it.
  await chat.press('ContextMenu');
  await page.getByRole('button', { name: 'Notifications' }).click();
  await expect(overlay).toHaveAccessibleName('Notifications');
  await press(page, 'goForward');
  await expect(page).toHaveURL(/\/chat\/lobby$/);
  await expect(overlay).toHaveCount(0);
});

test('back closes one window at a time; two quick presses leave the page with all of them', async ({
  page,
  open,
}) => {
  await open('/showroom?part=overlays');
  // Adds an entry within the same document, so the address tells whether a press has left it.
  await page.evaluate(() => window.history.pushState(null, '', '#second'));
  const sheet = page.getByRole('dialog', { name: 'Notifications' });
  const question = page.getByRole('dialog', { name: 'Delete this group?' });
  const ask = async () => {
    await page.getByRole('button', { name: 'actions' }).click();
    await sheet.getByRole('button', { name: 'Delete' }).click();
    await expect(question).toBeVisible();
  };
  await ask();
  await press(page, 'goBack');
  await expect(question).toHaveCount(0);
  await expect(sheet).toBeVisible();
  await press(page, 'goBack');
  await expect(sheet).toHaveCount(0);
  await expect(page).toHaveURL(/#second$/);

  await ask();
  // No check stands between these two presses, unlike above, since asking the page would count as
  // a touch and let it stay again.
  await press(page, 'goBack');
  await press(page, 'goBack');
  await expect(page).not.toHaveURL(/#second$/);
  await expect(page.getByRole('dialog')).toHaveCount(0);
});
