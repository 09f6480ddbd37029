/*
 * Checks that the settings survive restarts, using real storage in a temporary folder. Each
 * `start` stands for a new launch of the app: it drops the loaded modules but keeps the folder.
 * The folder's path has to be in the environment before the first start.
 */
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kelvor-'));
process.env.KELVOR_TEST_DATABASES = folder;
afterAll(() => fs.rmSync(folder, { recursive: true }));

async function start() {
  jest.resetModules();
  const db = require('@/lib/db') as typeof import('@/lib/db');
  // Storage is prepared before the settings module loads, and both come from the same module
  // registry, so they share one `db`.
  await db.prepareStorage();
  return { db, ...(require('@/lib/prefs') as typeof import('@/lib/prefs')) };
}

test('settings survive a restart, and newer ones get their defaults', async () => {
  const first = await start();
  expect(first.usePrefs.getState()).toEqual(first.PREF_DEFAULTS);
  first.db.kvSet('prefs', { textSize: 17, fromTheFuture: 1 });
  await first.db.flushWrites();

  const second = await start();
  second.setPrefs({ chatLines: 3 });
  await second.db.flushWrites();

  // The change to `chatLines` by the second launch kept the stored text size and the key it
  // doesn't know.
  const { usePrefs, PREF_DEFAULTS } = await start();
  expect(usePrefs.getState()).toEqual({
    ...PREF_DEFAULTS,
    textSize: 17,
    chatLines: 3,
    fromTheFuture: 1,
  });
});

test('recent reactions are newest first, without duplicates, at most 24', async () => {
  const { usePrefs, pushRecentEmoji } = await start();
  const recent = () => usePrefs.getState().recentEmoji;
  for (const emoji of ['a', 'b', 'c', 'a']) pushRecentEmoji(emoji);
  expect(recent()).toEqual(['a', 'c', 'b']);
  // With a, c and b this makes 25 different entries, one too many, so the oldest, b, drops out and
  // c becomes the last.
  for (let i = 0; i < 22; i += 1) pushRecentEmoji(`:${i}:`);
  expect(recent()).toHaveLength(24);
  expect(recent().at(-1)).toBe('c');
});
