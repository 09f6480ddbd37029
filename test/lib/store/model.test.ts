/**
 * A random test of the app's store. Each story is a random series of the user's actions and of
 * faults; in the end the store, the database and the local server must agree.
 * `KELVOR_MODEL_SECONDS=600 npx jest model` runs new stories for that long, `KELVOR_MODEL_SEED=123
 * npx jest model` repeats one.
 */
import { randomInt } from 'node:crypto';
import { nobodyElseIsHere, nothingIsLeft, watchScreen } from './model/checks';
import { examine } from './model/shrink';
import { Story } from './model/story';
import { planOf } from './model/tell';

/**
 * Without the variable this is 0, and the fixed seeds below are told instead of random ones.
 */
const seconds = Number(process.env.KELVOR_MODEL_SECONDS ?? 0);
const seed = process.env.KELVOR_MODEL_SEED;
/** A story that once failed: many messages came while a history was being cleared. */
const REMEMBERED = [119748308];
/**
 * Seeds 1 to 24 and the remembered one make 25 stories, the same in each run.
 */
const SEEDS = [...Array.from({ length: 24 }, (_, at) => at + 1), ...REMEMBERED];

/** In ms: after a failure, finding the shortest story takes a while. */
const LONG = 600_000;

/**
 * `examine` gives undefined for a story without a failure; otherwise its report becomes the
 * error's message, so that jest prints it.
 */
async function tellOne(number: number) {
  const report = await examine(number, planOf(number));
  if (report !== undefined) throw new Error(report);
}

describe('whatever happens, each message arrives once and is shown once', () => {
  if (seconds > 0) {
    test(
      `for ${seconds} seconds`,
      async () => {
        // `process.uptime()` counts in seconds and ignores changes of the system's clock. The end
        // is looked at only between stories, so the last one may begin just before it; that is why
        // the timeout adds LONG to the seconds asked for.
        const end = process.uptime() + seconds;
        while (process.uptime() < end) {
          const random = randomInt(2 ** 31);
          // Written before the story is told, so that the number is known even if the story hangs
          // or the process dies.
          process.stderr.write(`seed ${random}\n`);
          await tellOne(random);
        }
      },
      seconds * 1_000 + LONG,
    );
  } else {
    // A seed from the environment takes the place of the whole list.
    test.each(seed === undefined ? SEEDS : [Number(seed)])('seed %i', tellOne, LONG);
  }
});

describe('in particular', () => {
  let story: Story;

  beforeEach(async () => {
    story = await Story.begin();
    watchScreen(story);
  });
  afterEach(async () => {
    // The faults are copied before the story ends but compared only afterwards, so that a failed
    // comparison doesn't leave a story open for the next test.
    const faults = [...story.faults, ...story.server.mistakes];
    await story.end();
    expect(faults).toEqual([]);
  });

  const write = (chat: string) => story.write(chat, (app, text) => app.sendText(chat, text));
  // Only starts the call. Its work goes on while the test lets the world pass, so nothing can be
  // expected on screen right after this.
  const open = (chat: string) => story.ask('opening', () => story.app.openChat(chat));
  // The messages the store has loaded, not all that exist; empty for a chat without any.
  const shown = (chat: string) => story.state.msgs[chat]?.map(({ text }) => text) ?? [];

  test('texts written offline arrive once, in order and by themselves, even if the app was killed', async () => {
    const { world, phone, server } = story;
    open('lobby');
    await world.pass(1_000);
    phone.network.lose();
    const texts = [write('lobby'), write('lobby'), write('lobby')];
    const elsewhere = write('hall');
    await world.pass(10_000);
    // Three texts for the lobby are waiting now. The fourth is written after the restart, still
    // offline, so the order must hold across both runs of the app.
    await story.kill();
    story.start();
    await world.pass(10_000);
    texts.push(write('lobby'));
    await world.pass(10_000);
    phone.network.find();
    await world.pass(30_000);
    // The lobby begins with 130 messages and the hall with 6; the slices leave what was written
    // here.
    expect(server.textsIn('lobby').slice(130)).toEqual(texts);
    expect(server.textsIn('hall').slice(6)).toEqual([elsewhere]);
    open('lobby');
    await world.pass(1_000);
    expect(shown('lobby').slice(-4)).toEqual(texts);
  });

  test('texts written offline in slow mode arrive one after another, by themselves', async () => {
    const { world, phone, server } = story;
    server.chat('lobby').slowMode = 30;
    open('lobby');
    await world.pass(1_000);
    phone.network.lose();
    const texts = [];
    // 31 s lie between the texts, more than the 30 s of slow mode, so the pace was kept while
    // writing. Only sending them all at once after the outage would break it.
    for (let count = 0; count < 3; count += 1) {
      texts.push(write('lobby'));
      await world.pass(31_000);
    }
    phone.network.find();
    // The first text can go at once, the second 30 s later and the third after 60 s. So 40 s are
    // enough for two, and the third must still be pending rather than failed.
    await world.pass(40_000);
    expect(server.textsIn('lobby').slice(130)).toEqual(texts.slice(0, 2));
    expect(story.state.msgs['lobby']!.at(-1)).toMatchObject({ text: texts[2], status: 'pending' });
    await story.kill();
    story.start();
    await world.pass(40_000);
    expect(server.textsIn('lobby').slice(130)).toEqual(texts);
  });

  // The troubles are functions because the table is built before `beforeEach` has begun a story.
  test.each([
    ['lost answers', () => story.server.loseAnswer('POST /chats/:id/messages', 2)],
    ['a second socket', () => story.server.cutSockets()],
    ['no trouble', () => undefined],
  ])(
    'with %s, a text is sent and shown once, after whichever step the app is killed',
    async (_trouble, befall) => {
      const { world, server } = story;
      const texts: string[] = [];
      // Twelve rounds, with the kill after 6, 8 and so on up to 28 steps. They share one story and
      // `texts` keeps growing, so the comparison also finds a text of an earlier round that
      // arrives a second time.
      for (let steps = 6; steps < 30; steps += 2) {
        open('hall');
        await world.pass(1_000);
        befall();
        texts.push(write('hall'));
        await world.happen(steps);
        await story.kill();
        story.start();
        await world.pass(100);
        open('hall');
        await world.pass(70_000); // at the latest, the next sync sends what failed
        expect([server.textsIn('hall').slice(6), shown('hall').slice(6)]).toEqual([texts, texts]);
      }
    },
  );

  test('a photo whose upload fails is sent again within seconds', async () => {
    const { world, phone, server } = story;
    open('lobby');
    await world.pass(10_000);
    server.loseRequest('POST /media');
    const uri = phone.picture();
    const text = story.write(
      'lobby',
      (app, caption) => app.sendImage('lobby', { uri, w: 4, h: 3, text: caption }),
      true,
    );
    await world.pass(2_000);
    // Makes sure that the upload did fail; otherwise the test could pass without anything being
    // sent again.
    expect(story.state.msgs['lobby']!.at(-1)).toMatchObject({ text, status: 'failed' });
    await world.pass(12_000);
    expect(server.textsIn('lobby').at(-1)).toBe(text);
  });

  /**
   * Sends a message while the window shows older ones. The message stays at the window's end until
   * the page with its place loads.
   */
  const writeFarFromTheEnd = async (meanwhile: () => unknown = () => {}) => {
    const { world, app, server } = story;
    // Opened at message 20 of 130, the window doesn't reach the end of the chat.
    story.ask('opening', () => app.openChat('lobby', undefined, 20));
    await world.pass(2_000);
    // The next call takes 500 ms, so `meanwhile`, 300 ms after the writing, runs while the sending
    // is still under way.
    story.phone.network.delays = [500];
    const text = write('lobby');
    await world.pass(300);
    meanwhile();
    await world.pass(2_000);
    expect(server.textsIn('lobby').at(-1)).toBe(text);
    return story.state.msgs['lobby']!.at(-1)!;
  };
  // The server keeps a deleted message in its list, with another kind, so finding the id isn't
  // enough.
  const isThere = ({ id }: { id: string }) =>
    story.server.chat('lobby').messages.some((one) => one.id === id && one.kind !== 'deleted');

  test('a sent message that is discarded offline gets deleted, even if the app is killed', async () => {
    const { world, phone } = story;
    const message = await writeFarFromTheEnd();
    // The server already has the message, so it takes a call to remove it, which can't get through
    // now. The 100 ms before the kill are all the time the app has to store what it still owes.
    phone.network.lose();
    story.discard('lobby', message);
    await world.pass(100);
    await story.kill();
    phone.network.find();
    story.start();
    await world.pass(20_000);
    expect(isThere(message)).toBe(false);
  });

  test('a discarded message leaves the screen even if the disk is full', async () => {
    const { world, phone } = story;
    const message = await writeFarFromTheEnd(() => (phone.isFull = true));
    story.discard('lobby', message);
    await world.pass(1_000);
    expect([isThere(message), shown('lobby').includes(message.text)]).toEqual([false, false]);
  });

  test('a history cleared elsewhere still shows later private messages, also after another chat was open', async () => {
    const { world, server, phone } = story;
    open('den');
    await world.pass(2_000);
    phone.network.lose();
    server.clearedBy('den', 'bob');
    const texts = ['to all', 'to bob', 'to all again'];
    for (const text of texts) {
      world.aMoment();
      server.write('den', 'ann', text, text === 'to bob' ? { thread: 'u_bob' } : {});
    }
    // Until `lift` is called no sync gets through, so the texts must reach the screen without one.
    const lift = server.loseRequest('GET /sync', Infinity);
    phone.network.find();
    await world.pass(20_000);
    // Older messages may still stand above these three. After the sync, the last check allows
    // nothing but the three.
    expect(shown('den').slice(-3)).toEqual(texts);
    open('hall');
    await world.pass(1_000);
    lift();
    story.ask('syncing', () => story.app.sync(true));
    await world.pass(2_000);
    open('den');
    await world.pass(3_000);
    expect(shown('den')).toEqual(texts);
  });

  test('a setting that didn’t fit on a full disk is stored when there is room, with its newest value', async () => {
    const { world, phone, app } = story;
    phone.isFull = true;
    // Two values for one entry while nothing can be stored: the second is the one that must be on
    // the disk later.
    for (const text of ['half', 'half a thought']) {
      app.db.keptMap('halfTexts').put('lobby', { text, ents: [] });
      await world.pass(1_000);
    }
    app.db.kvSet('other', 1);
    await world.pass(1_000);
    // A null is stored as the JSON text `null`; the row stays.
    app.db.kvSet('other', null);
    phone.isFull = false;
    await world.pass(12_000);
    expect(phone.kept('halfTexts')).toContain('"half a thought"');
    expect(phone.rows(`SELECT v FROM kv WHERE k = 'other'`)).toEqual([{ v: 'null' }]);
  });

  describe('a map that an earlier build kept as one setting', () => {
    // Prepares the old form: one row `doubts` in `kv`, whose value is an object with all the ids.
    // `meanwhile` is called between the two runs, when no app is there to react to it.
    const restartWith = async (ids: readonly string[], meanwhile = () => {}) => {
      story.app.db.kvSet('doubts', Object.fromEntries(ids.map((id) => [id, { sent: [] }])));
      await story.world.pass(1_000);
      await story.kill();
      meanwhile();
      story.start();
    };
    const isOldMapLeft = () => story.phone.rows(`SELECT k FROM kv WHERE k = 'doubts'`).length > 0;

    test('loses no entry, after whichever step the app is killed', async () => {
      // Thirty rounds, with the kill after 0 to 29 steps. Each has its own ids, such as a7 and b7,
      // and entries of earlier rounds may stay, hence `arrayContaining`.
      for (let steps = 0; steps < 30; steps += 1) {
        const ids = ['a', 'b'].map((id) => `${id}${steps}`);
        await restartWith(ids);
        await story.world.happen(steps);
        await story.kill();
        story.start();
        await story.world.pass(100);
        const kept = story.app.db.keptMap('doubts').all();
        expect(kept.map(([id]) => id)).toEqual(expect.arrayContaining(ids));
      }
      expect(isOldMapLeft()).toBe(false);
    });

    test('is split as soon as a full disk has room, without entries deleted meanwhile', async () => {
      const { world, phone } = story;
      // The disk is full before the app starts again, so the map can't be split at the start.
      await restartWith(['a', 'b', 'c'], () => (phone.isFull = true));
      await world.pass(1_000);
      const map = story.app.db.keptMap('doubts');
      // The old row still holds a and b as they were. When it is split later, it must neither
      // bring back a nor overwrite the new b; only c comes from it unchanged.
      map.forget('a');
      map.put('b', { sent: ['again'] });
      await world.pass(1_000);
      expect(isOldMapLeft()).toBe(true);
      phone.isFull = false;
      await world.pass(12_000);
      expect(isOldMapLeft()).toBe(false);
      expect(phone.kept('doubts').split('\n').sort()).toEqual([
        'doubts:b {"sent":["again"]}',
        'doubts:c {"sent":[]}',
      ]);
    });
  });

  test('a cold start without network shows the last chats and messages at once', async () => {
    const { world, phone } = story;
    open('lobby');
    await world.pass(2_000);
    const before = [story.state.chatOrder, shown('lobby')];
    expect(before[1]).toHaveLength(40);
    await story.kill();
    phone.network.lose();
    story.start();
    await world.happen(20, 0);
    const changes: string[][] = [];
    // Collects the lists seen on the way. The first that isn't empty must already be the whole
    // window of 40; a list that fills bit by bit would fail.
    story.onScreen = () => changes.push(shown('lobby'));
    open('lobby');
    await world.happen(20, 0);
    expect([story.state.chatOrder, changes.find(({ length }) => length > 0)]).toEqual(before);
  });

  test('late answers to one account change nothing for the next', async () => {
    const { world, phone } = story;
    open('den');
    await world.pass(2_000);
    phone.network.delays = Array(30).fill(4_000);
    const { app } = story;
    const [message] = story.state.msgs['den']!;
    story.ask('syncing', () => app.sync(true));
    story.ask('looking', () => app.refreshMe());
    story.ask('scrolling', () => app.loadOlder('den'));
    story.ask('reading', () => app.fetchChatMentions('den'));
    story.ask('reacting', () => app.react('den', message!, '👍'));
    story.ask('editing', () => app.editMessage('den', message!, 'den 1'));
    story.ask('setting', () => app.setChatPref('den', { pinned: true }));
    story.ask('clearing', () => app.clearHistory('den'));
    write('den');
    open('lobby');
    await world.pass(4_500); // all calls have reached the server, no answer is here yet
    phone.network.delays = [];
    story.signOut();
    await world.pass(1_000);
    story.signIn('cat');
    // Time for the late answers to arrive while cat is signed in.
    await world.pass(20_000);
    expect(story.state.me?.id).toBe('u_cat');
    expect([...nobodyElseIsHere(story)]).toEqual([]);
  });

  test('signing in without an answer fails after half a minute, so that the user can retry', async () => {
    const { app, world, phone } = story;
    story.signOut();
    await world.pass(5_000);
    // Set only after the sign-out has had 5 s, so that both endless delays are left for the two
    // calls below.
    phone.network.delays = [Infinity, Infinity];
    const outcomes: unknown[] = [];
    const note = ({ code }: { code: string }) => outcomes.push(code);
    void app.requestOtp('bob@kelvor.test').catch(note);
    void app.verifyOtp('bob@kelvor.test', '123456').catch(note);
    await world.pass(31_000);
    expect(outcomes).toEqual(['offline', 'offline']);
  });

  test('three refused calls at once sign out only once and leave nothing of the account', async () => {
    const { world, server, phone } = story;
    open('den');
    await world.pass(2_000);
    phone.goes('background');
    await world.pass(10_000); // so that no socket reports it
    server.signIn('bob');
    const reasons: unknown[] = [];
    // Notes each change of `authed` on the way, because the final state alone couldn't show that
    // the account was signed out more than once.
    story.app.useStore.subscribe((now, before) => {
      if (now.authed !== before.authed) reasons.push(now.revokedReason);
    });
    for (const chat of ['den', 'lobby', 'hall']) {
      story.ask('clearing', () => story.app.clearHistory(chat));
    }
    await world.pass(10_000);
    // Exactly three refusals: no refused call was tried again.
    expect(server.log.map(({ code }) => code)).toEqual(Array(3).fill('session_revoked'));
    expect(reasons).toEqual(['new_device']);
    expect([...nothingIsLeft(story)]).toEqual([]);
  });
});

test('tabs that change different entries of a map at the same moment keep both', async () => {
  const story = await Story.begin({ inBrowser: true });
  const { world, phone } = story;
  story.start();
  await world.pass(1_000);
  const mapIn = ({ app }: (typeof phone.tabs)[number]) => app.db.keptMap<{ n: number }>('map');
  // Both tabs make their change before the world moves on, so neither has heard of the other's.
  // `world.as` makes the tab the owner of what its change sets off.
  const inEach = (change: (map: ReturnType<typeof mapIn>, at: number) => void) =>
    phone.tabs.forEach((tab, at) => world.as(tab, () => change(mapIn(tab), at)));
  inEach((map, n) => map.put(`${n}`, { n }));
  await world.pass(1_000);
  expect(phone.kept('map').split('\n').sort()).toEqual(['map:0 {"n":0}', 'map:1 {"n":1}']);
  inEach((map) => expect(map.all()).toHaveLength(2));
  // Each tab deletes the entry that the other one wrote: tab 0 forgets `1` and tab 1 forgets `0`.
  inEach((map, n) => map.forget(`${1 - n}`));
  await world.pass(1_000);
  expect(phone.kept('map')).toBe('');
  inEach((map) => expect(map.all()).toEqual([]));
  await story.end();
});
