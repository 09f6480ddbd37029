/*
 * Runs the cache of viewed media against a local HTTP server and real files. `start` loads fresh
 * copies of the modules to imitate a restart, and `view` asks the cache for a file of the test
 * server. Tests set special replies in `answers`, then compare the returned address, the files on
 * disk and the requests in `asked`. Each test begins with an empty cache and a limit of 512 MB.
 */
import fs from 'node:fs';
import http, { type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { fileURLToPath } from 'node:url';
import { renderHook } from '@testing-library/react-native';
import { eventually } from './eventually';
import { endLongWaits } from './short-pauses';

// This must be set before `start` first loads the cache. The space after the comma must not become
// part of the second host.
process.env.EXPO_PUBLIC_GIF_MEDIA_HOSTS = 'media.gifs.test, media2.gifs.test';

// The cache takes only https, for which a test server has no valid certificate.
const overHttp = globalThis.fetch;
globalThis.fetch = (url, init) => overHttp((url as string).replace('https:', 'http:'), init);

// The hook needs the React that renders it, also after `start` has reloaded the modules.
const react: object = require('react');
jest.doMock('react', () => react);

const PUBLIC = { 'cache-control': 'public, max-age=31536000' };

/** Answers by file name. Any other file is public and contains its own name. */
const answers = new Map<string, (response: ServerResponse) => void>();
/**
 * Requests in order of arrival; a file served from the cache adds none.
 */
const asked: string[] = [];
const server = http.createServer(({ url = '' }, response) => {
  const name = url.slice(url.lastIndexOf('/') + 1);
  asked.push(name);
  const answer = answers.get(name);
  if (answer) answer(response);
  else response.writeHead(200, PUBLIC).end(name);
});
// A connection that closes as the app reuses it would look like a fault.
server.keepAliveTimeout = 0;

type Cache = typeof import('@/lib/media-cache');
type Settings = typeof import('@/lib/db');
let api: string;
let cache: Cache;
let db: Settings;

/** Restarts the app with the same files and settings. */
function start(): void {
  // The new `db` module doesn't share its values with the old one, so they are carried over by
  // hand. On the first start there is nothing to carry.
  const kept = db
    ? ['viewedMediaIndex', 'viewedMediaLimitMb'].map((key) => [key, db.kvGet(key)])
    : [];
  // Both modules are loaded in one isolated registry, so the cache uses the same `db` as the
  // tests. The server's address is set before the cache is loaded.
  jest.isolateModules(() => {
    require('@/lib/brand').BRAND.api = api;
    db = require('@/lib/db');
    cache = require('@/lib/media-cache');
  });
  // The index arrives after the cache module has loaded, so these tests need the cache to read it
  // later than that.
  for (const [key, value] of kept) db.kvSet(key as string, value);
}

beforeAll(async () => {
  await new Promise<void>((listening) => server.listen(0, listening));
  // Port 0 lets the system choose a free port, so the address is known only once the server
  // listens, and `start` has to come after it.
  api = `https://localhost:${(server.address() as AddressInfo).port}/api`;
  start();
});
afterAll(() => {
  server.close();
  // Some tests leave answers open, and `close` alone would wait for those connections.
  server.closeAllConnections();
});
beforeEach(async () => {
  answers.clear();
  asked.length = 0;
  // One test leaves the limit at 0, which would keep the next one from caching anything.
  await cache.setViewedMediaLimit(512);
  expect(await cache.clearViewedMediaCache()).toBe(true);
});

const address = (name: string) => `${api}/m/c/c_1/${name}`;
const view = (name: string) => cache.cacheViewedMedia(address(name));
const contentOf = (uri: string | null) => uri && fs.readFileSync(fileURLToPath(uri), 'utf8');
const folder = () => {
  const { Paths } = require('expo-file-system') as typeof import('expo-file-system');
  return `${fileURLToPath(Paths.document.uri)}viewed-media-v1`;
};
/**
 * The folder need not exist before the first download.
 */
const files = () => (fs.existsSync(folder()) ? fs.readdirSync(folder()) : []);

test.each([
  ['API/m/c/c_1/photo.jpg', true],
  ['API/m/e/em_1.png', true],
  ['API/m/c/c_1/photo.jpg?w=3', false],
  ['API/m/c/c_1/photo.jpg#x', false],
  ['API/m/c/c_1/p_photo.jpg', false],
  ['API/m/c/sup_1/photo.jpg', false],
  ['API/chats/c_1', false],
  ['http://media.gifs.test/a.gif', false],
  ['https://media.gifs.test/a.gif?cid=1', true],
  ['https://media2.gifs.test/a.gif', true],
  ['https://media.gifs.test:8443/a.gif', false],
  ['https://ann@media.gifs.test/a.gif', false],
  ['https://example.test/a.gif', false],
  ['c/c_1/photo.jpg', false],
])('%s may be cached: %s', (url, may) => {
  // The port is unknown when the table is built, so `API` is filled in here. The app's own media
  // must have no query or fragment, while a GIF host may have a query but no port or user name.
  expect(cache.canCacheUrl(url.replace('API', api))).toBe(may);
});

test('viewed media are available offline, also after a restart', async () => {
  const uri = await view('a.JPG');
  expect(uri).toMatch(/\/viewed-media-v1\/[a-z0-9]+-[a-z0-9]+\.jpg$/);
  expect(contentOf(uri)).toBe('a.JPG');
  expect(await view('a.JPG')).toBe(uri);
  // Imitates a download that was cut off when the app ended. After the restart only the complete
  // file may remain.
  fs.writeFileSync(`${folder()}/left-over.jpg.part`, 'half');
  start();
  expect(cache.mediaSource(address('a.JPG'))).toMatchObject({ uri, canPersist: true });
  // The body is the file's own name, `a.JPG`, which is 5 bytes.
  expect(await cache.viewedMediaSize()).toBe(5);
  expect(files()).toHaveLength(1);
  expect(asked).toEqual(['a.JPG']);
  // With `true` as the second argument even a file that is already cached gives `null`.
  expect(await cache.cacheViewedMedia(address('a.JPG'), true)).toBeNull();
});

test.each<[string, (response: ServerResponse) => void]>([
  [
    'a private answer',
    (to) => to.writeHead(200, { 'cache-control': 'private, max-age=9' }).end('x'),
  ],
  [
    'a no-cache answer',
    (to) => to.writeHead(200, { 'cache-control': 'Public, No-Cache' }).end('x'),
  ],
  ['an answer without a rule', (to) => to.writeHead(200).end('x')],
  ['a missing file', (to) => to.writeHead(404, PUBLIC).end('x')],
  ['a redirect', (to) => to.writeHead(302, { ...PUBLIC, location: address('other') }).end()],
  ['an empty file', (to) => to.writeHead(200, PUBLIC).end()],
  [
    'a file that is too large',
    (to) => to.writeHead(200, { ...PUBLIC, 'content-length': 600 * 1_048_576 }).write('x'),
  ],
  [
    'a broken connection',
    (to) => {
      // Sends 999 of the promised 1,000 bytes and breaks off only once they are written, so the
      // download fails midway, not at the start.
      to.writeHead(200, { ...PUBLIC, 'content-length': 1_000 }).write('x'.repeat(999), () =>
        to.destroy(),
      );
    },
  ],
])('%s isn’t cached', async (_what, answer) => {
  answers.set('a.jpg', answer);
  // The answer that is too large sends one byte and never ends, so the call must settle without
  // waiting for the body.
  expect(await view('a.jpg')).toBeNull();
  // No partial file may be left behind either.
  expect(files()).toEqual([]);
  expect(cache.cachedMediaUri(address('a.jpg'))).toBeNull();
});

test('only two downloads run at once, and callers of the same file share one', async () => {
  const waiting = new Map<string, ServerResponse>();
  for (const name of ['a', 'b', 'c']) {
    // Keeps each answer open, so a download holds its place until the test ends it.
    answers.set(name, (response) => waiting.set(name, response.writeHead(200, PUBLIC)));
  }
  const all = Promise.all(['a', 'b', 'c', 'a'].map(view));
  await eventually(() => expect([...waiting.keys()].sort()).toEqual(['a', 'b']));
  // Ending `b` frees a place for `c` while `a` is still running.
  waiting.get('b')!.end('b');
  await eventually(() => expect(waiting.has('c')).toBe(true));
  waiting.get('a')!.end('a');
  waiting.get('c')!.end('c');
  const uris = await all;
  expect(uris.map(contentOf)).toEqual(['a', 'b', 'c', 'a']);
  // Four calls lead to three requests, because both calls for `a` wait for the same download.
  expect(asked).toHaveLength(3);
});

test('a dead connection doesn’t hold up other downloads', async () => {
  endLongWaits();
  // `a` never gets an answer and `b` stops halfway, so together they fill both download places. If
  // a time limit didn't free them, the later call for `c` would wait forever.
  answers.set('a', () => undefined);
  answers.set('b', (response) => response.writeHead(200, PUBLIC).write('half'));
  expect(await Promise.all(['a', 'b'].map(view))).toEqual([null, null]);
  expect(files()).toEqual([]);
  jest.restoreAllMocks();
  expect(contentOf(await view('c'))).toBe('c');
});

test('clearing the cache cancels its downloads and deletes all files', async () => {
  await view('kept');
  answers.set('a', (response) => response.writeHead(200, PUBLIC).write('half'));
  const all = Promise.all(['a', 'b', 'c'].map(view));
  // Waits until a partial file is on disk, so that the limit changes in the middle of a download.
  await eventually(() => expect(files().some((name) => name.endsWith('.part'))).toBe(true));
  // The result is the number of bytes still cached.
  expect(await cache.setViewedMediaLimit(0)).toBe(0);
  // Only `a` is certain to be unfinished; `b` and `c` get normal answers and may be done by then.
  expect((await all)[0]).toBeNull();
  expect(files()).toEqual([]);
  expect(await view('kept')).toBeNull();
  expect(cache.getViewedMediaLimit()).toBe(0);
});

test('a mounted view keeps its source, a new one uses the cached copy', async () => {
  const show = (name: string, active = true) => ({ name, active });
  const mount = () =>
    renderHook(
      ({ name, active }: ReturnType<typeof show>) =>
        cache.useViewedMedia(address(name), { active }),
      {
        initialProps: show('a', false),
      },
    );
  const first = mount();
  const source = first.result.current;
  // An inactive view already gets a source but starts no download. Becoming active starts it.
  expect(source).toEqual({ uri: address('a'), canPersist: true, protected: false });
  first.rerender(show('a'));
  await eventually(() => expect(cache.cachedMediaUri(address('a'))).not.toBeNull());
  first.rerender(show('a'));
  // The very same object must come back although a cached copy now exists, since a new source
  // could make the image load again.
  expect(first.result.current).toBe(source);
  first.rerender(show('p_b'));
  expect(first.result.current).toMatchObject({ uri: address('p_b'), protected: true });
  // A new mount has no earlier source to keep, so it starts with the local file.
  expect(contentOf(mount().result.current.uri!)).toBe('a');
  // The protected file was shown but never downloaded into the cache.
  expect(asked).toEqual(['a']);
});

describe('space', () => {
  const MB = 1_048_576;
  /** Files of an earlier run, oldest view first. They are empty; only the index claims a size. */
  function earlierRun(count: number, size: number) {
    const names = Array.from({ length: count }, (_, i) => `f${i}-x.jpg`);
    fs.mkdirSync(folder(), { recursive: true });
    for (const name of names) fs.writeFileSync(`${folder()}/${name}`, '');
    // File `f0` has the oldest view time, 1, and each later file a newer one.
    const entry = (name: string, i: number) => [address(`${i}`), { name, size, viewedAt: i + 1 }];
    // The index goes into the old `db`, and `start` carries it over to the new one.
    db.kvSet('viewedMediaIndex', names.map(entry));
    start();
    return names;
  }

  test('a lower limit deletes the files that were viewed longest ago', async () => {
    earlierRun(5, 100 * MB);
    // Viewing `f0` makes it the newest, so `f1` is now the oldest.
    await view('0');
    // Five files of 100 MB exceed 256 MB until three are gone. `f1`, `f2` and `f3` go, which
    // leaves `f0` and `f4` with 200 MB.
    expect(await cache.setViewedMediaLimit(256)).toBe(200 * MB);
    expect(files()).toEqual(['f0-x.jpg', 'f4-x.jpg']);
    db.kvSet('viewedMediaLimitMb', 300);
    // A stored limit of 300 isn't accepted as it is and reads as 512.
    expect(cache.getViewedMediaLimit()).toBe(512);
  });

  test('the 5001st file replaces the oldest', async () => {
    // At one byte each, the files are far below the size limit, so only the limit on their number
    // can delete one.
    const names = earlierRun(5_000, 1);
    expect(await view('new')).not.toBeNull();
    expect(files()).toHaveLength(5_000);
    expect(files()).not.toContain(names[0]);
  });
});
