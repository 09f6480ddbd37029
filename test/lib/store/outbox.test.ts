/*
 * Sends messages from bob's phone to a local server and checks that each one ends up where it
 * should, whatever goes wrong on the way. A test writes through the app's send calls, disturbs the
 * server with holds, refusals, lost answers or a cut connection, and then compares the bubbles on
 * screen, the texts at the server and the entries left in the outbox. One server serves all the
 * tests, while the app is replaced at each sign-in and restart. Sending goes on in the background,
 * so results are polled with eventually, and quiet gives an unwanted effect time to show.
 */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import { type LocalServer, startServer } from '../../../server';
import { eventually } from '../eventually';
import {
  type App,
  contentOf,
  emptyCache,
  keptFiles,
  picked,
  quiet,
  restart,
  signIn,
} from './writing-phone';

let server: LocalServer;
let app: App;

const POST = 'POST /chats/:id/messages';
const UPLOAD = 'POST /media';

/**
 * Reads app anew on each call, because restart() puts another one in its place. A state kept in a
 * variable across a restart would belong to the closed app.
 */
const state = () => app.useStore.getState();
const lobby = () => state().chats['lobby'];
/** The messages after ann's welcome. */
const shown = () => (state().msgs['lobby'] ?? []).slice(1);
/**
 * Pairs each text with its seq or, while it has none, with its status: ['hello', 'pending'] turns
 * into ['hello', 2]. A message with neither gives undefined.
 */
const bubbles = () => shown().map(({ text, seq, status }) => [text, seq ?? status]);
const arrived = () => server.textsIn('lobby').slice(1);
const isIdle = () => eventually(() => expect(app.outboxAll()).toEqual([]));
/**
 * Compares the whole list, so it also fails on an extra bubble, a wrong order or one message that
 * is still pending.
 */
const hasFailed = (...texts: string[]) =>
  eventually(() => expect(bubbles()).toEqual(texts.map((text) => [text, 'failed'])));
const sendPhoto = (text: string, size = '4000x3000') => {
  // '4000x3000' gives 4000 and 3000. The string is also the content of the picked file, so the
  // test of an unreadable picture passes 'x', which gives 0 and 0 here.
  const [w = 0, h = 0] = size.split('x').map(Number);
  return app.sendImage('lobby', { uri: picked(`${text}.jpg`, size), w, h, text });
};

beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

beforeEach(async () => {
  // The server outlives the test, so what the last one left in its log and chats has to go before
  // the chat is set up again.
  server.log.length = 0;
  server.world.chats.clear();
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  // The welcome takes seq 1, so the first message that bob gets accepted has seq 2. It is written
  // before the sign-in because shown() cuts off the first row without looking at it.
  server.write('lobby', 'ann', 'welcome');
  app = await signIn(server, 'bob', 'lobby');
});
afterEach(async () => {
  // The connection comes back and the faults go before the logout, so that signing out meets a
  // working server. The checks after it apply to every test: whatever happened, no file kept for
  // sending may outlast the session.
  server.reconnect();
  server.liftFaults();
  await app.logout('ended');
  expect(server.mistakes).toEqual([]);
  expect(keptFiles()).toEqual([]);
});

describe('on its way', () => {
  test('a text shows at once and becomes the accepted message in the same bubble', async () => {
    app.sendText('lobby', 'hello');
    // Nothing is awaited between the call and this check: the bubble has to be there when sendText
    // returns, before the server knows of the message.
    expect(bubbles()).toEqual([['hello', 'pending']]);
    await eventually(() => expect(bubbles()).toEqual([['hello', 2]]));
    await isIdle();
    expect(lobby()).toMatchObject({ last_text: 'hello', last_seq: 2 });
  });

  test('a public picture shows its local file until the chat is left, then the file is deleted', async () => {
    const { release } = app.enterChat('lobby');
    await isIdle();
    const chosen = picked('cat.jpg', '4000x3000');
    await app.sendImage('lobby', { uri: chosen, w: 4000, h: 3000, text: 'cat' });
    await eventually(() => expect(bubbles()).toEqual([['cat', 2]]));
    const [message] = shown();
    // The bubble shows the reduced copy and not the chosen file: both sides are multiplied by 0.4,
    // from 4000x3000 to 1600x1200.
    expect(contentOf(message!.local_uri)).toBe('1600x1200 0.72');
    const files = [message!.media!.key!, message!.media!.tkey!].map((key) =>
      server.world.files.get(key)!.bytes.toString(),
    );
    // The picture under key comes first, then the smaller one under tkey. Both keep the 4:3 shape
    // of the chosen photo.
    expect(files).toEqual(['1600x1200 0.72', '480x360 0.55']);
    await eventually(() => expect(keptFiles()).toEqual([]));
    expect(() => contentOf(chosen)).toThrow('no such file');

    release();
    // Until release() the bubble may go on using its local file. Afterwards the row must lose
    // local_uri as well as the file, or it would point to something that no longer exists.
    await eventually(() => expect(() => contentOf(message!.local_uri)).toThrow('no such file'));
    expect(shown().at(-1)).toMatchObject({ text: 'cat', media: { key: message!.media!.key } });
    expect(shown().at(-1)).not.toHaveProperty('local_uri');
  });

  test('a private message’s attachment leaves no file on the device', async () => {
    server.chat('lobby', { privateMsg: true });
    // The chat is made private at the server alone, so the phone has to sync before it sends, or
    // it would still hold the old setting.
    await app.sync(true);
    const uri = picked('secret.m4a', 'psst');
    const media = { duration: 2, waveform: [0.5, 1] };
    app.sendMedia('lobby', { kind: 'voice', uri, mime: 'audio/mp4', media, isPrivate: true });
    // Private messages are numbered apart from the others: this one gets 2 ** 52 instead of 2,
    // which a JavaScript number still holds exactly.
    await eventually(() => expect(shown()[0]?.seq).toBe(2 ** 52));
    expect(shown()[0]).not.toHaveProperty('local_uri');
    expect(() => contentOf(uri)).toThrow('no such file');
    await eventually(() => expect(keptFiles()).toEqual([]));
  });

  test('a video is sent without its thumbnail if that can’t be uploaded', async () => {
    server.refuse(UPLOAD, 500, 'server_error', { times: 1 });
    const uri = picked('film.mp4', '1280x720');
    const media = { w: 1280, h: 720, duration: 9 };
    app.sendMedia('lobby', { kind: 'video', uri, mime: 'video/mp4', media });
    // The video's own upload is the first and can't be done without, so its refusal fails the
    // message. The text is empty because none was given.
    await hasFailed('');
    const held = server.hold(UPLOAD);
    await app.sync(true);
    await held.arrived;
    // The retried video upload is already held at the server, so this refusal meets the upload
    // after it, which is the thumbnail's. Set any earlier, it would hit the video again.
    server.refuse(UPLOAD, 500, 'server_error');
    held.release();
    await eventually(() => expect(shown()[0]?.seq).toBe(2));
    expect(shown()[0]!.media).not.toHaveProperty('tkey');
  });
});

describe('in order', () => {
  test('a new text doesn’t wait for the first upload of a file before it', async () => {
    const upload = server.hold(UPLOAD);
    await sendPhoto('slow photo');
    await upload.arrived;
    app.sendText('lobby', 'look');
    // The text overtakes because the photo is on its first try. Once an upload has failed, later
    // messages wait for it, as the next test shows.
    await eventually(() => expect(arrived()).toEqual(['look']));
    upload.release();
    await eventually(() => expect(arrived()).toEqual(['look', 'slow photo']));
  });

  test('waiting messages are sent in the order written, and show as pending meanwhile', async () => {
    server.disconnect();
    await sendPhoto('photo 1');
    app.sendText('lobby', 'about 1');
    await sendPhoto('photo 2');
    app.sendText('lobby', 'about 2');
    const written = ['photo 1', 'about 1', 'photo 2', 'about 2'];
    await hasFailed(...written);
    server.reconnect();
    const upload = server.hold(UPLOAD);
    void app.sync(true);
    await upload.arrived;
    // This text is new, but the four before it are being retried, so it has to queue behind them.
    // The quiet time after it would let a text that wrongly overtakes reach the server.
    app.sendText('lobby', 'and now');
    await quiet();
    const all = [...written, 'and now'];
    expect(bubbles()).toEqual(all.map((text) => [text, 'pending']));
    upload.release();
    await eventually(() => expect(arrived()).toEqual(all));
    await eventually(() => expect(bubbles().map(([text]) => text)).toEqual(all));
  });

  test('pictures arrive in the order chosen, whichever is ready first', async () => {
    const upload = server.hold(UPLOAD);
    // All three are prepared at the same time, and the first is the largest, '90x90' against
    // '9x9'. The order must come from the calls and not from which copy is finished first.
    await Promise.all(
      ['1', '2', '3'].map((text) => sendPhoto(text, text === '1' ? '90x90' : '9x9')),
    );
    await upload.arrived;
    await quiet();
    upload.release();
    await eventually(() => expect(arrived()).toEqual(['1', '2', '3']));
  });

  test('messages after a failed one wait, and the next run keeps the order', async () => {
    const post = server.hold(POST);
    app.sendText('lobby', '1');
    await post.arrived;
    app.sendText('lobby', '2');
    app.sendText('lobby', '3');
    // Only '1' has reached the server by now. The cut fails it, and '2' and '3' are marked as
    // failed with it, since they may not be sent ahead of it.
    server.disconnect();
    await hasFailed('1', '2', '3');
    server.reconnect();
    // The held post of '1' is never released, so the faults are lifted before the next run posts
    // it again.
    server.liftFaults();
    await app.sync(true);
    await eventually(() => expect(arrived()).toEqual(['1', '2', '3']));
    await eventually(() => expect(bubbles().map(([text]) => text)).toEqual(['1', '2', '3']));
  });

  // The actions are functions because app and the bubbles don't exist yet when the table is built.
  // When the retry runs, shown()[1] is '2', and '1' must still go out ahead of it.
  test.each([
    ['a new message', () => app.sendText('lobby', '3'), ['1', '2', '3']],
    ['a retry', () => app.retry('lobby', shown()[1]!), ['1', '2']],
  ])('%s also sends the failed messages before it', async (_what, write, expected) => {
    // One refusal is enough to fail both: '1' meets it, and '2' is held back without being posted.
    server.refuse(POST, 503, 'busy', { times: 1 });
    app.sendText('lobby', '1');
    app.sendText('lobby', '2');
    await hasFailed('1', '2');
    write();
    await eventually(() => expect(arrived()).toEqual(expected));
  });

  test('a discarded message lets the next ones go', async () => {
    server.refuse(POST, 503, 'busy', { times: 1 });
    app.sendText('lobby', '1');
    app.sendText('lobby', '2');
    await hasFailed('1', '2');
    // Takes away '1', the one the server was too busy for. '2' had failed just for standing behind
    // it, so the next sync can send it.
    await app.discardPending('lobby', shown()[0]!);
    expect(bubbles().map(([text]) => text)).toEqual(['2']);
    await app.sync(true);
    await eventually(() => expect(arrived()).toEqual(['2']));
  });

  test('a retried photo shows as pending during its upload, and can be discarded', async () => {
    server.refuse(UPLOAD, 503, 'busy');
    await sendPhoto('1');
    await sendPhoto('2');
    await hasFailed('1', '2');
    const upload = server.hold(UPLOAD);
    void app.flushOutbox();
    await upload.arrived;
    // Both are pending although only the first upload has started: a run marks the waiting
    // messages as well, not just the one it is working on.
    expect(bubbles()).toEqual([
      ['1', 'pending'],
      ['2', 'pending'],
    ]);
    await app.discardPending('lobby', shown()[0]!);
    upload.release();
    await eventually(() => expect(arrived()).toEqual(['2']));
  });

  test('a message with server errors lets the next one go', async () => {
    const lift = server.refuse(UPLOAD, 500, 'server_error', { times: Infinity });
    // Writing both offline makes the photo a failed message. On its first try the text would pass
    // it anyway, and the test would show nothing about server errors.
    server.disconnect();
    await sendPhoto('broken');
    app.sendText('lobby', 'whole');
    await hasFailed('broken', 'whole');
    server.reconnect();
    await app.sync(true);
    // An error 500 counts against the one message, so the next goes ahead in the same run. With
    // 503 and 'busy', as in the tests above, the followers wait.
    await eventually(() => expect(arrived()).toEqual(['whole']));
    lift();
    await app.sync(true);
    await eventually(() => expect(arrived()).toEqual(['whole', 'broken']));
  });

  test('a message that fails three times at a busy server lets the others pass', async () => {
    server.refuse(POST, 503, 'busy', { times: 3 });
    app.sendText('lobby', 'poison');
    app.sendText('lobby', '2');
    // Each try of eventually starts another run and then checks, so the failed post is repeated
    // until '2' gets through.
    await eventually(() => {
      void app.flushOutbox();
      expect(arrived()[0]).toBe('2');
    });
    const posted = server.seen(POST).map(({ body }) => (body as { text: string }).text);
    const first = posted.indexOf('poison');
    // The three refusals are used up by 'poison' in a row, and the fourth post is '2'. Fewer tries
    // would give up the order too early, more would block the chat for longer.
    expect(posted.slice(first, first + 4)).toEqual(['poison', 'poison', 'poison', '2']);
    // Being passed is not the same as being given up: 'poison' stays in the outbox and arrives in
    // a later run, now behind '2'.
    await eventually(() => {
      void app.flushOutbox();
      expect(arrived()).toEqual(['2', 'poison']);
    });
  });
});

describe('never lost, never twice', () => {
  test('messages written offline survive a restart and arrive once, in order', async () => {
    server.disconnect();
    app.sendText('lobby', 'one');
    await sendPhoto('my cat');
    app.sendText('lobby', 'two');
    await hasFailed('one', 'my cat', 'two');

    app = await restart(app, server);
    // The system may empty the cache at any time, so the photo's copy has to lie elsewhere. The
    // check of contentOf below would throw if it didn't.
    emptyCache();
    await app.openChat('lobby');
    await hasFailed('one', 'my cat', 'two');
    expect(contentOf(shown()[1]!.local_uri)).toBe('1600x1200 0.72');
    server.reconnect();
    await app.sync(true);
    await eventually(() => expect(arrived()).toEqual(['one', 'my cat', 'two']));
    await isIdle();
    // A second copy would come after the outbox is empty, if at all, hence the wait before
    // counting.
    await quiet();
    expect(arrived()).toHaveLength(3);
    expect(contentOf(shown()[1]!.local_uri)).toBe('1600x1200 0.72');
  });

  test('a picture that is still being prepared when the app closes is prepared by the next start', async () => {
    const photo = picked('big.jpg', '4000x3000');
    const entry = {
      kind: 'image',
      local_uri: photo,
      media: { key: '', w: 4000, h: 3000 },
    } as const;
    server.disconnect();
    // Puts the entry straight into the outbox, with the chosen file and its full size, as it
    // stands when the app closes during the preparation. Being offline keeps the first app from
    // sending it before the restart.
    await app.outboxAdd({ ...app.localMessage('lobby', entry), text: 'big', chat_id: 'lobby' });
    app = await restart(app, server);
    server.reconnect();
    await app.sync(true);
    await eventually(() => expect(arrived()).toEqual(['big']));
    const [sent] = server.seen(POST).slice(-1);
    // The size in the message has to follow the file: the entry said 4000x3000, and the next start
    // reduces both to 1600x1200.
    expect(sent!.body).toMatchObject({ media: { w: 1600, h: 1200 } });
  });

  test('a photo’s caption survives if the app closes before its file was copied', async () => {
    const copies = require('@/lib/outgoing-copies') as typeof import('@/lib/outgoing-copies');
    // A promise that never settles stops the sending in the middle of the copy. For the same
    // reason sendPhoto isn't awaited below, as it might never return.
    const copy = jest.spyOn(copies, 'copyForSending').mockReturnValue(new Promise(() => {}));
    void sendPhoto('our day');
    await eventually(() => expect(copy).toHaveBeenCalled());
    app = await restart(app, server);
    // Removes the picked photo too. No copy was made, so the entry with the caption is all that is
    // left of the message.
    emptyCache();
    await app.openChat('lobby');
    await app.sync(true);
    await hasFailed('our day');
    expect(shown()[0]!.refusal).toBe('media_gone'); // a retry can't bring the file back
  });

  test('a photo chosen while offline isn’t deleted as a leftover of an earlier run', async () => {
    /** The copy has the photo's date, as on an iPhone. */
    const chosen = (name: string) => {
      const uri = picked(`ImagePicker/${name}.jpg`, '4000x3000');
      // Sets the file's times to one second after the start of 1970, so its date can't tell a
      // fresh photo from a leftover.
      fs.utimesSync(fileURLToPath(uri), 1, 1);
      return uri;
    };
    const stray = chosen('stray');
    server.disconnect();
    app = await restart(app, server);
    await eventually(() => expect(() => contentOf(stray)).toThrow('no such file'));
    // Picked after the restart, while the stray was picked before it. The sync and the flush that
    // follow give a late clean-up the chance to delete this one as well, before it is sent.
    const uri = chosen('cat');
    server.reconnect();
    await app.sync(true);
    await app.flushOutbox();
    await app.sendImage('lobby', { uri, w: 4000, h: 3000, text: 'cat' });
    await eventually(() => expect(arrived()).toEqual(['cat']));
  });

  /** Lets the database take no more pages, or takes the limit away. */
  const fillDisk = async (isFull: boolean) =>
    (await app.prepareStorage())!.execAsync(`PRAGMA max_page_count = ${isFull ? 1 : 2 ** 30}`);
  // SQLite doesn't set max_page_count below the present size of the database, so a limit of 1
  // means that it can't grow. A short text might still fit into a page that has room, 4,000
  // characters need new ones.
  const long = (text: string) => text.padEnd(4_000, '.');

  test('a message that a full disk can’t store is still sent', async () => {
    await fillDisk(true);
    app.sendText('lobby', long('one'));
    await eventually(() => expect(arrived()).toEqual([long('one')]));
    await isIdle();

    server.refuse(POST, 500, 'server_error');
    const uri = picked('note.m4a', 'my voice');
    const media = { duration: 3, waveform: [0.5] };
    const text = long('two');
    app.sendMedia('lobby', { kind: 'voice', uri, mime: 'audio/mp4', media, text });
    // The failed voice message has no stored entry to fall back on, so the sync after this can
    // send it only if the app still has it in memory.
    await eventually(() => expect(shown().at(-1)!.status).toBe('failed'));
    await app.sync(true);
    await eventually(() => expect(arrived()).toHaveLength(2));
    await fillDisk(false);
  });

  test('an unsent message is stored as soon as the disk has room', async () => {
    await fillDisk(true);
    server.disconnect();
    app.sendText('lobby', long('one'));
    await hasFailed(long('one'));
    await fillDisk(false);
    // There is still no connection, so this run can't send anything. It has to store the message
    // all the same, and the restart after it proves that it did.
    await app.flushOutbox();
    app = await restart(app, server);
    await app.openChat('lobby');
    await hasFailed(long('one'));
    server.reconnect();
    await app.sync(true);
    await eventually(() => expect(arrived()).toEqual([long('one')]));
  });

  test('a message whose answer was lost arrives exactly once', async () => {
    // The server accepts the message, but the phone doesn't hear of it and posts it again. The
    // repeat must lead to the same seq 2 and not to a second message.
    server.loseAnswer(POST);
    app.sendText('lobby', 'once');
    await eventually(() => expect(bubbles()).toEqual([['once', 2]]));
    await app.sync(true);
    await isIdle();
    await quiet();
    expect(arrived()).toEqual(['once']);
    expect(bubbles()).toEqual([['once', 2]]);
  });

  test('a crash before the device notes the acceptance doesn’t duplicate the message', async () => {
    app.sendText('lobby', 'once');
    await eventually(() => expect(bubbles()).toEqual([['once', 2]]));
    await isIdle();
    // Takes the accepted message with its id and makes it unsent again. This is what the outbox
    // holds if the app stops after the server's answer and before the entry is removed.
    const message = { ...shown()[0]!, seq: null, status: 'pending' as const, chat_id: 'lobby' };
    await app.outboxAdd(message);
    app = await restart(app, server);
    await app.openChat('lobby');
    await eventually(() => expect(bubbles()).toEqual([['once', 2]]));
    await app.sync(true);
    await isIdle();
    expect(arrived()).toEqual(['once']);
  });

  test.each([
    ['a hotel’s sign-in page', () => server.answerPage(POST)],
    [
      'an answer about another message',
      () =>
        server.answerPage(POST, {
          type: 'application/json',
          body: '{"message":{"id":"other","seq":99}}',
        }),
    ],
    ['a refusal without a reason', () => server.answerPage(POST, { status: 403 })],
    ['a server error', () => server.refuse(POST, 503, 'server_error')],
    ['a timeout', () => server.refuse(POST, 408, 'timeout')],
    ['a conflict', () => server.refuse(POST, 409, 'conflict')],
    ['a lock', () => server.refuse(POST, 423, 'locked')],
    ['a rate limit', () => server.refuse(POST, 429, 'rate_limited')],
  ])('%s doesn’t count as a refusal', async (_who, fail) => {
    // None of these answers settles the matter, so the message stays in the outbox and no notice
    // appears. Taking the answer about 'other' at its word would give this bubble seq 99.
    fail();
    app.sendText('lobby', 'keep me');
    await hasFailed('keep me');
    expect(app.useToast.getState().notice).toBeNull();
    await app.sync(true);
    await eventually(() => expect(arrived()).toEqual(['keep me']));
  });

  test('a file is uploaded once, however often its message is posted', async () => {
    server.refuse(POST, 500, 'server_error');
    const uri = picked('plan.pdf', 'the plan');
    app.sendFile('lobby', { uri, name: 'The plan.pdf', size: 8, mime: 'application/pdf' });
    await hasFailed('');
    // The file is at the server by now and only the post has failed. The two retries in a row must
    // neither upload it again nor send the message twice.
    const before = server.seen(UPLOAD).length;
    app.retry('lobby', shown()[0]!);
    app.retry('lobby', shown()[0]!);
    await eventually(() => expect(shown()[0]?.seq).toBe(2));
    expect(server.seen(UPLOAD)).toHaveLength(before);
    expect(server.seen(UPLOAD).at(-1)!.query).toMatchObject({ kind: 'file', name: 'The plan.pdf' });
    expect(lobby()!.last_text).toBe('📎 The plan.pdf');
  });

  test('clearing the history on another device keeps unsent messages', async () => {
    const upload = server.hold(UPLOAD);
    await sendPhoto('after all');
    await upload.arrived;
    server.clearedBy('lobby', 'bob');
    await app.sync(true);
    upload.release();
    await eventually(() => expect(arrived()).toEqual(['after all']));
    // Reads the whole list instead of shown(): the welcome is cleared on the phone, so cutting off
    // the first row would hide the photo. The server still has the welcome, so arrived() works as
    // usual.
    await eventually(() =>
      expect(state().msgs['lobby']!.map(({ text, seq }) => [text, seq])).toEqual([
        ['after all', 2],
      ]),
    );
  });
});

describe('a message accepted after others that the window lacks', () => {
  const PAGE = 'GET /chats/:id/messages';
  /** How many copies of the message were on screen, at each change. */
  let times: Set<number>;

  beforeEach(async () => {
    // Without pages the phone can't fetch what it missed. Ann's two messages take seq 2 and 3, so
    // 'mine' becomes 4 and 'mine too' 5, behind a gap that the phone can't close.
    server.loseRequest(PAGE, Infinity);
    server.fill('lobby', ['ann'], 2, () => ({ text: 'unheard' }));
    app.sendText('lobby', 'mine');
    times = new Set();
    // Starts after 'mine' is on screen, so the one count allowed is 1. A 0 would mean that the
    // bubble vanished for a moment, a 2 that it was shown twice.
    app.useStore.subscribe(() => {
      times.add(shown().filter(({ text }) => text === 'mine').length);
    });
    app.sendText('lobby', 'mine too');
    await eventually(() => expect(arrived()).toHaveLength(4));
    await isIdle();
  });
  // Accepted, so there is no status, but without a seq as long as the messages before them are
  // missing.
  const waiting = [
    ['mine', undefined],
    ['mine too', undefined],
  ];

  test('stays where it was written until they arrive, then takes its place', async () => {
    expect(bubbles()).toEqual(waiting);
    // This page is lost too, so nothing may move. A text written now joins the end of the waiting
    // ones.
    await app.loadNewer('lobby');
    app.sendText('lobby', 'and this');
    await isIdle();
    expect(bubbles()).toEqual([...waiting, ['and this', undefined]]);
    server.liftFaults();
    await app.loadNewer('lobby');
    const found = ['unheard', 'unheard', 'mine', 'mine too', 'and this'];
    // The numbers follow from the position: the first 'unheard' at 0 has seq 2, 'mine' at 2 has
    // seq 4 and 'and this' at 4 has seq 6.
    expect(bubbles()).toEqual(found.map((text, at) => [text, at + 2]));
    expect([...times]).toEqual([1]);
  });

  test('can be discarded, also at the server', async () => {
    await app.discardPending('lobby', shown()[0]!);
    expect(bubbles()).toEqual(waiting.slice(1));
    expect(arrived()).not.toContain('mine');
  });

  test('isn’t shown as unsent when its answer was lost', async () => {
    // With the sync lost as well, the phone can learn of the acceptance just by posting again. The
    // bubble must then look like the other waiting ones and not like a failed message.
    const lift = server.loseRequest('GET /sync', Infinity);
    server.loseAnswer(POST);
    app.sendText('lobby', 'and this');
    const all = [...waiting, ['and this', undefined]];
    await eventually(() => expect(bubbles()).toEqual(all));
    lift();
    await app.sync(true);
    await isIdle();
    expect(bubbles()).toEqual(all);
    expect(arrived().filter((text) => text === 'and this')).toHaveLength(1);
  });

  test('disappears when another device clears the history', async () => {
    server.clearedBy('lobby', 'bob');
    await app.sync(true);
    expect(state().msgs['lobby']).toEqual([]);
  });
});

describe('discarded while it is being sent', () => {
  const isGone = async () => {
    await eventually(() => expect(arrived()).toEqual([]));
    // The server's list may be empty because the message hasn't come yet, so it is checked again
    // after a pause. Rows of the kind 'deleted' may remain, since a deletion at the server leaves
    // one.
    await quiet();
    expect(arrived()).toEqual([]);
    expect(shown().filter(({ kind }) => kind !== 'deleted')).toEqual([]);
    await isIdle();
  };

  test('a photo that is being uploaded is not sent', async () => {
    const upload = server.hold(UPLOAD);
    await sendPhoto('the wrong one');
    await upload.arrived;
    await app.discardPending('lobby', shown()[0]!);
    expect(bubbles()).toEqual([]);
    upload.release();
    await isGone();
    expect(server.seen(POST).at(-1)?.body).not.toMatchObject({ text: 'the wrong one' });
  });

  const sticker = { url: 'https://stickers.test/1.webp', w: 100, h: 100, id: '1' };
  test.each([
    ['a text', () => app.sendText('lobby', 'the wrong words')],
    ['a sticker', () => void app.sendGif('lobby', 'sticker', sticker)],
  ])('%s that the server has already received is deleted there', async (_what, send) => {
    const post = server.hold(POST);
    send();
    await post.arrived;
    await app.discardPending('lobby', shown()[0]!);
    expect(bubbles()).toEqual([]);
    post.release();
    // Waits until the message stands next to the welcome. Otherwise isGone could pass before it
    // has arrived, without any deletion.
    await eventually(() => expect(server.chat('lobby').messages).toHaveLength(2));
    await isGone();
  });

  test('a text whose answer was lost is deleted once the server can be reached, also after a restart', async () => {
    // Closes the other ways to hear of the acceptance, the sync and the sockets. The phone then
    // takes the message for unsent, although the server has it.
    server.loseRequest('GET /sync', Infinity);
    server.cutSockets();
    server.loseAnswer(POST);
    app.sendText('lobby', 'is it there?');
    await eventually(() => expect(server.chat('lobby').messages).toHaveLength(2));
    server.disconnect();
    await eventually(() => expect(shown()[0]?.status).toBe('failed'));
    await app.discardPending('lobby', shown()[0]!);
    expect(bubbles()).toEqual([]);
    app = await restart(app, server);
    server.reconnect();
    server.liftFaults();
    await app.openChat('lobby');
    const told = jest.fn();
    app.useToast.subscribe(told);
    // The deletion goes through, but its answer is lost, so the phone has to ask again for a
    // message that is already deleted. Only then may the kept discard go.
    server.loseAnswer('DELETE /chats/:id/messages/:seq');
    await app.sync(true);
    await isGone();
    await eventually(() => expect(app.keptMap('discards').all()).toEqual([]));
    expect(told).not.toHaveBeenCalled(); // not started by a press
  });
});

describe('given up', () => {
  // The code decides and not the status: 409, 423 and 429 also occur among the answers that don't
  // count as a refusal, there with 'conflict', 'locked' and 'rate_limited'.
  test.each([
    [403, 'muted_by_admin'],
    [409, 'support_closed'],
    [423, 'muted_by_admin'],
    [429, 'slow_mode'],
    [413, 'server_error'],
  ])(
    'a refused message (%i %s) lets the others pass, and stays on screen',
    async (status, code) => {
      server.refuse(POST, status, code);
      app.sendText('lobby', 'no');
      app.sendText('lobby', 'yes');
      // The refused message moves below the accepted one. The same check runs again after the
      // restart and a sync, which must neither send it nor drop it.
      const kept = () =>
        expect(bubbles()).toEqual([
          ['yes', 2],
          ['no', 'failed'],
        ]);
      await eventually(kept);
      expect(app.useToast.getState().notice?.kind).toBe('err');
      app = await restart(app, server);
      await app.openChat('lobby');
      await app.sync(true);
      await quiet();
      kept();
      expect(shown()[1]!.refusal).toBe(code);
      app.retry('lobby', shown()[1]!); // the user may retry it all the same
      await eventually(() => expect(arrived()).toEqual(['yes', 'no']));
      await isIdle();
    },
  );

  test('a refused text returns to the field if that is empty', async () => {
    const field: string[] = [];
    // The callback returns whether it took the text. push gives the new length, so '1' makes it
    // true and its bubble goes. For '2' the field is full, so the answer is false and the bubble
    // stays.
    const leave = app.takeBackRefused(
      'lobby',
      ({ text }) => field.length === 0 && !!field.push(text),
    );
    server.refuse(POST, 403, 'muted_by_admin', { times: 3 });
    app.sendText('lobby', '1');
    app.sendText('lobby', '2');
    await hasFailed('2');
    expect(field).toEqual(['1']);
    field.length = 0;
    // The field is empty again, but nobody takes texts back any more, so '3' has to stay as a
    // bubble.
    leave();
    app.sendText('lobby', '3');
    await hasFailed('2', '3');
    expect(field).toEqual([]);
  });

  test('a user who is no longer a member keeps nothing of the chat', async () => {
    server.refuse(POST, 403, 'not_member');
    // Holds the sync back, so that the chat must be emptied because of the refusal itself.
    const sync = server.hold('GET /sync');
    app.sendText('lobby', 'hello?');
    await eventually(() => expect(lobby()).toMatchObject({ role: null, last_text: '' }));
    expect(state().msgs['lobby']).toEqual([]);
    sync.release();
  });

  test('clearing the history drops unsent messages for good', async () => {
    server.refuse(POST, 500, 'server_error', { times: Infinity });
    app.sendText('lobby', 'never mind');
    await hasFailed('never mind');
    await app.clearHistory('lobby');
    expect(state().msgs['lobby']).toEqual([]);
    // The cleared part ends at seq 1, the welcome, because the unsent message has no number. It
    // has to be dropped separately, or the restarted app would send it now that the faults are
    // gone.
    expect(lobby()).toMatchObject({ last_text: '', cleared_seq: 1, unread: 0 });
    server.liftFaults();
    app = await restart(app, server);
    await app.sync(true);
    await quiet();
    expect(arrived()).toEqual([]);
  });

  test('signing out cancels an upload and leaves nothing', async () => {
    const upload = server.hold(UPLOAD);
    await sendPhoto('too late');
    await upload.arrived;
    await app.logout('ended');
    // The upload ends after the logout. Its end must not set off the post or bring anything back
    // into the emptied store.
    upload.release();
    await quiet();
    expect(arrived()).toEqual([]);
    expect(state().msgs).toEqual({});
    expect(app.outboxAll()).toEqual([]);
  });

  test('an unreadable picture leaves no bubble', async () => {
    // The caller gets the error, so the bubble and the outbox entry must not remain as a message
    // that can't be sent.
    await expect(sendPhoto('broken', 'x')).rejects.toThrow('not a picture');
    expect(bubbles()).toEqual([]);
    expect(app.outboxAll()).toEqual([]);
  });
});
