/*
 * Runs the real push module between a mocked notification service and a local server. `mockPhone`
 * supplies the phone's answers and records what the app asks of it, while `registrations` reads
 * what reached the server. Before each test, `start` loads fresh copies of the app's modules and
 * Bob signs in. A test can call `start` again to imitate the next run, in which only four stored
 * settings survive.
 */
import { type LocalServer, startServer } from '../../../server';
import { eventually } from '../eventually';

jest.unmock('@/platform/push'); // the real module, on the mocked service below

/** The phone's push service: its answers, and what the app has asked for. */
const mockPhone = {
  channels: [] as object[],
  permission: 'granted',
  token: 'token-1',
  tellNewToken: undefined as ((token: { data: string }) => void) | undefined,
  shown: [] as { request: { identifier: string; content: { data: unknown }; trigger: unknown } }[],
  foreground: undefined as (() => Promise<Record<string, boolean>>) | undefined,
};
// Jest moves this call above the imports and lets its factory use outer variables only if their
// names begin with `mock`. The functions read `mockPhone` when they are called, so a test can
// change an answer at any time.
jest.mock('expo-notifications', () => ({
  AndroidImportance: { HIGH: 'high', MAX: 'max' },
  AndroidNotificationVisibility: { PUBLIC: 'public', PRIVATE: 'private' },
  setNotificationChannelAsync: async (id: string, channel: object) =>
    mockPhone.channels.push({ id, ...channel }),
  // Never granted yet, so the outcome depends on the answer to the request below.
  getPermissionsAsync: async () => ({ status: 'undetermined' }),
  requestPermissionsAsync: async () => ({ status: mockPhone.permission }),
  getDevicePushTokenAsync: async () => ({ type: 'android', data: mockPhone.token }),
  addPushTokenListener: (listener: typeof mockPhone.tellNewToken) => {
    mockPhone.tellNewToken = listener;
    // Clearing the field lets a test see that the app has stopped listening.
    return { remove: () => (mockPhone.tellNewToken = undefined) };
  },
  setNotificationHandler: (handler: { handleNotification: typeof mockPhone.foreground }) => {
    mockPhone.foreground = handler.handleNotification;
  },
  getPresentedNotificationsAsync: async () => mockPhone.shown,
  dismissNotificationAsync: async (id: string) => {
    mockPhone.shown = mockPhone.shown.filter(({ request }) => request.identifier !== id);
  },
  dismissAllNotificationsAsync: async () => void (mockPhone.shown = []),
}));

let server: LocalServer;
let api: typeof import('@/lib/api');
let db: typeof import('@/lib/db');
let push: typeof import('@/lib/shell/push');

/** Restarts the app with the settings of the last run. */
function start(): void {
  // On the first start there is no `db` yet. Later the values are read from the old module before
  // it is replaced below.
  const kept = db
    ? ['pushToken', 'pushLang', 'pushCap', 'pushAt'].map((key) => [key, db.kvGet(key)] as const)
    : [];
  jest.isolateModules(() => {
    // The fresh `brand` module must get the address before the modules that talk to the server
    // load.
    require('@/lib/brand').BRAND.api = server.api;
    api = require('@/lib/api');
    db = require('@/lib/db');
    for (const [key, value] of kept) db.kvSet(key, value);
    push = require('@/lib/shell/push');
  });
}

const registrations = () =>
  server.seen('POST /me/push').map(({ body, account }) => [account, body]);
const sent = (name: string, token: string) => [`u_${name}`, { token, platform: 'android' }];

beforeEach(async () => {
  server = await startServer();
  start();
  await api.setToken(server.signIn('bob'));
  Object.assign(mockPhone, { channels: [], permission: 'granted', token: 'token-1', shown: [] });
});
afterEach(async () => {
  expect(server.mistakes).toEqual([]);
  push.forgetPush();
  await server.close();
});

test('the app registers for notifications once per run, and again for a new token', async () => {
  // Two calls at once and one after them must lead to a single request.
  await Promise.all([push.registerPush(), push.registerPush()]);
  await push.registerPush();
  expect(registrations()).toEqual([sent('bob', 'token-1')]);
  expect(mockPhone.channels).toMatchObject([
    { id: 'messages', name: 'Messages', importance: 'high', lockscreenVisibility: 'private' },
    { id: 'mentions', name: 'Mentions', importance: 'high', vibrationPattern: [0, 180, 120, 180] },
    {
      id: 'calls',
      name: 'Calls',
      importance: 'max',
      lockscreenVisibility: 'public',
      bypassDnd: false,
    },
  ]);
  // The listener returns nothing to wait for, so the stored token shows when the second
  // registration is through.
  mockPhone.tellNewToken!({ data: 'token-2' });
  await eventually(() => expect(db.kvGet('pushToken')).toBe('token-2'));
  expect(registrations()).toHaveLength(2);
  expect(await mockPhone.foreground!()).toEqual({
    shouldShowBanner: false,
    shouldShowList: false,
    shouldPlaySound: false,
    shouldSetBadge: false,
  });
});

const DAY = 86_400_000;
// The number includes the registration of the first run, so 1 means that the next run sent
// nothing. Six days are too short for a repetition, seven are enough.
test.each<[string, () => void, number]>([
  ['after 6 days', () => db.kvSet('pushAt', Date.now() - 6 * DAY), 1],
  ['after 7 days', () => db.kvSet('pushAt', Date.now() - 7 * DAY), 2],
  ['in another language', () => db.kvSet('pushLang', 'es'), 2],
  ['with other abilities', () => db.kvSet('pushCap', ''), 2],
  ['with another token', () => (mockPhone.token = 'token-2'), 2],
])('the number of registrations when the next run is %s', async (_when, change, times) => {
  await push.registerPush();
  // Settings must change before `start`, which carries them over. The phone's token lives outside
  // the reloaded modules.
  change();
  start();
  await api.setToken(server.signIn('bob'));
  await push.registerPush();
  expect(registrations()).toHaveLength(times);
});

test('a denied permission ends registering for this run, a failed call doesn’t', async () => {
  mockPhone.permission = 'denied';
  await push.registerPush();
  // The first answer holds for this run, so granting the permission now changes nothing until
  // `forgetPush`.
  mockPhone.permission = 'granted';
  await push.registerPush();
  expect(registrations()).toEqual([]);
  push.forgetPush();
  // The first of the two calls below is lost, and the second must try again.
  server.loseRequest('POST /me/push');
  await push.registerPush();
  await push.registerPush();
  expect(registrations()).toEqual([sent('bob', 'token-1')]);
});

test('a registration that is answered after signing out doesn’t count for the next account', async () => {
  const call = server.hold('POST /me/push');
  const registering = push.registerPush();
  await call.arrived;
  // Bob's request has reached the server but isn't answered yet, so its answer comes when Eve is
  // signed in.
  push.forgetPush();
  await api.setToken(server.signIn('eve'));
  call.release();
  await registering;
  // Bob's late answer must neither start a listener nor mark the phone as registered. Eve's call
  // below therefore sends the same token for her account.
  expect(mockPhone.tellNewToken).toBeUndefined();
  await push.registerPush();
  expect(registrations()).toEqual([sent('bob', 'token-1'), sent('eve', 'token-1')]);
});

test('opening a chat removes its notifications, signing out removes all', async () => {
  const notice = (identifier: string, data: unknown, trigger: unknown = null) => ({
    request: { identifier, content: { data }, trigger },
  });
  // The chat is named in the content's data or, as in `c`, in the payload of the trigger. `d`
  // names no chat and stays until signing out.
  mockPhone.shown = [
    notice('a', { chat_id: 'c_1' }),
    notice('b', { chat_id: 'c_2' }),
    notice('c', null, { type: 'push', payload: { chat_id: 'c_1' } }),
    notice('d', null),
  ];
  await push.clearChatNotifications('c_1');
  expect(mockPhone.shown.map(({ request }) => request.identifier)).toEqual(['b', 'd']);
  push.forgetPush();
  await eventually(() => expect(mockPhone.shown).toEqual([]));
});
