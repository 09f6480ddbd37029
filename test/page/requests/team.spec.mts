/*
 * Checks private requests from the team's side, as ann, who owns a group that takes private
 * messages. Requests are written straight to the test server while her page is open, and the tests
 * compare the positions of rows before and after. The last test holds the sync answer back to see
 * what the settings claim meanwhile.
 */
import type { Locator } from '@playwright/test';
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

const GROUP = 'runners';

test.beforeEach(({ server }) => {
  server.chat(GROUP, { title: 'Runners', kind: 'group', privateChat: true });
  server.join(GROUP, 'ann', { role: 'owner' });
});

/**
 * Waits for a box, then reads it again; if the row has vanished between the two reads, it starts
 * over. Rounding lets callers compare with toBe.
 */
async function top(row: Locator): Promise<number> {
  await expect.poll(() => row.boundingBox()).not.toBeNull();
  return Math.round((await row.boundingBox())?.y ?? (await top(row)));
}

test('new requests show above the chats, without moving what the user reads further down', async ({
  page,
  server,
  open,
}) => {
  await open('/chats');
  const row = (name: string) => page.getByRole('button', { name });
  const start = (await top(row('Runners'))) - 1; // below a hairline
  const shortcut = row('Message requests (1)');
  server.writeToTeam(GROUP, 'bob', 'hello');
  await expect(shortcut).toBeVisible();
  await expect.poll(() => top(shortcut)).toBe(start);
  // The shortcut takes the exact place of the first chat, which moves down by 58 pixels.
  await expect.poll(() => top(row('Runners'))).toBe(start + 58);

  await shortcut.click();
  await expect(row('Bob, Runners')).toBeVisible();
  // Twenty names, 10 to 29, with two digits throughout, so that no name is the beginning of
  // another.
  for (let i = 10; i < 30; i += 1) server.writeToTeam(GROUP, `member${i}`, 'hello');
  const newest = row('Member29, Runners');
  await expect(newest).toBeInViewport({ ratio: 1 });
  await newest.hover();
  await page.mouse.wheel(0, 600);
  const read = row('Member20, Runners');
  await expect(newest).not.toBeInViewport();
  const place = await top(read);
  server.writeToTeam(GROUP, 'eve', 'hello');
  // Bob, twenty members and eve make 22. Waiting for this count ensures that eve's request has
  // arrived before the position is compared.
  await expect(page.getByRole('tab', { name: 'New (22)' })).toBeVisible();
  expect(await top(read)).toBe(place);
});

test('the settings don’t refuse an owner before the server has answered', async ({
  page,
  server,
  open,
}) => {
  const sync = server.hold('GET /sync');
  await open(`/chat/private-settings/${GROUP}`);
  await sync.arrived;
  await expect(page.getByText('Private messaging').first()).toBeVisible();
  await expect(page.getByText('Only group owners')).toHaveCount(0);
  sync.release();
  await expect(page.getByRole('switch', { name: 'Temporary private chat' })).toBeVisible();
});
