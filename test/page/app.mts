/**
 * The page as a visitor meets it, for the page tests to share: each test has a server with a world of its own.
 *
 *   test.use({ user: 'ann', locale: 'ar', colorScheme: 'dark', textSize: 135 });
 *   test('...', async ({ page, server, open }) => {
 *     server.write('lobby', 'bob', 'hello');
 *     await open('/chats');
 */
import { test as base, expect, type Page } from '@playwright/test';
import { type LocalServer, startServer } from '../../server/index';

export { expect };

/** Built by `npm run e2e`, with the showroom in it. While developing, another build can be named. */
export const PAGES = process.env.TEST_PAGES ?? 'dist/test-page';

interface Visit {
  /** The signed-in user, by their name on the server; nobody if it isn't set. */
  user: string | undefined;
  /** The interface text size chosen in the settings, in percent. */
  textSize: number;
  world: 'empty' | 'lively';
  server: LocalServer;
  /** Opens an address of the app, and waits for its first screen. */
  open: (address?: string) => Promise<void>;
}

/** Slows each page down by this factor: PAGE_SLOWNESS=6 shows what a cheap phone would. */
const SLOWNESS = Number(process.env.PAGE_SLOWNESS ?? 1);

export const test = base.extend<Visit>({
  context: async ({ context }, provide) => {
    const slowDown = async (page: Page) => {
      const chrome = await context.newCDPSession(page);
      await chrome.send('Emulation.setCPUThrottlingRate', { rate: SLOWNESS });
    };
    if (SLOWNESS > 1) context.on('page', (page) => void slowDown(page));
    await provide(context);
  },

  user: [undefined, { option: true }],
  textSize: [100, { option: true }],
  world: ['empty', { option: true }],

  server: async ({ world }, provide) => {
    const server = await startServer({ pages: PAGES, world });
    await provide(server);
    const { mistakes } = server;
    await server.close();
    expect(mistakes, 'calls that the server does not know').toEqual([]);
  },

  open: async ({ page, server, user, textSize }, provide) => {
    let isFirst = true;
    await provide(async (address = '/') => {
      if (isFirst && user !== undefined) await signIn(page, server, user);
      if (isFirst && textSize !== 100) {
        await page.goto(`${server.url}/showroom?part=none&size=${textSize}`);
        await expect(page.locator(`[data-kept-size="${textSize}"]`)).toBeAttached();
      }
      isFirst = false;
      await page.goto(server.url + address);
      await expect(page.locator('#splash')).toHaveCount(0);
    });
  },
});

/** Signs the user in before the page opens the app. */
export async function signIn(
  page: Page,
  server: LocalServer,
  user: string,
  platform?: string,
): Promise<void> {
  await page.goto(`${server.url}/_expo/none`); // the app's origin without the app
  await page.evaluate(keepToken, server.signIn(user, platform));
}

/** Runs in the browser, and leaves a session token there as the app's own secure store would. */
async function keepToken(token: string): Promise<void> {
  const name = 'pondo_token';
  const key = await crypto.subtle.generateKey({ name: 'AES-GCM', length: 256 }, false, [
    'encrypt',
    'decrypt',
  ]);
  const iv = crypto.getRandomValues(new Uint8Array(12));
  const data = await crypto.subtle.encrypt(
    { name: 'AES-GCM', iv, additionalData: new TextEncoder().encode(name) },
    key,
    new TextEncoder().encode(token),
  );
  await new Promise((done) => {
    const opening = indexedDB.open('kelvor-secrets', 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore('secrets');
    opening.onsuccess = () => {
      const writing = opening.result.transaction('secrets', 'readwrite');
      writing.objectStore('secrets').put(key, '#key');
      writing.objectStore('secrets').put({ iv, data }, name);
      writing.oncomplete = done;
    };
  });
}

/** Waits until these words are on the page's disk, so that closing it loses none of them. */
export const stored = (page: Page, ...words: string[]): Promise<void> =>
  expect.poll(() => page.evaluate(missingOnDisk, words)).toEqual([]);

/** Runs in the browser, beside SQLite. Unfinished writes are in a second file. */
async function missingOnDisk(words: string[]): Promise<string[]> {
  const EMPTY_FILE = 4096;
  const root = await navigator.storage.getDirectory();
  const folder = await root.getDirectoryHandle('expo-sqlite');
  const filled: File[] = [];
  for await (const handle of folder.values()) {
    const file = await (handle as FileSystemFileHandle).getFile();
    if (file.size > EMPTY_FILE) filled.push(file);
  }
  const [database, journal] = filled;
  if (!database || journal) return words;
  const text = await database.text().catch(() => ''); // it has changed meanwhile
  return words.filter((word) => !text.includes(word));
}

/**
 * Makes the next change at this address, but loses its answer. Unlike after `server.loseAnswer`, no
 * browser repeats the call. `then` runs before the app can look up the result.
 */
export function loseOneAnswer(page: Page, address: string, then?: () => unknown): Promise<unknown> {
  let isLost = false;
  return page.route(address, async (route) => {
    if (isLost || route.request().method() === 'GET') return route.fallback();
    isLost = true;
    await route.fetch();
    then?.();
    return route.abort('connectionreset');
  });
}
