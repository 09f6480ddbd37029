/** Link previews and lesson cards are requested once, however many bubbles show them. */
import http from 'node:http';
import type { AddressInfo } from 'node:net';
import * as time from '@/platform/time';

/**
 * Paths in order of arrival, without the /api prefix. Emptied before each test, so a test counts
 * its own requests.
 */
let asked: string[] = [];
let status = 200;
const server = http.createServer({ keepAliveTimeout: 0 }, ({ url = '' }, response) => {
  asked.push(url.replace('/api', ''));
  const { searchParams } = new URL(url, 'http://localhost');
  const answer = { title: searchParams.get('url')?.split('/')[3], duration: 5 };
  response.writeHead(status).end(JSON.stringify(status === 200 ? answer : { error: 'sorry' }));
});

type Lessons = typeof import('@/ui/message/lesson-card');
type Previews = typeof import('@/ui/message/link-preview');
let lessons: Lessons;
let previews: Previews;

beforeAll(async () => {
  await new Promise<void>((listening) => server.listen(0, listening));
  const { port } = server.address() as AddressInfo;
  // The port is known only once the server listens. The address is set before the two modules are
  // required, so it is in place even if they read it while loading.
  require('@/lib/brand').BRAND.api = `http://localhost:${port}/api`;
  lessons = require('@/ui/message/lesson-card');
  previews = require('@/ui/message/link-preview');
});
afterAll(() => {
  server.close();
  server.closeAllConnections();
});
beforeEach(() => {
  asked = [];
  status = 200;
});

test('a link preview is requested once, even if that failed', async () => {
  const page = 'https://a.test/summer?a=1&b=2';
  const answers = await Promise.all([previews.loadPreview(page), previews.loadPreview(page)]);
  expect(answers).toEqual([
    previews.knownPreview(page),
    expect.objectContaining({ title: 'summer?a=1&b=2' }),
  ]);
  expect(await previews.loadPreview('https://a.test/')).toBeNull(); // has no title
  // The failed answer is kept as null: the next call gets null too although the server works
  // again, and the link appears only once in the list of requests.
  status = 500;
  expect(await previews.loadPreview('https://a.test/lost')).toBeNull();
  status = 200;
  expect(await previews.loadPreview('https://a.test/lost')).toBeNull();
  expect(asked.map((url) => url.split('?')[1])).toEqual(
    [page, 'https://a.test/', 'https://a.test/lost'].map((url) => `url=${encodeURIComponent(url)}`),
  );
});

test('a lesson card is cached for a minute for each account, but not after a failure', async () => {
  const clock = jest.spyOn(time, 'steadyNow').mockReturnValue(1000);
  const load = (lesson: string, user = 'u_ann') => lessons.loadLessonCard(user, 'a/b', lesson);
  status = 404;
  // This failure is the first of the three requests counted below. The two simultaneous loads for
  // u_ann share the second, and u_bob needs the third.
  await expect(load('one')).rejects.toThrow('sorry');
  status = 200;
  await Promise.all([load('one'), load('one'), load('one', 'u_bob')]);
  expect(asked).toEqual(Array(3).fill('/chats/a%2Fb/lessons/one/card'));
  // The cards were loaded at 1000, so at 61,001 they are 60,001 ms old, just over a minute.
  clock.mockReturnValue(61_001);
  await load('one');
  expect(asked).toHaveLength(4);

  // The clock stands still here, so no card gets too old. With "one" for both accounts these make
  // 201 cards, and what leaves the cache does so because of their number.
  for (let n = 0; n < 199; n += 1) await load(`more ${n}`);
  asked = [];
  await load('more 0');
  await load('one'); // the oldest has left the cache
  expect(asked).toHaveLength(1);
  clock.mockRestore();
});
