/*
 * Checks what a tap on a notification does. The payload goes to openFromNotification, and a
 * replaced router notes the address it would open. For calls the local server is asked whether one
 * is still ringing: if so, listeners of the hub get a call frame and no page opens.
 */
import { BRAND } from '@/lib/brand';
import type { PushPayloadRecord } from '@/lib/shell/notification-taps';
import { serverForAll } from '../../local-server';

const server = serverForAll();
let taps: typeof import('@/lib/shell/notification-taps');
let hubListeners: typeof import('@/lib/store/live/hub-events').hubListeners;
/** The addresses that the router was asked to open. */
const opened: unknown[] = [];

beforeAll(async () => {
  BRAND.api = server.api;
  taps = require('@/lib/shell/notification-taps');
  ({ hubListeners } = require('@/lib/store/live/hub-events'));
  const { router } = require('@/lib/navigation') as typeof import('@/lib/navigation');
  // Runs the task at once with a router that just notes addresses. A missing isCurrent counts as
  // current, as undefined is not false; one that returns false drops the task.
  jest.spyOn(router, 'run').mockImplementation((task, isCurrent) => {
    if (isCurrent?.() !== false) task({ push: (href: unknown) => opened.push(href) } as never);
  });
  const { setToken } = require('@/lib/api') as typeof import('@/lib/api');
  await setToken(server.signIn('bob'));
});
beforeEach(() => {
  opened.length = 0;
});

/**
 * Without a seq the address is a plain path, with one it is an object whose seq is a string, even
 * if the payload held a number.
 */
const chat = (id: string, seq?: string) =>
  seq === undefined ? `/chat/${id}` : { pathname: '/chat/[id]', params: { id, seq } };
const request = (params: object) => ({ pathname: '/message-request/[id]', params });
/**
 * 22 characters follow the prefix. One more, as in the row with the added z, and the id is no
 * longer accepted, so the tap opens the chat instead.
 */
const LINK = `dl_${'aB3_-'.repeat(4)}xy`;

// A seq that is not a plain positive number is dropped and the chat opens without it. A support
// chat takes precedence over chat_id, and the seq is then left out. undefined stands for a tap
// that opens nothing.
test.each<[PushPayloadRecord | null, unknown]>([
  [{ type: 'message', chat_id: 'c', seq: '120' }, chat('c', '120')],
  [{ type: 'mention', chat_id: 'c', seq: 120 }, chat('c', '120')],
  [{ type: 'message', chat_id: 'c', seq: '12a' }, chat('c')],
  [{ type: 'message', chat_id: 'c', seq: -5 }, chat('c')],
  [
    { type: 'device_link', id: LINK },
    { pathname: '/device-link/[id]', params: { id: LINK } },
  ],
  [{ type: 'device_link', id: `${LINK}z`, chat_id: 'c' }, chat('c')],
  [
    { type: 'requests', chat_id: 'c' },
    { pathname: '/chat/info/[id]', params: { id: 'c' } },
  ],
  [{ type: 'private_request_accepted', chat_id: 'c', support_chat_id: 's', seq: 3 }, chat('s')],
  [{ type: 'private_request_accepted', chat_id: 'c', seq: 3 }, chat('c', '3')],
  [
    { type: 'private_request', chat_id: 'c', request_id: 'r' },
    request({ id: 'c', request: 'r', reviewer: 'pending' }),
  ],
  [{ type: 'private_request_updated', chat_id: 'c' }, '/private-requests'],
  [{ type: 'private_request_rejected', chat_id: 'c' }, request({ id: 'c' })],
  [
    { type: 'private_request_rejected', chat_id: 'c', request_id: 'r' },
    request({ id: 'c', request: 'r' }),
  ],
  [{ type: 'invites' }, '/invites'],
  [{ type: 'call', chat_id: 'c', seq: 3 }, chat('c')], // the call is over
  [{ type: 'news' }, undefined],
  [{ chat_id: 'c' }, undefined],
  [null, undefined],
])('a tap on the notification %j opens %j', async (data, href) => {
  await taps.openFromNotification(data);
  expect(opened).toEqual(href === undefined ? [] : [href]);
});

test('a tap on the notification of a ringing call lets the app ring', async () => {
  server.chat('dm', { kind: 'dm' });
  server.join('dm', 'bob');
  server.join('dm', 'ann');
  server.ring('dm', 'ann');
  const heard: unknown[] = [];
  // Added after the ring, so the frame it hears comes from the tap.
  hubListeners.add((frame) => heard.push(frame));
  await taps.openFromNotification({ type: 'call', chat_id: 'dm' });
  expect(heard).toMatchObject([{ type: 'call', chat_id: 'dm', from: { name: 'Ann' } }]);
  expect(opened).toEqual([]);
});

test('a tap opens nothing once its user has gone', async () => {
  let isThere = true;
  // Holds the server's answer so that the user can leave while the tap waits for it. Chat c has no
  // ringing call, so the tap would otherwise open the chat, as in the table above.
  const call = server.hold('GET /calls/incoming');
  const tap = taps.openFromNotification({ type: 'call', chat_id: 'c' }, () => isThere);
  await call.arrived;
  isThere = false;
  call.release();
  await tap;
  await taps.openFromNotification({ type: 'invites' }, () => isThere);
  expect(opened).toEqual([]);
});
