/*
 * Plays through the photo viewer in a real browser against a local server. A test first puts
 * members, messages and stored pictures straight into the server's world, then opens an address of
 * the app and acts as bob with keys, mouse or finger. The checks read the page, its address and
 * the requests the server or the page has seen. The world has to be filled before the page opens,
 * so that the first load already holds the messages. The last group repeats the setup on a touch
 * screen of fixed size, because its expected widths follow from that size.
 */
import type { Page } from '@playwright/test';
import { storeFile } from '../../../server/api/media';
import type { LocalServer } from '../../../server/index';
import { landscape } from '../../../server/lively/drawing';
import { expect, test } from '../app.mts';
import { button, en } from '../conversation.mts';
import { doubleTap, drag } from '../finger.mts';

test.use({ user: 'bob' });

/** A photo of 300 x 200 points, and its thumbnail. */
function photo(server: LocalServer, n: number, secret = false) {
  // Draws the picture for the same n in the wanted size, stores it as ann's file in the lobby and
  // gives back its key. One photo thus has two files, and a request for either can be told from
  // the other by its key.
  const keep = (w: number, h: number) =>
    storeFile(server.world, {
      type: 'image/png',
      bytes: landscape(n, w, h),
      chat: 'lobby',
      owner: 'u_ann',
      secret,
    }).key;
  return {
    kind: 'image' as const,
    media: { key: keep(300, 200), tkey: keep(90, 60), w: 300, h: 200 },
  };
}

/**
 * Matches bubbles in the chat, whose names go on with the sender. The list of all media names its
 * photos by day instead, so this pattern doesn't find them there.
 */
const photos = (page: Page) => page.getByRole('button', { name: /^Photo · Ann/ });
const viewer = (page: Page) => page.getByRole('dialog');

test('with keys alone a photo opens, the next one shows, and the focus returns', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  for (const n of [1, 2]) server.write('lobby', 'ann', '', photo(server, n));
  await open('/chat/lobby');
  const first = photos(page).first();
  await first.focus();
  await page.keyboard.press('Enter');
  await expect(viewer(page)).toBeFocused();
  await expect(page.getByText('1 of 2')).toBeVisible();
  // The nearest match may be the dialog itself, so focus on the viewer as a whole counts as inside
  // too.
  const inside = () => page.evaluate(() => !!document.activeElement?.closest('[role=dialog]'));
  // The focus is checked after each press, so that a single step out of the dialog can't go
  // unnoticed when a later one leads back in.
  for (let i = 0; i < 3; i += 1) {
    await page.keyboard.press('Tab');
    expect(await inside()).toBe(true);
  }
  await page.keyboard.press('ArrowRight');
  await expect(page.getByText('2 of 2')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(viewer(page)).toHaveCount(0);
  // The focus must be back on the bubble that was opened, the first one, although the viewer was
  // closed on the second photo.
  await expect(first).toBeFocused();
});

test('a link can’t show a picture in the viewer, but leads to its message', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', '', photo(server, 1));
  // Forty newer messages, all read by bob, put the photo far above the end of the chat. Finding it
  // in the viewport later therefore shows that the link led there.
  for (let i = 0; i < 40; i += 1) server.write('lobby', 'ann', `later ${i}`);
  server.readBy('lobby', 'bob');
  // This is the real address of a stored picture, so the viewer's refusal below can't be put down
  // to a broken address.
  const uri = `${server.api}/m/${server.message('lobby', 1).media!.key}`;
  await open(`/viewer?${new URLSearchParams({ uri })}`);
  await expect(page).toHaveURL(/\/chats$/);
  await expect(viewer(page)).toHaveCount(0);
  // The same picture, now with its chat and the number of its message: 1, as the photo was the
  // first one written. The address ends as that of the chat, with no trace of the viewer.
  await open(`/viewer?${new URLSearchParams({ uri, chat: 'lobby', seq: '1' })}`);
  await expect(photos(page).last()).toBeInViewport();
  await expect(page).toHaveURL(/\/chat\/lobby$/);

  await photos(page).last().click();
  await expect(viewer(page)).toBeVisible();
  // Opened by a click, the viewer does show. A reload then treats its address like a link from
  // outside and falls back to the message.
  await page.reload();
  await expect(photos(page).last()).toBeInViewport();
  await expect(viewer(page)).toHaveCount(0);
});

test('a refused forward keeps the focus, and Escape closes only the list of chats', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.chat('family', { title: 'family' });
  server.join('family', 'bob');
  server.write('lobby', 'ann', '', photo(server, 1));
  await open('/chat/lobby');
  await photos(page).click();
  await button(page, en['chat.forwardId']).click();
  server.refuse('POST /chats/:id/forward', 403, 'forward_not_allowed');
  const family = button(page, 'family').last();
  await family.press('Enter');
  // Without this wait the next two checks could pass before the press has had any effect, as the
  // button is enabled and focused at first anyway.
  await expect.poll(() => server.seen('POST /chats/:id/forward')).toHaveLength(1);
  await expect(family).toBeEnabled();
  await expect(family).toBeFocused();
  // With nothing focused, the key press goes to the body of the page. Escape must still close the
  // list alone and leave the viewer below it open.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  await page.keyboard.press('Escape');
  await expect(page.getByRole('dialog', { name: 'Forward to' })).toHaveCount(0);
  await expect(viewer(page)).toBeVisible();
});

test('a photo leads to all media, and from there back to its place in the chat', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'under the harbour', photo(server, 1));
  // These messages separate the two photos, so the older one is out of sight while the chat stands
  // at its end.
  for (let i = 0; i < 25; i += 1) server.write('lobby', 'ann', `later ${i}`);
  server.write('lobby', 'ann', '', photo(server, 2));
  server.readBy('lobby', 'bob');
  await open('/chat/lobby');
  const choose = async (title: string) => {
    await button(page, en['common.moreOptions']).last().click();
    await page.getByRole('menuitem', { name: title }).click();
  };
  await photos(page).last().click();
  await expect(page.getByText('2 of 2')).toBeVisible();
  await choose(en['viewer.allMediaViewer']);
  await expect(page).toHaveURL(/\/chat\/files\/lobby$/);
  // This list runs from new to old, while the viewer counts from old to new. Its last entry is
  // therefore the older photo, shown as 1 of 2, and its message is the one with the text about the
  // harbour.
  const all = page.getByRole('button', { name: /^Photo · Today/ });
  await expect(all).toHaveCount(2);
  await all.last().click();
  await expect(page.getByText('1 of 2')).toBeVisible();
  await choose(en['viewer.showInChatViewer']);
  await expect(page).toHaveURL(/\/chat\/lobby$/);
  await expect(page.getByText('under the harbour').last()).toBeInViewport();
});

test('a bubble loads only the thumbnail, and a private photo isn’t cached anywhere', async ({
  page,
  server,
  open,
}) => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.chat('lobby', { privateMsg: true });
  const { kind, media } = photo(server, 3, true);
  // The message belongs to bob's private thread, and both of its files were stored as secret.
  server.write('lobby', 'ann', '', { kind, media, thread: 'u_bob' });
  // Listening has to begin before the chat opens, or the first requests for the thumbnail would be
  // missed.
  const asked: string[] = [];
  page.on('request', (request) => asked.push(new URL(request.url()).pathname));
  const wasAskedFor = (key: string) => asked.filter((path) => path.endsWith(key)).length;

  await open('/chat/lobby');
  await expect.poll(() => wasAskedFor(media.tkey)).toBeGreaterThan(0);
  await photos(page).click();
  const large = viewer(page).locator('img').last();
  // The file itself is 300 points wide and its thumbnail 90, so this width can't come from an
  // enlarged thumbnail.
  await expect.poll(() => large.evaluate((img: HTMLImageElement) => img.naturalWidth)).toBe(300);
  // One request in total: the bubble made none for the large file, and the viewer made no second
  // one.
  expect(wasAskedFor(media.key)).toBe(1);
  await page.keyboard.press('Escape');
  await expect(viewer(page)).toHaveCount(0);

  // This function runs inside the page, where variables of the test don't exist, so the key is
  // handed over as an argument.
  const kept = await page.evaluate(async (key) => {
    const places: string[] = [];
    const url = `/api/m/${key}`;
    // With this mode the browser answers from its HTTP cache or not at all, and it is allowed for
    // the same origin only. A rejected request and an answer that isn't ok both mean that nothing
    // was kept.
    const fromCache = fetch(url, { cache: 'only-if-cached', mode: 'same-origin' });
    if (
      await fromCache.then(
        (answer) => answer.ok,
        () => false,
      )
    )
      places.push('HTTP cache');
    // Ignoring the query also finds a copy that was stored under the same path with parameters.
    if (await caches.match(url, { ignoreSearch: true })) places.push('cache storage');
    // Walks through the private file system of the origin, folder by folder, and notes files that
    // end like a picture. Other files there don't count.
    const look = async (folder: FileSystemDirectoryHandle): Promise<void> => {
      for await (const entry of (
        folder as unknown as { values(): AsyncIterable<FileSystemHandle> }
      ).values()) {
        if (entry.kind === 'directory') await look(entry as FileSystemDirectoryHandle);
        else if (/\.(png|jpe?g|webp)$/.test(entry.name)) places.push(entry.name);
      }
    };
    await look(await navigator.storage.getDirectory());
    return places;
  }, media.key);
  expect(kept).toEqual([]);
});

test.describe('with a finger', () => {
  test.use({ hasTouch: true, isMobile: true, viewport: { width: 390, height: 844 } });

  test('a double tap enlarges a photo, a swipe then moves it instead of the page, and a drag closes it', async ({
    page,
    server,
    open,
  }) => {
    server.join('lobby', 'bob');
    for (const n of [1, 2]) server.write('lobby', 'ann', '', photo(server, n));
    await open('/chat/lobby');
    const pull = (by: { x?: number; y?: number }) => drag(page, { x: 195, y: 400 }, by, true);
    // Gives 0 while there is no picture, so that polling goes on instead of failing.
    const width = async () => (await viewer(page).locator('img').first().boundingBox())?.width ?? 0;

    await photos(page).first().tap();
    await expect(page.getByText('1 of 2')).toBeVisible();
    await expect.poll(width).toBe(390);

    await doubleTap(page, { x: 195, y: 400 });
    // The photo fills the width of 390 at first, and a double tap enlarges it 2.5 times: 390 * 2.5
    // = 975.
    await expect.poll(width).toBe(975);
    // The counter must stay at the first photo, since a swipe on an enlarged picture moves the
    // picture.
    await pull({ x: -170 });
    await expect(page.getByText('1 of 2')).toBeVisible();
    await doubleTap(page, { x: 195, y: 400 });
    await expect.poll(width).toBe(390);

    await pull({ y: 100 });
    // The viewer is visible right after the pull in either case. The pause gives it time to close,
    // so that the check means something: 100 points are too few, 200 are enough.
    await page.waitForTimeout(400);
    await expect(viewer(page)).toBeVisible();
    await pull({ y: 200 });
    await expect(viewer(page)).toHaveCount(0);
    await expect(page).toHaveURL(/\/chat\/lobby$/);
  });
});
