/*
 * Scrolls an audit log to its start while the server refuses some of the loads, and counts the
 * requests to see that none is missing or repeated. The log is written on the server before the
 * page opens.
 */
import { logged } from '../../../server/api/log.ts';
import type { LocalServer } from '../../../server/index.ts';
import { expect, test } from '../app.mts';

test.use({ user: 'ann' });

const LOG = 'GET /chats/:id/audit';

/**
 * Fills the chat with messages and logs one pin for each, with seq from 1 to count, so that the
 * log doesn't fit into a single load.
 */
function pinned(server: LocalServer, chatId: string, count: number) {
  const ann = server.join(chatId, 'ann', { role: 'owner' });
  server.fill(chatId, ['ann', 'bob'], count);
  for (let seq = 1; seq <= count; seq += 1)
    logged(server.world, server.chat(chatId), ann, 'pin', { detail: { seq } });
}

test('the audit log loads to its start, even after a failed page, and stays while a message is open', async ({
  page,
  server,
  open,
}) => {
  pinned(server, 'club', 40);
  const first = server.join('club', 'bob');
  const log = server.chat('club');
  logged(server.world, log, first, 'leave');
  await open('/chat/audit/club');
  await expect(page.getByText('Bob left the community')).toBeVisible();
  await expect(page.getByText('Today')).toBeVisible();

  server.refuse(LOG, 500, 'server_error', { times: 2 });
  const again = page.getByRole('button', { name: 'Try again' });
  // One scroll may end short of the target while rows are still being added, so moving, scrolling
  // and checking repeat together.
  const toEnd = (target = again) =>
    expect(async () => {
      await page.mouse.move(200, 500);
      await page.mouse.wheel(0, 20_000);
      await expect(target).toBeInViewport({ timeout: 500 });
    }).toPass();
  await toEnd();
  // One load on opening and one refused: the failed page isn't requested again while its end stays
  // in view.
  expect(server.seen(LOG)).toHaveLength(2);
  // Returning to the end loads once more.
  await page.mouse.wheel(0, -20_000);
  await expect(page.getByText('Bob left the community')).toBeInViewport();
  await toEnd();
  await expect.poll(() => server.seen(LOG).length).toBe(3);
  await again.click();
  await expect(again).toBeHidden();
  // Both refusals are used up by requests two and three, so the fourth succeeds.
  await expect.poll(() => server.seen(LOG).length).toBe(4);
  const entry = page.getByRole('button', { name: 'Ann pinned a message' }).last();
  await toEnd(entry);

  // A press in the same place right after another would count as a double tap.
  await expect(async () => {
    // If an earlier try has already left the log, only the address is checked again.
    if (page.url().endsWith('/audit/club')) await entry.click({ timeout: 500 });
    await expect(page).toHaveURL(/\/chat\/club/, { timeout: 500 });
  }).toPass();
  await page.goBack();
  await expect(entry).toBeInViewport();
  // Going back must show the loaded entries at the old place without another request.
  expect(server.seen(LOG)).toHaveLength(4);
});
