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

/** Removes cat as far as to one of the two calls, which doesn't get through. */
async function removeUntil(half: 'ban' | 'unban') {
  const held = server.hold(`POST ${CAT}/${half}`);
  app.removeMember('lobby', 'u_cat').catch(() => undefined);
  await held.arrived;
  expect(isBanned()).toBe(half === 'unban');
  return held;
}

test('a member who was being removed when the app was closed may join again after its next start', async () => {
  const held = await removeUntil('unban');
  server.write('lobby', 'ann', 'much has happened since');
  server.loseAnswer(`POST ${CAT}/unban`);
  app = await restart(app, server);
  await eventually(() => expect(isBanned()).toBe(false));
  held.release();
  await eventually(() => expect(server.seen(`POST ${CAT}/unban`)).toHaveLength(3));
  await quiet();
  expect(app.useToast.getState().notice).toBeNull(); // nobody has pressed anything

  // It is done once: a ban that is meant to stay does.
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
] as const)('a ban that somebody of the team has set %s stays, and is told of', async (_, half) => {
  const held = await removeUntil(half);
  const ann = new Device(server, 'ann');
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

test('a ban stays that somebody of the team has set before a removal got through', async () => {
  server.loseRequest(`POST ${CAT}/ban`);
  const again = server.hold(`POST ${CAT}/ban`);
  const removal = app.removeMember('lobby', 'u_cat');
  await again.arrived;
  await new Device(server, 'ann').post(`${CAT}/ban`);
  again.release();
  expect(await removal).toBe(false);
  expect(isBanned()).toBe(true);
});

test('a member may join again though the ban was sent twice, and the second found nobody', async () => {
  server.loseAnswer(`POST ${CAT}/ban`);
  server.refuse(`POST ${CAT}/ban`, 404, 'user_not_found');
  expect(await app.removeMember('lobby', 'u_cat')).toBe(true);
  expect(isBanned()).toBe(false);
  expect(server.chat('lobby').members.has('u_cat')).toBe(false);
});
