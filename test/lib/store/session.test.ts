/*
 * Checks what a session leaves behind and what it keeps: starts from the stored data, sign-outs
 * under bad conditions, and answers that arrive too late. The app runs against a local server and
 * a real database, whose contents the tests read as rows through leftOnDevice() or as raw bytes
 * through files(). Writes are queued, so flushWrites() has to come before a look at the tables or
 * a restart that relies on them. After a sign-out only the settings of the device may remain.
 */
import fs from 'node:fs';
import path from 'node:path';
import { beforeAnswer } from '../../before-answer';
import { serverForAll } from '../../local-server';
import { eventually } from '../eventually';
import { type App, quiet, restart, signIn } from './writing-phone';

// In a page the storage may run in another tab: calls to it are copied, which functions can't be.
jest.mock('@/platform/sqlite-tabs', () => ({
  ...jest.requireActual<object>('@/platform/sqlite-tabs'),
  inOneTab: (_open: unknown, work: (call: unknown) => unknown) => async (call: unknown) =>
    work(structuredClone(call)),
}));

const server = serverForAll();
let app: App;

const state = () => app.useStore.getState();

beforeEach(async () => {
  // The server outlives the single test, so a fault or a cut connection left by the last one would
  // hit this sign-in.
  server.liftFaults();
  server.reconnect();
  server.world.chats.clear();
  server.fill('lobby', ['ann', 'bob'], 3);
  server.join('lobby', 'eve');
  app = await signIn(server, 'bob', 'lobby');
});
afterEach(async () => {
  server.reconnect();
  await app.logout();
});

/** Everything that the device still knows, as text. */
async function leftOnDevice(): Promise<string> {
  // Without this, writes still waiting would be missing from the rows, and a trace of the account
  // could go unnoticed.
  await app.flushWrites();
  const tables = ['kv', 'chats', 'messages', 'outbox', 'private_request_outbox'];
  const rows = await Promise.all(tables.map((table) => app.readRows(`SELECT * FROM ${table}`)));
  return JSON.stringify(rows);
}

test('a start without a network shows the last chats and messages', async () => {
  await eventually(() => expect(state().msgs['lobby']).toHaveLength(3));
  await quiet();
  await app.flushWrites();
  // The network is cut before the restart, so everything shown afterwards must come from the disk.
  server.disconnect();
  app = await restart(app, server);
  expect(state()).toMatchObject({
    ready: true,
    authed: true,
    me: { id: 'u_bob' },
    chatOrder: ['lobby'],
  });
  await app.openChat('lobby');
  expect(state().msgs['lobby']!.map((message) => message.text)).toEqual(['1', '2', '3']);
});

test('several refused calls at once sign out once, and nothing of the account is left', async () => {
  app = await restart(app, server);
  await app.openChat('lobby');
  // This setting belongs to the device, not to the account, and has to survive the sign-out below.
  app.kvSet('interfaceFontPercent', 125);
  server.disconnect();
  // Offline, the text stays in the outbox, which gives the sign-out something private to erase
  // there too.
  app.sendText('lobby', 'my secret');
  await eventually(() => expect(app.outboxAll()).toHaveLength(1));
  server.reconnect();
  const logins = server.seen('POST /auth/logout').length;
  // Every path is refused, and often enough for the three calls below and their repetitions, so
  // that several of them report the ended session at the same time.
  server.refuse('*', 401, 'session_expired', { times: 50 });
  await eventually(async () => {
    await Promise.allSettled([app.refreshMe(), app.sync(true), app.openSaved()]);
    expect(state()).toMatchObject({ authed: false, revokedReason: 'ended' });
  });
  server.liftFaults();
  await app.logout(); // joins the running one
  // The call may be missing altogether, as the session is already refused, but it must not be made
  // once for each refused request.
  expect(server.seen('POST /auth/logout').length - logins).toBeLessThanOrEqual(1);
  expect(state()).toMatchObject({ me: null, chats: {}, msgs: {}, openChatId: null });
  const left = await leftOnDevice();
  expect(left).toContain('interfaceFontPercent');
  expect(left).not.toMatch(/secret|lobby|bob/i);
});

describe('a disk so full that it takes no deletion', () => {
  const fill = async () => {
    await eventually(() => expect(state().msgs['lobby']).toHaveLength(3));
    app.kvSet(app.INTERFACE_FONT_KEY, 120);
    // The setting must be on the disk before transactions start to fail; later it couldn't be
    // written.
    await app.flushWrites();
    const database = (await app.prepareStorage())!;
    // Every transaction now fails, so the rows can't be deleted in the usual way.
    return jest.spyOn(database, 'withTransactionAsync').mockRejectedValue(new Error('full'));
  };

  test('gets a new database with only the device’s settings', async () => {
    await fill();
    await app.logout();
    expect(await leftOnDevice()).not.toMatch(/lobby|bob/i);
    expect(await leftOnDevice()).toContain('120');
  });

  test('is cleared by the next start if even that fails', async () => {
    const clearing = await fill();
    const sqlite = require('../../sqlite').default as { deleteDatabaseAsync: () => Promise<void> };
    // Now the way out is blocked as well: neither the rows nor the whole database can be deleted.
    // The user is signed out all the same, and the chats stay on the disk until the restart below
    // clears them.
    const removal = jest.spyOn(sqlite, 'deleteDatabaseAsync').mockRejectedValue(new Error('busy'));
    await app.logout();
    expect(state().authed).toBe(false);
    expect(await leftOnDevice()).toMatch(/lobby/);
    clearing.mockRestore();
    removal.mockRestore();
    app = await restart(app, server);
    await eventually(async () => expect(await leftOnDevice()).not.toMatch(/lobby|bob/i));
  });
});

/** The device's files, as a finder of the phone could read them. */
const files = () =>
  fs
    .readdirSync(process.env.KELVOR_TEST_DATABASES!)
    .map((name) => fs.readFileSync(path.join(process.env.KELVOR_TEST_DATABASES!, name), 'latin1'))
    .join('');

test('messages of a private chat with the team are never written to the disk', async () => {
  const closesAt = Date.now() + 3_600_000;
  const support = { closed: false, closesAt, student: 'u_bob', coach: 'u_ann' };
  server.chat('sup_1', { kind: 'support', parent: 'lobby', support });
  server.join('sup_1', 'ann');
  server.join('sup_1', 'bob');
  server.write('sup_1', 'ann', 'about your diagnosis');
  await eventually(() => expect(state().chats).toHaveProperty('sup_1'));
  await app.openChat('sup_1');
  await eventually(() => expect(state().msgs['sup_1']).toHaveLength(1));
  server.write('sup_1', 'ann', 'and your diagnosis is');
  // The word has now arrived in three ways: in the loaded history, in a live message and in an
  // edit. None of them may reach the files.
  server.edit('sup_1', 1, 'about the diagnosis');
  await eventually(() => expect(JSON.stringify(state().msgs)).toMatch(/the diagnosis.*your diag/));
  app.markRead('sup_1', 2);
  expect(files()).not.toContain('diagnosis'); // as a kill would leave them
  await quiet();
  await app.flushWrites();
  // The chat's id is in the files, which shows that the writes did happen. Without this check, the
  // missing word would prove little.
  expect(files()).toContain('sup_1');
  expect(files()).not.toContain('diagnosis');
});

test('deleted texts can’t be read from the files either', async () => {
  server.disconnect();
  app.sendText('lobby', 'my secret');
  // The text has to be on the disk first, or its absence at the end would say nothing about
  // deletion. A deleted row can leave its bytes in a database file, which is why the raw files are
  // searched and not the tables.
  await eventually(() => expect(files()).toContain('my secret'));
  server.reconnect();
  await app.sync(true);
  await eventually(() => expect(server.textsIn('lobby')).toContain('my secret'));
  await app.logout();
  expect(files()).not.toMatch(/my secret|lobby/);
});

test('signing out works without a network, even if the secure store fails', async () => {
  const secrets = require('expo-secure-store');
  // The token can't be deleted from the secure store at the first attempt. The restart below must
  // still not sign the user in again.
  jest.spyOn(secrets, 'deleteItemAsync').mockRejectedValueOnce(new Error('locked'));
  server.disconnect();
  await app.logout();
  expect(state()).toMatchObject({ authed: false, revokedReason: null });
  expect(await leftOnDevice()).not.toMatch(/lobby|bob/i);
  app = await restart(app, server);
  expect(state().authed).toBe(false);
});

test('an older answer about the account doesn’t replace a newer one', async () => {
  // The second request is made and answered while the first answer is still held back. The older
  // one is then delivered last and must not undo the new name.
  beforeAnswer('/me', async () => {
    server.user('bob', { name: 'Robert' });
    await app.refreshMe();
  });
  await app.refreshMe();
  expect(state().me!.name).toBe('Robert');
  // Users aren't reset between the tests, so the name is put back for the next one.
  server.user('bob', { name: 'Bob' });
});

test('an answer without a name keeps the known one', async () => {
  server.user('bob', { name: undefined });
  await app.refreshMe();
  expect(state()).toMatchObject({ needsProfile: false, me: { name: 'Bob' } });
  server.user('bob', { name: 'Bob' });
});

test('the notice after a sign-out gives its most serious reason', async () => {
  // The three sign-outs overlap, since the first two aren't awaited. "deleted" wins although it is
  // neither the first nor the last reason.
  void app.logout();
  void app.logout('deleted');
  await app.logout('ended');
  expect(state()).toMatchObject({ authed: false, revokedReason: 'deleted' });
});

test('a hotel’s sign-in page doesn’t count as a sent code', async () => {
  // Such a page can come with a successful status, so the content of the answer has to be checked
  // too. The second request shows that a new attempt works.
  server.answerPage('POST /auth/otp');
  await expect(app.requestOtp('bob@kelvor.test')).rejects.toThrow('bad_answer');
  await app.requestOtp('bob@kelvor.test');
});

test('a failed first request for the account leaves the session working', async () => {
  await app.logout();
  app.kvSet('pending_invite', 'abc');
  server.refuse('GET /me', 500, 'server_error');
  // The sign-in reports the error of its first request, but the token is kept: the chats are
  // loaded and the socket opens nevertheless.
  const signing = app.finishDeviceLogin({ token: server.signIn('eve'), needs_profile: false });
  await expect(signing).rejects.toMatchObject({ status: 500 });
  await eventually(() => expect(state().chats).toHaveProperty('lobby'));
  expect(app.kvGet('pending_invite')).toBe('abc'); // opened once somebody is signed in
  await eventually(() => expect(server.world.hub.isOpen('u_eve')).toBe(true));
});

test('an answer from the last session changes nothing in this one', async () => {
  // Both requests belong to Bob's session, and their answers are held back until it has ended. The
  // saved chat is released while nobody is signed in, the account only after Eve has signed in.
  const held = server.hold('GET /me');
  const heldSaved = server.hold('POST /saved');
  const late = app.refreshMe();
  const lateSaved = app.openSaved();
  await Promise.all([held.arrived, heldSaved.arrived]);
  await app.logout('ended');
  heldSaved.release();
  await lateSaved;
  expect(state().chats).toEqual({});
  await app.finishDeviceLogin({ token: server.signIn('eve'), needs_profile: false });
  held.release();
  // The late call may succeed or fail; what counts is that Bob replaces Eve neither in the state
  // nor in the stored account.
  await late.catch(() => undefined);
  expect(state().me!.id).toBe('u_eve');
  expect(app.kvGet<{ id: string }>('me')!.id).toBe('u_eve');
});
