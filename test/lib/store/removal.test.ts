/*
 * Checks the removal of a member, which consists of two calls: a ban that puts the member out, and
 * an unban that lets them join again. Bob's app does the removing, while Ann acts from another
 * device. The tests hold, lose or refuse one of the calls, or restart the app between them. An
 * unfinished removal must be completed, but a ban set by somebody else must never be lifted.
 */
import { type LocalServer, startServer } from '../../../server';
import { eventually } from '../eventually';
import { Device } from '../server/device';
import { type App, quiet, restart, signIn } from './writing-phone';

const CAT = '/chats/lobby/members/u_cat';

let server: LocalServer;
let app: App;

const isBanned = () => server.chat('lobby').banned.has('u_cat');

beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

beforeEach(async () => {
  // The server is shared by all tests, so its record of calls is emptied for the counts below.
  server.calls.length = 0;
  server.world.chats.clear();
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob', { role: 'admin', perms: ['ban'] });
  server.join('lobby', 'cat');
  app = await signIn(server, 'bob', 'lobby');
});
afterEach(async () => {
  await app.logout('ended');
  expect(server.mistakes).toEqual([]);
});

/** Starts to remove cat, and holds back one of the two calls. */
async function removeUntil(half: 'ban' | 'unban') {
  const held = server.hold(`POST ${CAT}/${half}`);
  // The restart may leave this promise rejected, which must not fail the test.
  app.removeMember('lobby', 'u_cat').catch(() => undefined);
  await held.arrived;
  // With the unban held, the ban has already taken effect; with the ban held, nothing has happened
  // yet.
  expect(isBanned()).toBe(half === 'unban');
  return held;
}

test('a removal that was interrupted by closing the app is finished after the restart, so that the member can join again', async () => {
  const held = await removeUntil('unban');
  server.write('lobby', 'ann', 'much has happened since');
  server.loseAnswer(`POST ${CAT}/unban`);
  app = await restart(app, server);
  await eventually(() => expect(isBanned()).toBe(false));
  held.release();
  // The three are the held call, the one after the restart whose answer was lost, and its
  // repetition.
  await eventually(() => expect(server.seen(`POST ${CAT}/unban`)).toHaveLength(3));
  await quiet();
  expect(app.useToast.getState().notice).toBeNull(); // not started by a press

  // The unban isn't repeated: a later ban stays.
  const ann = new Device(server, 'ann');
  server.join('lobby', 'cat');
  await ann.post(`${CAT}/ban`);
  app = await restart(app, server);
  await app.sync(true);
  await quiet();
  expect(isBanned()).toBe(true);
});

test.each([
  ['since', 'unban'],
  ['instead', 'ban'],
] as const)('a ban that another admin has set %s stays, and a notice says so', async (_, half) => {
  const held = await removeUntil(half);
  const ann = new Device(server, 'ann');
  // For "since", Ann lifts Bob's ban, Cat joins and is banned anew. For "instead", Ann's ban is
  // the only one.
  if (half === 'unban') {
    await ann.post(`${CAT}/unban`);
    server.join('lobby', 'cat');
  }
  await ann.post(`${CAT}/ban`);
  app = await restart(app, server);
  await eventually(() => expect(app.useToast.getState().notice?.text).toMatch(/Cat.* is banned/));
  expect(isBanned()).toBe(true);
  held.release();
});

test('a ban that another admin has set before the removal arrives stays', async () => {
  server.loseRequest(`POST ${CAT}/ban`);
  const again = server.hold(`POST ${CAT}/ban`);
  const removal = app.removeMember('lobby', 'u_cat');
  await again.arrived;
  await new Device(server, 'ann').post(`${CAT}/ban`);
  // Bob's repeated ban now finds Cat banned by Ann, so the removal reports false and sends no
  // unban.
  again.release();
  expect(await removal).toBe(false);
  expect(isBanned()).toBe(true);
});

test('a removed member can join again, even if the ban was sent twice and the second found nobody', async () => {
  // The first ban works but its answer is lost, and the repetition gets a 404. That still counts
  // as banned, so the unban follows.
  server.loseAnswer(`POST ${CAT}/ban`);
  server.refuse(`POST ${CAT}/ban`, 404, 'user_not_found');
  expect(await app.removeMember('lobby', 'u_cat')).toBe(true);
  expect(isBanned()).toBe(false);
  expect(server.chat('lobby').members.has('u_cat')).toBe(false);
});
