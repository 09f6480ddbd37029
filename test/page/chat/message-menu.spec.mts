/*
 * Checks how a message's menu opens, is used and closes, by mouse and by keys, and where it
 * appears in a wide window. Before each test ann's single message is written and bob's page
 * opened, so every test starts from message 1 in a fresh chat. A menu count of zero tells that one
 * menu is closed before the next is opened.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, test } from '../app.mts';

test.use({ user: 'bob' });

const menu = (page: Page) => page.getByRole('menu');
/**
 * Without the exact match, a name would also fit every entry that merely contains it, in either
 * case.
 */
const item = (page: Page, name: string) => page.getByRole('menuitem', { name, exact: true });

test.beforeEach(async ({ server, open }) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'Shall we meet?');
  await open('/chat/lobby');
});

test('a right click opens a message’s menu, which can react and reply', async ({
  page,
  server,
}) => {
  const words = page.getByText('Shall we meet?').first();
  await words.click({ button: 'right' });
  await page.getByRole('dialog').getByRole('button', { name: '🔥' }).click();
  // Reacting has to close the menu by itself; the second right click below relies on that.
  await expect(menu(page)).toHaveCount(0);
  // Reads message 1 as ann sees it, so the reaction must have reached the server and not just
  // bob's own page.
  await expect
    .poll(() => server.asSeenBy('ann', 'lobby', 1)?.reactions)
    .toEqual({ '🔥': ['u_bob'] });

  await words.click({ button: 'right' });
  await item(page, 'Reply').click();
  await expect(page.getByText('Reply to Ann')).toBeVisible();
});

test('the menu can be opened, used and closed by keys alone', async ({ page }) => {
  const message = page.getByRole('button', { name: 'Shall we meet?' });
  await message.focus();
  await page.keyboard.press('Shift+F10');
  // Focus starts inside the dialog but not yet on Reply, which takes one press of the down arrow.
  await expect(page.getByRole('dialog').locator(':focus')).toBeVisible();
  await page.keyboard.press('ArrowDown');
  await expect(item(page, 'Reply')).toBeFocused();
  // Going up from Reply lands on the last entry, so the arrows go round at the ends.
  await page.keyboard.press('ArrowUp');
  await expect(menu(page).getByRole('menuitem').last()).toBeFocused();
  await page.keyboard.press('Escape');
  await expect(menu(page)).toHaveCount(0);
  // Focus has to return to the message, or someone using keys alone would lose their place.
  await expect(message).toBeFocused();
});

test('Escape closes the quick reactions', async ({ page }) => {
  await page.getByText('Shall we meet?').first().click();
  await expect(page.getByRole('toolbar')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(page.getByRole('toolbar')).toBeHidden();
});

test('in a wide window menus open beside their message or button', async ({ page }) => {
  await page.setViewportSize({ width: 1600, height: 800 });
  const words = page.getByText('Shall we meet?').first();
  const more = page.getByRole('button', { name: 'More options', exact: true });
  /** The distance between the nearer sides of the menu and its opener. */
  const distance = async (opener: Locator, side: 'left' | 'right') => {
    // Both boxes are measured at the same side: left edges at 500 and 540 give 40, which passes
    // the limit of 80 below. The absolute value makes it irrelevant which of the two lies further
    // left.
    const edges = await Promise.all(
      [opener, menu(page)].map((one) =>
        one.evaluate((element, edge) => element.getBoundingClientRect()[edge], side),
      ),
    );
    return Math.abs(edges[0]! - edges[1]!);
  };
  await words.click({ button: 'right' });
  await expect.poll(() => distance(words, 'left')).toBeLessThan(80);
  await page.keyboard.press('Escape');
  await expect(menu(page)).toHaveCount(0);
  await more.click();
  await expect.poll(() => distance(more, 'right')).toBeLessThan(20);
});
