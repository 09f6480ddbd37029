/*
 * Checks how the server plays accounts that nobody has signed in to: they call back, answer, run
 * voice rooms, accept requests and talk among themselves. A test triggers something through the
 * server object or a Device, then `until` polls for the effect, often moving the server's clock on
 * meanwhile. Signing in takes an account away from the server, so who has a Device or a `signIn`
 * decides who is played. Fixed values of Math.random steer the choices.
 */
import { WebSocket } from 'ws';
import { ANSWERS } from '../../../server/lively/dialogues';
import type { LocalNews } from '../../../src/platform/meeting/local-frames';
import { serverForAll } from '../../local-server';
import { Device } from './device';

const server = serverForAll({ actors: true });
const lively = serverForAll({ actors: true, world: 'lively' });
afterEach(() => jest.restoreAllMocks());

/**
 * Looks ten times per real second and gives up after a minute with the condition's source in the
 * error. `meanwhile` runs before each pause, so it no longer runs once the condition holds.
 */
const until = async (isSo: () => boolean, meanwhile = () => {}) => {
  const end = Date.now() + 60_000;
  while (!isSo()) {
    if (Date.now() > end) throw new Error(`Never: ${isSo.toString()}`);
    meanwhile();
    await new Promise((done) => setTimeout(done, 100));
  }
};
/**
 * Moves the server's clock on by one second per poll: a simulated minute passes in about six real
 * seconds.
 */
const quickly = () => server.later(1_000);

test('a user who writes "call me" gets one call, even if they ask again while it rings', async () => {
  server.chat('pair', { kind: 'dm' });
  server.join('pair', 'bob');
  server.signIn('ann');
  const { calls } = server.world;
  server.write('pair', 'ann', 'call me');
  await until(() => calls.size === 1, quickly);

  server.write('pair', 'ann', 'call me');
  // The answer in the lobby is the yardstick: once it has come, a second call would have had time
  // to start too.
  server.write('lobby', 'ann', 'still there?');
  server.join('lobby', 'bob');
  await until(() => server.chat('lobby').messages.length > 1, quickly);
  expect(calls.size).toBe(1);
});

test('a member who signs in while typing is no longer played by the server', async () => {
  jest.spyOn(Math, 'random').mockReturnValue(0.1); // the answer begins early
  server.join('yard', 'ann');
  server.join('yard', 'carl');
  const { frames } = await new Device(server, 'ann').listen('/chats/yard/ws');
  server.write('yard', 'ann', 'hello');
  // The clock isn't moved on here, because a jump could carry carl past his typing before he signs
  // in.
  await until(() => frames.some(({ type }) => type === 'typing'));
  server.signIn('carl');

  server.join('garden', 'dora');
  server.write('garden', 'ann', 'and here?');
  await until(() => server.chat('garden').messages.length > 1, quickly);
  expect(server.textsIn('yard')).toEqual(['hello']);
});

test('a voice room’s owner is on its stage and admits speakers, until they sign in themselves', async () => {
  server.join('hall', 'olga', { role: 'owner' });
  server.join('hall', 'ann');
  server.chat('hall', { room: { live: true, mode: 'raise_hand' } });
  const { token } = await new Device(server, 'ann').post('/chats/hall/room/join');
  // The room's token is itself the address of a socket.
  const socket = new WebSocket(token);
  const news: LocalNews[] = [];
  socket.on('message', (data) => news.push(JSON.parse((data as Buffer).toString())));
  // The latest list of people, or undefined until the first one has arrived.
  const people = () => news.flatMap((one) => (one.type === 'people' ? [one] : [])).at(-1)?.people;
  const owner = () => people()?.find(({ uid }) => uid === 'u_olga');
  await until(() => owner()?.stageStatus === 'ON_STAGE');

  socket.send(JSON.stringify({ do: 'raiseHand' }));
  await until(() => news.some((one) => 'answer' in one && one.answer === 'stageRequestApproved'));

  server.signIn('olga');
  // When olga signs in, the one played for her leaves the room and ann remains alone.
  await until(() => people()?.length === 1);
  socket.close();
});

test('an owner accepts new requests to join and to write to the team', async () => {
  server.join('choir', 'paul', { role: 'owner' });
  server.chat('choir', { visibility: 'request', privateChat: true });
  const ann = new Device(server, 'ann');
  expect(await ann.post('/chats/choir/join', {})).toEqual({ status: 'pending' });
  expect(server.chat('choir').members.has('u_ann')).toBe(false);
  // Nobody has signed in as paul, so the server decides in his place.
  await until(() => server.chat('choir').members.has('u_ann'), quickly);

  await ann.post('/chats/choir/private/requests', { text: 'May I bring a friend?' });
  await until(() => [...server.world.requests.values()][0]?.status === 'accepted', quickly);
});

test('a group gets answers in its own language', async () => {
  jest.spyOn(Math, 'random').mockReturnValue(0.3); // picks a member who speaks another language
  lively.signIn('sam');
  const { messages } = lively.chat('g_cocina');
  // Comparing a count with a sequence number works while messages are numbered from 1 without
  // gaps: more messages than `seq` then means that someone has written after sam.
  const { seq } = lively.write('g_cocina', 'sam', '¡Hola!');
  await until(
    () => messages.length > seq,
    () => lively.later(1_000),
  );
  expect(ANSWERS.es).toContain(messages.at(-1)!.text);
});

test('members talk in the chat that a user reads, and rarely elsewhere', async () => {
  jest.spyOn(Math, 'random').mockReturnValue(0.02);
  const { socket } = await new Device(lively, 'sam').listen('/chats/g_cocina/ws');
  const lengths = () =>
    Object.fromEntries(
      [...lively.world.chats.values()].map(({ id, messages }) => [id, messages.length]),
    );
  const before = lengths();
  await until(
    () => lengths().g_cocina! > before.g_cocina! + 2,
    () => lively.later(1_000),
  );
  socket.close();
  // The chat being read may have grown by any number; the others must be exactly as long as
  // before.
  expect(lengths()).toEqual({ ...before, g_cocina: lengths().g_cocina });
});

test('a conversation isn’t repeated among the latest messages', async () => {
  jest.spyOn(Math, 'random').mockReturnValue(0.005); // talks begin at every chance, with the first one allowed
  lively.signIn('sam');
  const before = new Map(
    [...lively.world.chats.values()].map((chat) => [chat, chat.messages.length]),
  );
  const since = () =>
    [...before].map(([{ messages }, length]) => messages.slice(length).map(({ text }) => text));
  await until(
    () => since().some((texts) => texts.length > 6),
    () => lively.later(1_000),
  );
  // A Set drops repeated texts, so a repetition would make its list shorter than the original.
  for (const texts of since()) expect(texts).toEqual([...new Set(texts)]);
});
