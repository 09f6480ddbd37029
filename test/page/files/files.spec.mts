/*
 * Looks through a chat's files as a member or an owner: switching tabs, loading further pages,
 * saving documents and archiving them. `send` fills the chat directly on the server, so tests know
 * exactly what should appear. Requests are then held, refused or aborted to catch the page between
 * asking and receiving.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import { storeFile } from '../../../server/api/media';
import type { LocalServer } from '../../../server/index';
import { landscape } from '../../../server/lively/drawing';
import { expect, test } from '../app.mts';
import { button, en } from '../conversation.mts';

test.use({ user: 'bob' });

const FILES = 'GET /chats/:id/files';

function send(server: LocalServer, kind: 'image' | 'file', count = 1, name?: string) {
  // The document is a web page with a script in it, so opening it instead of saving it would make
  // a difference.
  const bytes = kind === 'image' ? landscape(1, 60, 40) : Buffer.from('<script>alert(1)</script>');
  const type = kind === 'image' ? 'image/png' : 'text/html';
  for (let i = 0; i < count; i += 1) {
    const file = { type, bytes, chat: 'lobby', owner: 'u_ann', name };
    const { key } = storeFile(server.world, file);
    server.write('lobby', 'ann', '', {
      kind,
      media: { key, size: bytes.length, name, w: 3, h: 2 },
    });
  }
}

const tab = (page: Page, name: string) => page.getByRole('radio', { name, exact: true });
const tiles = (page: Page) => page.getByRole('button', { name: /^Photo · / });

test('a page that arrives late doesn’t show under another tab', async ({ page, server, open }) => {
  server.join('lobby', 'bob');
  send(server, 'image', 3);
  send(server, 'file', 1, 'minutes.html');
  // Catches the request for the images, the first tab shown. The test moves on to the documents
  // before that answer arrives, and the images must not appear among them.
  const late = server.hold(FILES);
  await open('/chat/files/lobby');
  await late.arrived;
  await tab(page, en['chat.files.filesId']).click();
  await expect(page.getByText('minutes.html')).toBeVisible();
  late.release();
  await page.waitForTimeout(300);
  await expect(tiles(page)).toHaveCount(0);
  await expect(page.getByText('minutes.html')).toBeVisible();
});

test('scrolling loads further pages, and after a failure a press does', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  send(server, 'image', 140);
  await open('/chat/files/lobby');
  await expect(tiles(page).first()).toBeVisible();
  const cursors = () => server.seen(FILES).map(({ query }) => query.before);
  const scroll = async () => {
    await page.mouse.move(200, 600);
    await page.mouse.wheel(0, 4000);
  };
  // Set after the first page has been shown, so that the refusal hits the second.
  server.refuse(FILES, 500, 'server_error');
  const again = button(page, en['common.tryAgain']);
  // A turn of the wheel may come before the list is ready to load more, so scrolling is repeated
  // until the failure shows.
  await expect(async () => {
    await scroll();
    await expect(again).toBeVisible({ timeout: 100 });
  }).toPass();
  await scroll();
  await page.waitForTimeout(300);
  // The first request has no cursor and the second, which failed, asked for what lies before 100.
  // The scrolling in between must not have added a third.
  expect(cursors()).toEqual([undefined, '100']); // after a failure nothing loads by itself
  await again.click();
  // After the press, scrolling loads by itself again, until the request with cursor 20 brings the
  // last images and no button for more remains.
  await expect
    .poll(async () => {
      await scroll();
      return cursors().at(-1);
    })
    .toBe('20');
  await expect(button(page, en['security.loadMore'])).toHaveCount(0);
});

test('a document is saved under its name, and never opened', async ({ page, server, open }) => {
  server.join('lobby', 'bob');
  send(server, 'file', 1, 'minutes.html');
  await open('/chat/files/lobby?tab=docs');
  const saving = page.waitForEvent('download');
  await page.getByRole('button', { name: 'minutes.html' }).click();
  const download = await saving;
  expect(download.suggestedFilename()).toBe('minutes.html');
  expect(await readFile(await download.path(), 'utf8')).toContain('script');
  // A document opened in a tab of its own would add a second page.
  expect(page.context().pages()).toHaveLength(1);
});

test('a document in a message shows that it loads, loads once, and reports a failure', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  // The name holds 60 spaces, a line break and an invisible mark for text direction, which could
  // push its real ending out of sight. The page has to show and save it as 'minutes. gpj.exe',
  // with the gap reduced to one space and the mark gone.
  const name = `minutes.${' '.repeat(60)}\n\u2067gpj.exe`;
  send(server, 'file', 1, name);
  await open('/chat/lobby');
  const { key } = server.message('lobby', 1).media!;
  const file = page.getByRole('button', { name: /minutes\. gpj\.exe/ });
  await expect(file).toBeVisible();
  const isFile = (url: URL) => url.pathname.endsWith(key!);
  let asked = 0;
  let answer = () => {};
  // Leaves each request open until the test calls `answer`, and then fails it. This keeps the file
  // loading for as long as the test needs.
  await page.route(isFile, async (route) => {
    asked += 1;
    await new Promise<void>((done) => (answer = done));
    await route.abort();
  });
  await file.click();
  await expect(file).toHaveAttribute('aria-busy', 'true');
  await expect.poll(() => asked).toBeGreaterThan(0);
  // The count is noted instead of being expected to be one; what matters is that the second press
  // adds nothing to it.
  const first = asked;
  await page.waitForTimeout(450); // else it would be a double tap
  await file.click();
  await page.waitForTimeout(200);
  expect(asked).toBe(first);
  answer();
  await expect(page.getByText(en['api.offline']).first()).toBeVisible();
  await expect(file).not.toHaveAttribute('aria-busy', 'true');

  // From here on requests reach the server again, so the press after the failure has to succeed.
  await page.unroute(isFile);
  const saving = page.waitForEvent('download');
  await file.click();
  expect((await saving).suggestedFilename()).toBe('minutes. gpj.exe');
});

test('the team can archive a file and take it out again', async ({ page, server, open }) => {
  server.join('lobby', 'bob', { role: 'owner' });
  send(server, 'file', 1, 'minutes.html');
  await open('/chat/files/lobby?tab=docs');
  const archive = page.getByRole('button', { name: en['chat.archiveOrUnarchiveFileId'] });
  await archive.click();
  await expect(page.getByText(en['chat.files.archivedItWillStayInTheCommunityId'])).toBeVisible();
  await tab(page, en['chat.files.archivedId']).click();
  await expect(page.getByText('minutes.html')).toBeVisible();
  // The same button takes the file out again, which leaves the archive empty.
  await archive.click();
  await expect(page.getByText(en['chat.files.noArchivedFilesId'])).toBeVisible();
});

test('the selected tab is visible, and stays in place when content above it loads', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob', { role: 'owner' });
  // Keeps back the content above the tabs, so that their place can be measured before and after it
  // arrives.
  const storage = server.hold('GET /chats/:id/storage');
  await open('/chat/files/lobby?tab=archived');
  const chosen = tab(page, en['chat.files.archivedId']);
  await expect(chosen).toBeInViewport({ ratio: 1 });
  await storage.arrived;
  await expect(page.getByText(en['chat.files.noArchivedFilesId'])).toBeVisible();
  const before = await chosen.boundingBox();
  storage.release();
  await expect(button(page, en['chat.files.addFundsId'])).toBeVisible();
  // Compares position and size exactly, so a shift by even one pixel fails.
  expect(await chosen.boundingBox()).toEqual(before);
});
