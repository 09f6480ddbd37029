import type { Locator } from '@playwright/test';
import type { LocalServer } from '../../../server/index.ts';
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

const GROUP = 'runners';

/** A member writes to the team, which is told at once. */
function ask(server: LocalServer, name: string): void {
  server.join(GROUP, name);
  const student = server.user(name).id;
  const id = `pr_${name}`;
  const createdAt = Date.now();
  server.world.requests.set(id, {
    id,
    chat: GROUP,
    student,
    status: 'pending',
    held: false,
    messages: [
      { id: `initial_${id}`, text: 'hello', position: 1, created_at: createdAt, hidden: false },
    ],
    createdAt,
    decidedAt: 0,
    supportChat: null,
  });
  server.world.hub.toAccount(server.user('ann').id, {
    type: 'private_request',
    chat_id: GROUP,
    request_id: id,
  });
}

test.beforeEach(({ server }) => {
  server.chat(GROUP, { title: 'Runners', kind: 'group', privateChat: true });
  server.join(GROUP, 'ann', { role: 'owner' });
});

const top = async (row: Locator) => Math.round((await row.boundingBox())!.y);

test('requests come into sight above the chats, and move nothing for who reads further down', async ({
  page,
  server,
  open,
}) => {
  await open('/chats');
  const row = (name: string) => page.getByRole('button', { name });
  const start = (await top(row('Runners'))) - 1; // below a hairline
  const shortcut = row('Message requests (1)');
  ask(server, 'bob');
  await expect(shortcut).toBeVisible();
  await expect.poll(() => top(shortcut)).toBe(start);
  await expect.poll(() => top(row('Runners'))).toBe(start + 58);

  await shortcut.click();
  await expect(row('Bob, Runners')).toBeVisible();
  for (let i = 10; i < 30; i += 1) ask(server, `member${i}`);
  const newest = row('Member29, Runners');
  await expect(newest).toBeInViewport({ ratio: 1 });
  await newest.hover();
  await page.mouse.wheel(0, 600);
  const read = row('Member20, Runners');
  await expect(newest).not.toBeInViewport();
  const place = await top(read);
  ask(server, 'eve');
  await expect(page.getByRole('tab', { name: 'New (22)' })).toBeVisible();
  expect(await top(read)).toBe(place);
});
