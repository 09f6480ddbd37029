/*
 * Tests rules that depend on time and sessions, the check of calls against the contract, and the
 * local server's own tools: its simulated network, its delivery of the app's pages and its made-up
 * world. Before each test an empty server starts; two tests start another one with their own
 * options and close it themselves. Waiting is done with `later`, which moves the server's clock,
 * so limits of minutes or hours are passed at once. Refused calls return objects with `status` and
 * `error`, whereas a broken connection makes the call throw.
 */
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { FIXED_CODE, type LocalServer, startServer } from '../../../server';
import { Device } from './device';

const HOUR = 3_600_000;
let server: LocalServer;
beforeEach(async () => {
  server = await startServer();
});
afterEach(() => server.close());

const verify = { device: 'Phone', device_id: 'abc', platform: 'android' };

test('a sign-in code expires, allows five attempts and can’t be requested twice in a minute', async () => {
  // The device is needed just to make calls; the code belongs to the e-mail address, which no
  // account has.
  const phone = new Device(server, 'ann');
  const email = 'someone@example.com';
  const ask = () => phone.post('/auth/otp', { email });
  const enter = (code: string) => phone.post('/auth/verify', { email, code, ...verify });
  await ask();
  expect(await ask()).toMatchObject({ error: 'wait', detail: expect.any(Number) });
  // Must differ from the real code, or the first attempt would succeed.
  const wrong = server.codeFor(email) === '000000' ? '111111' : '000000';
  for (let i = 0; i < 5; i += 1) expect(await enter(wrong)).toMatchObject({ error: 'wrong_code' });
  // After five wrong attempts even the right code is refused.
  expect(await enter(server.codeFor(email)!)).toMatchObject({ error: 'too_many_attempts' });
  // Past the minute between two requests. The new code then gets too old in the eleven minutes
  // that follow.
  server.later(61_000);
  await ask();
  server.later(11 * 60_000);
  expect(await enter(server.codeFor(email)!)).toMatchObject({ error: 'code_expired' });
  await ask();
  // A fresh code starts with no failed attempts. Nobody has this address yet, so a profile is
  // asked for.
  expect(await enter(server.codeFor(email)!)).toMatchObject({ needs_profile: true });
});

test('a new phone signs the old one out, a computer doesn’t', async () => {
  const old = new Device(server, 'ann');
  const line = await old.listen();
  server.signIn('ann', 'windows');
  expect(await old.get('/me')).toHaveProperty('user');
  await old.post('/auth/otp', { email: 'ann@kelvor.test' });
  // `verify` says android, so this session takes the place of the phone's, which the sign-in on
  // Windows left alone.
  await old.post('/auth/verify', { email: 'ann@kelvor.test', code: FIXED_CODE, ...verify });
  expect(await line.closed).toBe(4001);
  // The reason arrives as a frame before the socket closes, so the app can tell the user.
  expect(line.frames).toEqual([{ type: 'revoked', reason: 'new_device' }]);
  expect(await old.get('/me')).toMatchObject({ status: 401, error: 'session_revoked' });
});

test('a member can have one pending request with three texts, and has to wait after a refusal', async () => {
  server.chat('team', { privateChat: true });
  server.join('team', 'ann', { role: 'owner' });
  server.join('team', 'bob');
  const [ann, bob] = [new Device(server, 'ann'), new Device(server, 'bob')];
  const ask = async () => bob.post('/chats/team/private/requests', { text: 'help' });
  const decide = (id: string, action: string) =>
    ann.post(`/chats/team/private/requests/${id}`, { action });

  const { request } = await ask();
  expect(request.messages).toMatchObject([
    { id: `initial_${request.id}`, position: 1, text: 'help' },
  ]);
  expect(await ask()).toMatchObject({ error: 'private_request_active' });
  const add = (id: string) =>
    bob.post(`/chats/team/private/requests/${request.id}/messages`, { id, text: 'more' });
  // The same id gives the same answer and takes one place. With the initial text and `rq_2` the
  // three places are then full.
  expect(await add('rq_1')).toEqual(await add('rq_1'));
  await add('rq_2');
  expect(await add('rq_3')).toMatchObject({ error: 'private_request_message_limit' });

  expect(await decide(request.id, 'hold')).toEqual({ held: true });
  // Bob isn't told that his request is on hold: for him it is pending, while ann finds it under
  // "held".
  expect((await bob.get('/me/private')).requests[0]).toMatchObject({
    status: 'pending',
    held: false,
  });
  expect((await ann.get('/me/private-requests?status=held')).count).toBe(1);
  expect(await decide(request.id, 'reject')).toEqual({});
  expect(await ask()).toMatchObject({ error: 'private_request_cooldown' });

  server.later(12 * HOUR);
  // Withdrawing, unlike a refusal, brings no waiting time. But withdrawn requests count: with the
  // rejected one there have been five, and the sixth is refused.
  for (let i = 0; i < 4; i += 1) {
    const { request: next } = await ask();
    const withdrawn = await bob.call('DELETE', `/chats/team/private/requests/${next.id}`);
    expect(withdrawn).toEqual({ status: 'cancelled' });
  }
  expect(await ask()).toMatchObject({ error: 'private_request_limit' });
  expect(await ann.post('/chats/team/private/requests', { text: 'me' })).toMatchObject({
    error: 'member_only',
  });
});

test('an accepted request becomes a private chat that closes a day after the last reply', async () => {
  server.chat('team', { privateChat: true });
  server.join('team', 'ann', { role: 'owner' });
  server.join('team', 'bob');
  const [ann, bob] = [new Device(server, 'ann'), new Device(server, 'bob')];
  const line = await bob.listen();
  const { request } = await bob.post('/chats/team/private/requests', { text: 'help' });
  const { chat_id: id } = await ann.post(`/chats/team/private/requests/${request.id}`, {
    action: 'accept',
  });
  // The acceptance is also announced on the socket, and that frame may come after ann's answer.
  await line.settle();
  // `chat_id` is the team where bob asked, `support_chat_id` the new private chat.
  expect(line.frames.at(-1)).toEqual({
    type: 'private_request_accepted',
    chat_id: 'team',
    request_id: request.id,
    support_chat_id: id,
  });
  // The text of the request becomes the first message, followed by a notice of the acceptance.
  expect(server.textsIn(id)).toEqual(['help', 'قُبل طلب المحادثة الخاصة']);
  server.later(23 * HOUR);
  await ann.write(id, 'm_1', 'with what?');
  // 46 hours after the acceptance but 23 after ann's message, so the chat is still open.
  server.later(23 * HOUR);
  expect(await bob.write(id, 'm_2', 'all of it')).toHaveProperty('message');
  // Now 25 hours after ann's message. Bob's own, two hours ago, didn't keep the chat open: the
  // team's replies count.
  server.later(2 * HOUR);
  expect(await bob.write(id, 'm_3', 'hello?')).toMatchObject({
    status: 403,
    error: 'support_closed',
  });
  expect(await bob.post(`/support/${id}/reopen`)).toMatchObject({ error: 'coach_only' });
  expect(await ann.post(`/support/${id}/reopen`)).toMatchObject({ status: 'open' });
});

test('where saving is blocked, members can’t forward messages, the owner can', async () => {
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.write('lobby', 'ann', 'between us');
  // Both belong to the target chat, so the refusal can come only from the chat that the message is
  // taken from.
  server.join('elsewhere', 'ann');
  server.join('elsewhere', 'bob');
  const [ann, bob] = [new Device(server, 'ann'), new Device(server, 'bob')];
  await ann.call('PUT', '/chats/lobby/settings', { no_save: true });
  const forward = { from: 'lobby', seq: 1 };
  expect(await bob.post('/chats/elsewhere/forward', forward)).toMatchObject({
    error: 'forward_not_allowed',
  });
  await ann.post('/chats/elsewhere/forward', forward);
  expect(server.textsIn('elsewhere')).toEqual(['between us']);
  const { chats } = await bob.get('/sync');
  // The app learns from this field that it can't offer to save or forward.
  expect(chats.find(({ id }: { id: string }) => id === 'lobby')).toMatchObject({
    locked_content: true,
  });
});

test('a call outside the contract is refused and logged', async () => {
  server.join('lobby', 'ann', { role: 'owner' });
  const ann = new Device(server, 'ann');
  // Each call from here on breaks one rule. Device returns refusals instead of throwing, so they
  // can simply follow one another.
  await ann.get('/nothing');
  await ann.get('/chats/lobby/messages?limit=40&offset=3');
  await ann.get('/chats/lobby/messages?limit=40&before=2&after=1');
  await ann.write('lobby', 'm_1', 'hi', { status: 'pending' });
  await ann.write('lobby', 'm_1', '', { kind: 'image', media: { key: 'x', w: '3', h: 2 } });
  await ann.call('GET', '/me', undefined, { 'x-lang': 'de' });
  await ann.post('/saved', {});
  const line = await ann.listen();
  line.socket.send('{"type":"typing"}');
  // Sockets give no answer to a bad frame here, so wait until the server has received it before
  // reading the list.
  await line.settle();
  expect(server.mistakes).toEqual([
    'GET /nothing: no call GET /nothing',
    'GET /chats/lobby/messages: query: expected no field "offset"',
    'GET /chats/lobby/messages: query: only one of around, before, after',
    'POST /chats/lobby/messages: body: expected no field "status"',
    'POST /chats/lobby/messages: "media" of kind "image": expected "w": a number from 0 to 20000',
    'GET /me: header x-lang: expected ar, en, fr or es',
    'POST /saved: a body that this call does not have',
    'SOCKET /api/ws: unknown frame {"type":"typing"}',
  ]);
  // Both faulty messages were refused before anything was stored.
  expect(server.textsIn('lobby')).toEqual([]);
});

test('the simulated network can disconnect, replace an answer and delay one', async () => {
  const ann = new Device(server, 'ann');
  const line = await ann.listen();
  server.disconnect();
  // 1006 is what a socket reports when the connection ends without a closing frame, as when a
  // network fails.
  expect(await line.closed).toBe(1006);
  await expect(ann.get('/me')).rejects.toThrow('fetch failed');
  server.reconnect();
  server.answerPage('GET /me');
  // The call gets a web page where JSON belongs, and Device fails to parse it.
  await expect(ann.get('/me')).rejects.toThrow(/JSON/);
  const held = server.hold('GET /me');
  const answer = ann.get('/me');
  // Until the request has arrived, a change of the name wouldn't show whether the answer is made
  // before or after the hold.
  await held.arrived;
  server.user('ann', { name: 'Anna' });
  held.release();
  // The answer has the new name, so it is made on release and not when the request came in.
  expect((await answer).user.name).toBe('Anna');
});

test('every address of the app returns its page, and files with a hash are cached for ever', async () => {
  const pages = fs.mkdtempSync(path.join(os.tmpdir(), 'pages-'));
  fs.mkdirSync(path.join(pages, 'assets'));
  fs.writeFileSync(path.join(pages, 'index.html'), 'page');
  fs.writeFileSync(path.join(pages, 'assets/icon.0a1b.svg'), '<svg/>');
  // The pages are an option at the start, so the server from `beforeEach` can't be used.
  const site = await startServer({ pages });
  const get = async (address: string) => {
    const { status, headers } = await fetch(site.url + address);
    return [status, headers.get('content-type'), headers.get('cache-control')];
  };
  // The page has to be checked again each time, since it names the hashed files, which may be
  // kept.
  const html = [200, 'text/html; charset=utf-8', 'no-cache'];
  expect(await get('/')).toEqual(html);
  // No such file exists; the app itself decides what this address shows.
  expect(await get('/chat/c_1?seq=3')).toEqual(html);
  // Encoded slashes don't lead out of the folder: the address gets the page like others that the
  // app may know.
  expect(await get('/..%2f..%2fetc%2fpasswd')).toEqual(html);
  expect(await get('/assets/icon.0a1b.svg')).toEqual([
    200,
    'image/svg+xml',
    'public, max-age=31536000, immutable',
  ]);
  // A missing asset isn't answered with the page, which a browser would otherwise take for the
  // script.
  expect((await get('/assets/gone.js'))[0]).toBe(404);
  await site.close();
});

test('every account of the made-up world gets its chats in order', async () => {
  const world = await startServer({ world: 'lively' });
  for (const name of ['layla', 'omar', 'sam', 'ingrid']) {
    const guest = new Device(world, name);
    const { chats } = await guest.get('/sync');
    expect(chats.length).toBeGreaterThan(3);
    for (const { id, last_seq: last } of chats) {
      const page = await guest.get(`/chats/${id}/messages?limit=40`);
      // The number in the chat list must match the newest message, or a chat would look unread or
      // incomplete.
      expect(page.messages.at(-1).seq).toBe(last);
      const times = page.messages.map((m: { created_at: number }) => m.created_at);
      // `toSorted` returns a copy, so the original order is compared with the sorted one.
      expect(times).toEqual(times.toSorted((a: number, b: number) => a - b));
    }
  }
  // Reading all this must leave nothing in the server's log.
  expect(world.log).toEqual([]);
  await world.close();
});
