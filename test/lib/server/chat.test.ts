/*
 * Tests messages as clients see them: sending, private threads, the change feed, paging, polls and
 * unread counts. Each test calls `start` first, which creates the server that `afterEach` closes
 * and returns bob's device. State is mostly prepared through the server object and then read
 * through devices, so that the answers of the HTTP calls and the frames of the sockets are what is
 * checked. Ordinary messages are numbered from 1 within a chat, while private ones have numbers
 * from 2 ** 52 and find their place by time.
 */
import { type LocalServer, startServer } from '../../../server';
import { Device } from './device';

let server: LocalServer;
/**
 * Options differ per test, so this can't be a `beforeEach`. The lobby has ann as owner and bob and
 * cem as plain members.
 */
const start = async (options = {}) => {
  server = await startServer(options);
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.join('lobby', 'cem');
  return new Device(server, 'bob');
};
afterEach(() => server.close());

test('a message that is sent again after a lost answer is stored once', async () => {
  const bob = await start();
  // The server still handles this request; the answer alone is lost. The second attempt has the
  // same id and therefore gets the stored message instead of a new one.
  server.loseAnswer('POST /chats/:id/messages');
  await expect(bob.write('lobby', 'm_1', 'hello')).rejects.toThrow('fetch failed');
  const { message } = await bob.write('lobby', 'm_1', 'hello');
  expect(message).toMatchObject({ id: 'm_1', seq: 1, text: 'hello' });
  expect(server.textsIn('lobby')).toEqual(['hello']);
});

test('a private message reaches only its thread and the team', async () => {
  const bob = await start({ now: () => 1_700_000_000_000 }); // all within one millisecond
  server.chat('lobby', { privateMsg: true });
  const [ann, cem] = [new Device(server, 'ann'), new Device(server, 'cem')];
  const lines = await Promise.all([ann, bob, cem].map((one) => one.listen('/chats/lobby/ws')));

  // The upload says that it is private too, since the file has its own address and is checked
  // apart from the message. The explicit content type replaces the JSON one that Device would set.
  const picture = await bob.call(
    'POST',
    '/media?kind=image&chat=lobby&private=1&upload_id=m_1:body',
    Buffer.from('picture'),
    { 'content-type': 'image/png' },
  );
  const { message } = await bob.write('lobby', 'm_1', 'psst', {
    kind: 'image',
    media: { key: picture.key, w: 1, h: 1 },
    private: true,
  });
  // Private messages are numbered from here, so members outside the thread see no gap in the
  // ordinary numbers.
  expect(message.seq).toBe(2 ** 52);
  // Ann names no thread: the message she replies to puts hers into bob's.
  await ann.write('lobby', 'm_2', 'yes?', { private: true, reply_to: message.seq });
  server.write('lobby', 'ann', 'hello everybody');

  // Frames arrive later than the answers to the writes, so wait for them before comparing what was
  // heard.
  await Promise.all(lines.map((line) => line.settle()));
  // Frames without a message text add nothing to the list.
  const heard = lines.map(({ frames }) => frames.flatMap(({ message: m }) => m?.text ?? []));
  expect(heard).toEqual([
    ['psst', 'yes?', 'hello everybody'],
    ['psst', 'yes?', 'hello everybody'],
    ['hello everybody'],
  ]);
  const read = async (who: Device) => {
    const page = await who.get('/chats/lobby/messages?limit=40');
    return [page.has_private, ...page.messages.map((m: { text: string }) => m.text)];
  };
  expect(await read(bob)).toEqual([true, 'psst', 'yes?', 'hello everybody']);
  expect(await read(cem)).toEqual([false, 'hello everybody']);
  const fetchAs = async ({ token }: { token: string }) => {
    const headers = { authorization: `Bearer ${token}` };
    return (await fetch(`${server.api}/m/${picture.key}`, { headers })).status;
  };
  // Cem is signed in but outside the thread, hence 403; 401 is for the caller without a session.
  expect(await Promise.all([ann, bob, cem, { token: '' }].map(fetchAs))).toEqual([
    200, 200, 403, 401,
  ]);

  server.chat('lobby', { privateTo: 'coaches' }); // now the owner alone sees other members' threads
  // Joining again changes the role of an existing member. As an admin cem would belong to the
  // team, but the setting above still keeps the thread from him.
  server.join('lobby', 'cem', { role: 'admin' });
  expect(await read(cem)).toEqual([false, 'hello everybody']);
});

test('the change feed pages through changes, and resets when it no longer has them', async () => {
  const bob = await start({ feedPage: 2, feedLength: 4 });
  server.fill('lobby', ['ann', 'bob'], 50);
  // With `after=50` there are no newer messages to return, so a page differs only by its changes.
  const changes = (cursor: string) =>
    bob.get(`/chats/lobby/messages?limit=40&after=50&change_cursor=${cursor}`);
  // An empty cursor asks for the present position, from which later changes are counted.
  const { change_cursor: first } = await changes('');

  server.edit('lobby', 3, 'three');
  server.delete('lobby', 4);
  server.react('lobby', 5, 'ann', '👍');
  // Three changes and a page of two: the first page has the edit and the deletion, the second the
  // reaction.
  const one = await changes(first);
  expect(one.changed).toMatchObject([{ text: 'three' }, { kind: 'deleted', text: '' }]);
  expect(one.change_has_more).toBe(true);
  const two = await changes(one.change_cursor);
  expect(two.changed).toMatchObject([{ seq: 5, reactions: { '👍': ['u_ann'] } }]);
  expect(two.change_has_more).toBe(false);
  expect((await changes(two.change_cursor)).changed).toEqual([]);

  // Five more edits make eight changes since `first`, but the feed keeps four, so that cursor
  // points to something already dropped.
  for (let seq = 10; seq < 15; seq += 1) server.edit('lobby', seq, 'x');
  const lost = await changes(first);
  expect(lost.change_reset).toBe(true);
  // The list is absent rather than empty, because an empty one would mean that nothing has
  // changed.
  expect(lost).not.toHaveProperty('changed');
});

test('a server without a change feed finds changes by time', async () => {
  const bob = await start({ feed: false });
  server.fill('lobby', ['ann', 'bob'], 50);
  server.edit('lobby', 3, 'too old for the window');
  server.edit('lobby', 45, 'changed');
  // `min_seq` bounds the window: message 3 lies below 11 and is left out although it changed,
  // message 45 is inside. `changed_since=1` lets any time of change through.
  const path = '/chats/lobby/messages?limit=40&after=50&change_cursor=&min_seq=11&changed_since=';
  const page = await bob.get(`${path}1`);
  expect(page.changed).toMatchObject([{ seq: 45, text: 'changed' }]);
  expect(page).not.toHaveProperty('change_cursor');
  expect((await bob.get(`${path}${Date.now() + 1000}`)).changed).toEqual([]);
});

test('pages of history meet without gaps, with a private message between them', async () => {
  const bob = await start();
  server.chat('lobby', { privateMsg: true });
  server.fill('lobby', ['ann', 'bob'], 90);
  // Its number is far above 90, but its time puts it between messages 50 and 51.
  server.write('lobby', 'ann', 'between', {
    thread: 'u_bob',
    createdAt: server.message('lobby', 50).createdAt + 1,
  });
  const texts = async (query: string) => {
    const page = await bob.get(`/chats/lobby/messages?limit=40&${query}`);
    const all = page.messages.map((m: { text: string }) => m.text);
    return [all.length, all[0], all.at(-1), page.has_older, page.has_newer];
  };
  expect(await texts('')).toEqual([40, '51', '90', true, false]);
  // Messages 12 to 50 are 39, and the private one makes 40. Paging by number alone would miss it
  // here.
  expect(await texts('before=51')).toEqual([40, '12', 'between', true, true]);
  expect(await texts('before=12')).toEqual([11, '1', '11', false, true]);
  // The cursor is the private message's own number, and the page goes on from its place in time,
  // with 51.
  expect(await texts(`after=${2 ** 52}`)).toEqual([40, '51', '90', true, false]);
  // Twenty messages before number 30, itself, and nineteen after it: 10 to 49.
  expect(await texts('around=30')).toEqual([40, '10', '49', true, true]);
  server.clearedBy('lobby', 'bob');
  expect(await texts('')).toEqual([0, undefined, undefined, false, false]);
});

test('a quiz hides its answer until the user votes, and a vote is final', async () => {
  const bob = await start();
  const ann = new Device(server, 'ann');
  const quiz = {
    question: 'Two plus two?',
    options: ['3', '4'],
    correct: 1,
    explanation: 'Count.',
  };
  const settings = { anonymous: true, multiple: false, quiz: true, duration: 3600 };
  await ann.post('/chats/lobby/polls', { ...quiz, ...settings });
  const [message] = (await ann.get('/chats/lobby/messages?limit=40')).messages;
  const poll = () => server.asSeenBy('bob', 'lobby', message.seq).poll!;
  await new Device(server, 'cem').post(`/chats/lobby/messages/${message.seq}/vote`, {
    options: [1],
  });
  // The total may be shown before bob votes, but votes per option are null, since they would hint
  // at the answer.
  expect(poll()).toMatchObject({ total: 1, correct: null, explanation: '', revealed: false });
  expect(poll().options.map(({ votes }) => votes)).toEqual([null, null]);

  const vote = (options: number[]) =>
    bob.post(`/chats/lobby/messages/${message.seq}/vote`, { options });
  expect((await vote([0])).message.poll).toMatchObject({
    my_votes: [0],
    correct: 1,
    explanation: 'Count.',
    options: [{ votes: 1 }, { votes: 1 }],
  });
  // An empty list can't take the vote back either.
  expect(await vote([])).toMatchObject({ error: 'quiz_answered' });
  const line = await bob.listen('/chats/lobby/ws');
  // The poll's duration is in seconds, the clock's step in milliseconds: both are one hour.
  server.later(3_600_000);
  await line.settle();
  expect(line.frames).toMatchObject([{ type: 'update', message: { poll: { closed: true } } }]);
});

test('unread counts, mentions and the read position agree on every device', async () => {
  const bob = await start();
  // Opened before the first write, since a socket doesn't receive what was sent earlier.
  const line = await bob.listen();
  const ours = await bob.write('lobby', 'm_1', 'first');
  server.write('lobby', 'ann', 'hey @bob_user');
  server.write('lobby', 'cem', 'me too', { replyTo: ours.message.seq });
  server.write('lobby', 'cem', 'and mail@bob_user is an address');
  const chat = async () => (await bob.get('/sync')).chats[0];
  // Four messages lie past read position 0, bob's own included. Two of them concern him: the @
  // name and the reply. In the mail address a letter stands before the @, so it isn't a mention.
  expect(await chat()).toMatchObject({ unread: 4, unread_mentions: 2, last_read_seq: 0 });
  // The page is limited to the newest mention, yet the numbers and the count cover both unread
  // ones.
  expect(await bob.get('/chats/lobby/mentions?limit=1&unread=1')).toMatchObject({
    messages: [{ seq: 3, mention_kind: 'reply', mention_read: false }],
    has_older: true,
    unread_seqs: [2, 3],
    unread_count: 2,
  });
  await bob.post('/chats/lobby/mentions/read', { seqs: [2] });
  // The second mention disappears with its message, without having been read.
  server.delete('lobby', 3);
  await bob.post('/chats/lobby/read', { seq: 4 });
  expect(await chat()).toMatchObject({ unread: 0, unread_mentions: 0, last_read_seq: 4 });
  await line.settle();
  // Four chat frames for the four messages, then one frame for each of the three steps above.
  expect(line.frames.map(({ type }) => type)).toEqual([
    'chat',
    'chat',
    'chat',
    'chat',
    'mentions_read',
    'mentions_changed',
    'read',
  ]);
});
