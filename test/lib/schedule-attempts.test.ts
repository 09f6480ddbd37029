/*
 * Checks that a scheduled text ends up on the server once, or not at all if it was sent meanwhile,
 * even when answers are lost or calls arrive late. schedule makes an attempt, and scheduled reads
 * back what the server holds as pairs of text and time. The store is set offline, so a second
 * attempt happens only when a test makes it.
 */
import type { MeRecord } from '@/lib/records';
import { serverForAll } from '../local-server';
import { eventually } from './eventually';
import { endLongWaits } from './short-pauses';

const server = serverForAll();
const POST = 'POST /chats/:id/scheduled';
/**
 * An hour from now, and five minutes after that; the names are labels, not times of day.
 */
const NINE = Date.now() + 3_600_000;
const TEN = NINE + 300_000;

type Attempts = typeof import('@/lib/schedule-attempts');
let attempts: Attempts;
beforeEach(async () => {
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  attempts = require('@/lib/schedule-attempts') as Attempts;
  const { setToken } = require('@/lib/api') as typeof import('@/lib/api');
  await setToken(server.signIn('ann'));
  server.join('lobby', 'ann');
  server.chat('lobby').scheduled.clear();
  const { publish } = require('@/lib/store/state') as typeof import('@/lib/store/state');
  // Offline, so that nothing is retried by itself.
  publish({ online: false, me: { id: 'u_ann' } as MeRecord });
});
afterEach(() => jest.restoreAllMocks());

const schedule = (text: string, sendAt: number) =>
  attempts.scheduleInPlace('lobby', { text, sendAt, replyTo: null });
const scheduled = () =>
  [...server.chat('lobby').scheduled.values()].map(({ text, sendAt }) => [text, sendAt]);

/** Fails the next call. The returned function delivers it to the server. */
function delayNextCall(): () => Promise<unknown> {
  const { fetch } = globalThis;
  let deliver = () => Promise.resolve<unknown>(undefined);
  jest.spyOn(globalThis, 'fetch').mockImplementationOnce((...call) => {
    deliver = () => fetch(...call);
    return Promise.reject(new TypeError('Network request failed'));
  });
  // Returns a wrapper because deliver is replaced only once the call is made; returning deliver
  // itself would hand out the empty first version.
  return () => deliver();
}

test.each([
  ['at another time', 'soup', TEN],
  ['with other words', 'soup and bread', NINE],
])(
  'a text that is scheduled again %s after a lost answer exists only once',
  async (_, text, sendAt) => {
    // The server has stored the text by then, but the app sees a failure and can't know that.
    server.loseAnswer(POST);
    await expect(schedule('soup', NINE)).rejects.toThrow();
    await schedule(text, sendAt);
    expect(scheduled()).toEqual([[text, sendAt]]);
  },
);

test('a late attempt that was replaced by another is deleted from the server', async () => {
  endLongWaits(120_000);
  const deliver = delayNextCall();
  await expect(schedule('soup', NINE)).rejects.toThrow();
  await schedule('soup', TEN);
  await deliver();
  // For a moment both exist, since the late call still creates its entry; the app then has to
  // remove the older one.
  expect(scheduled()).toHaveLength(2);
  await eventually(() => expect(scheduled()).toEqual([['soup', TEN]]));
});

test('the same text for the same time is scheduled once, even if the first call arrives last', async () => {
  const deliver = delayNextCall();
  await expect(schedule('soup', NINE)).rejects.toThrow();
  await schedule('soup', NINE);
  await deliver();
  expect(scheduled()).toEqual([['soup', NINE]]);
});

test('a text that is sent while it is being scheduled isn’t posted again later', async () => {
  server.delay(POST, 200, 1);
  // Not awaited, so that giving up happens while the post is still delayed. The answer is awaited
  // before the check, because the list is empty until the post arrives and the check would prove
  // nothing.
  const answer = schedule('soup', NINE);
  attempts.giveUpScheduling('lobby', 'soup');
  await answer;
  await eventually(() => expect(scheduled()).toEqual([]));
});
