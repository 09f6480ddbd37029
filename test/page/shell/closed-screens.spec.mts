/*
 * Opens and closes chats and their info screens many times and compares the browser's counts of
 * nodes and listeners. Screens that stay referenced after closing would make these counts grow
 * with each visit.
 */
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

const CLUBS = Array.from({ length: 10 }, (_, number) => `Club ${number}`);

test('screens that were closed are not kept in memory', async ({ page, server, open }) => {
  for (const title of CLUBS) {
    server.chat(title, { title, kind: 'group', visibility: 'public' });
    server.fill(title, ['bob', 'eve', 'ann'], 20);
    server.readBy(title, 'ann');
  }
  await open('/chats');
  const browser = await page.context().newCDPSession(page);
  const held = async () => {
    // Collects garbage first, so that the counts leave out nodes that merely await collection.
    await browser.send('HeapProfiler.collectGarbage');
    return browser.send('Memory.getDOMCounters');
  };
  const visit = async (title: string) => {
    await page.getByRole('button', { name: new RegExp(`^${title}`) }).click();
    // The three members are bob, eve and ann, who wrote the messages above.
    await page.getByRole('button', { name: `${title}, 3 members` }).click();
    await expect(page).toHaveURL(/\/chat\/info\//);
    await page.goBack();
    await expect(page).toHaveURL(/\/chat\/Club/);
    await page.goBack();
    await expect(page).toHaveURL(/\/chats$/);
  };

  // One visit before the first count, so that what is loaded once and kept doesn't count as
  // growth.
  await visit(CLUBS[0]!);
  const before = await held();
  for (let round = 0; round < 3; round += 1) {
    for (const title of CLUBS) await visit(title);
  }
  const after = await held();
  // Each of the thirty opened chats has several hundred nodes. The last two may still be in memory.
  expect(after.nodes - before.nodes).toBeLessThan(2_000);
  // Three rounds of ten visits allow fewer than ten listeners for each.
  expect(after.jsEventListeners - before.jsEventListeners).toBeLessThan(300);
});
