/*
 * Sends each kind of message from Bob's app to a local server and compares three things: what the
 * chat shows at once, what the request contains, and what the server confirms. shown() reads the
 * first and the last from the state, posted() the body of the latest request. The server and the
 * sign-in are shared by all tests, and the numbers in the lobby go on from one test to the next,
 * so their order matters.
 */
import { type LocalServer, startServer } from '../../../server';
import { eventually } from '../eventually';
import { shortenPauses } from '../short-pauses';
import { type App, picked, signIn } from './writing-phone';

let server: LocalServer;
let app: App;

const POST = 'POST /chats/:id/messages';
const shown = () => app.useStore.getState().msgs['lobby'] ?? [];
const posted = () => server.seen(POST).at(-1)!.body as Record<string, unknown>;

beforeAll(async () => {
  server = await startServer();
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  server.chat('lobby', { privateMsg: true });
  app = await signIn(server, 'bob', 'lobby');
});
// A request that the server considers wrong fails the test that made it, even if the app coped
// with the answer.
afterEach(() => expect(server.mistakes).toEqual([]));
afterAll(async () => {
  await app.logout('ended');
  await server.close();
});

test('a reply to a private message is private, and doesn’t ask the assistant', async () => {
  const secret = server.write('lobby', 'ann', 'psst', { thread: 'u_bob' });
  await eventually(() => expect(shown().at(-1)?.text).toBe('psst'));
  // The options ask for the assistant and pass custom emoji on purpose: in a private reply both
  // must be missing from the request. Privacy and thread come from the message replied to, without
  // an option of their own.
  app.sendText('lobby', 'what?', { replyTo: shown().at(-1), askBot: true, ents: [] });
  expect(shown().at(-1)).toMatchObject({
    private: true,
    private_thread: 'u_bob',
    reply_to: secret.seq,
    reply_preview: { name: 'Ann', text: 'psst', kind: 'text' },
  });
  await eventually(() => expect(shown().at(-1)?.seq).toBeGreaterThan(secret.seq!));
  expect(Object.keys(posted())).not.toEqual(expect.arrayContaining(['ents']));
  expect(posted()).not.toHaveProperty('ask_bot');
  await expect(
    app.scheduleText('lobby', { text: 'later', sendAt: Date.now() + 1e6, replyTo: shown()[0] }),
  ).rejects.toThrow('private_not_allowed');
});

test('a text can have custom emoji and ask the assistant', async () => {
  app.sendText('lobby', 'x?', { askBot: true, ents: [{ o: 0, l: 1, e: 'em_1' }] });
  // The number is 1 although two private messages came before, because those are numbered in a
  // range of their own.
  await eventually(() => expect(shown().at(-1)).toMatchObject({ text: 'x?', seq: 1 }));
  expect(posted()).toMatchObject({ ask_bot: true, ents: [{ o: 0, l: 1, e: 'em_1' }] });
});

test('a place in a lesson is sent in whole seconds', async () => {
  app.sendLessonRef('lobby', 'l_1', 'Candles', 75.6, '');
  await eventually(() => expect(shown().at(-1)?.seq).toBe(2));
  // 75.6 seconds are rounded to 76, not cut to 75.
  expect(posted()).toMatchObject({ kind: 'lesson', media: { lesson_id: 'l_1', t: 76 } });
  expect(app.useStore.getState().chats['lobby']!.last_text).toBe('🎓 Candles');
});

test('an uploaded video is sent under the id of its upload', async () => {
  const key = 'c/lobby/film.mp4';
  const id = `cv_${'a'.repeat(32)}`;
  const media = { key, size: 9, w: 4, h: 3, duration: 2 };
  // The file is placed on the server directly, as if Bob's upload had finished. The message keeps
  // the id of the upload from pending to sent, so the entry on the screen is updated and not
  // doubled.
  server.world.files.set(key, {
    key,
    type: 'video/mp4',
    bytes: Buffer.from('film'),
    chat: 'lobby',
    owner: 'u_bob',
    at: 0,
  });
  app.sendUploadedVideo('lobby', { id, media, text: 'our trip' });
  expect(shown().at(-1)).toMatchObject({ id, status: 'pending' });
  await eventually(() => expect(shown().at(-1)).toMatchObject({ id, seq: 3 }));
});

describe('a GIF', () => {
  const gif = { url: 'https://gifs.example/1.gif', w: 4, h: 3, id: 'g1' };

  test('is sent once, after earlier texts', async () => {
    // The text's request is held while the GIF is sent. The GIF has to wait for it: the text
    // becomes number 4 and the GIF 5.
    const text = server.hold(POST);
    app.sendText('lobby', 'before');
    await text.arrived;
    const sent = app.sendGif('lobby', 'gif', gif);
    text.release();
    await sent;
    expect(shown().slice(-2)).toMatchObject([{ text: 'before' }, { kind: 'gif', seq: 5 }]);
  });

  test('leaves nothing after a failure', async () => {
    const before = shown().length;
    server.refuse(POST, 500, 'server_error');
    await expect(app.sendGif('lobby', 'gif', gif)).rejects.toThrow('server_error');
    // A failed GIF is reported to the caller by the rejection, so neither the chat nor the outbox
    // may keep it for a later retry.
    expect(shown()).toHaveLength(before);
    expect(app.outboxAll()).toEqual([]);
  });
});

test('scheduling a text is repeated until the server confirms it', async () => {
  const at = Date.now() + 60_000;
  // The first answer is a web page and not the server's own, so it confirms nothing and the
  // request is made a second time.
  server.answerPage('POST /chats/:id/scheduled');
  await app.scheduleText('lobby', { text: 'later', sendAt: at, id: 's1' });
  expect(server.seen('POST /chats/:id/scheduled')).toHaveLength(2);
});

test('a poll is posted once even if its answer is lost, and a second one is posted as well', async () => {
  const { inputOf, postPoll, EMPTY_POLL } =
    require('@/ui/polls/poll-form') as typeof import('@/ui/polls/poll-form');
  const polls = 'POST /chats/:id/polls';
  const rows = ['Gold', 'Oil'].map((text, id) => ({ id, text }));
  const post = (question: string) => postPoll('lobby', inputOf({ ...EMPTY_POLL, question, rows }));
  const posted = () => server.textsIn('lobby').filter((text) => text.startsWith('What'));

  shortenPauses();
  server.answerPage(polls);
  await expect(post('What next?')).rejects.toThrow('unclear');
  // This time the server posts the poll and only the answer is lost. The question is sent at least
  // three times in all, and still there is just one poll.
  server.loseAnswer(polls);
  await expect(post('What next?')).resolves.toMatchObject({ message: { text: 'What next?' } });
  expect(posted()).toEqual(['What next?']);
  // Another question is a new poll and must not be taken for a repetition of the first.
  await post('What now?');
  expect(posted()).toEqual(['What next?', 'What now?']);
  jest.restoreAllMocks();
});

test('a posted message is found behind private ones and many newer ones', async () => {
  const { findPosted } = require('@/lib/posted') as typeof import('@/lib/posted');
  server.join('club', 'bob');
  const first = server.write('club', 'ann', 'first');
  server.write('club', 'ann', 'psst', { thread: 'u_bob' });
  // The public messages run from 1 to 91, and "89" is the last of them. The private one has a
  // number far outside that range, so a search that took it for the next place would skip all 90.
  for (let i = 0; i < 90; i += 1) server.write('club', 'ann', String(i));
  const found = await findPosted('club', first.seq!, ({ text }) => text === '89');
  expect(found?.text).toBe('89');
});

test('in a chat where the user has no role nothing is shown or sent', async () => {
  const before = server.seen(POST).length;
  await app.sendImage('nowhere', { uri: picked('a.jpg', '9x9'), w: 9, h: 9 });
  app.sendText('nowhere', 'hello');
  // Not even an empty list may be created for the chat, for the picture or for the text.
  expect(app.useStore.getState().msgs).not.toHaveProperty('nowhere');
  expect(server.seen(POST)).toHaveLength(before);
});
