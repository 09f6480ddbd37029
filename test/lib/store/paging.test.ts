/*
 * Scrolls, jumps and returns in a chat of 500 messages, and checks what the phone shows, what its
 * database keeps and what it asks the server for. The tests change messages at the server while
 * the chat is closed or, through beforeAnswer, while a refresh is under way. Rows shown must have
 * no gaps and nothing outdated, wherever they come from. The stored history cursor ties the parts
 * together: with it the phone asks for changes since its last visit, without it everything is
 * loaded again.
 */
import { kvGet, kvSet, loadAround } from '@/lib/db';
import { beforeAnswer } from '../../before-answer';
import { bobSignsIn, eventually, quiet, server, state, store } from './live-phone';

const texts = () => state().msgs['lobby']?.map(({ text }) => text) ?? [];
/**
 * Each filled message has its own seq as text, so '461-500' names the rows in the window. It shows
 * the two ends and not whether there is a hole between them.
 */
const span = () => `${texts()[0]}-${texts().at(-1)}`;
const pages = () => server.seen('GET /chats/lobby/messages');
/**
 * With 0 rows on either side this reads the one message from the device, past the window in
 * memory. It is undefined if the device doesn't have it.
 */
const stored = async (seq: number) => (await loadAround('lobby', seq, 0, 0))[0]?.text;
const cursor = () => kvGet<string>('history-cursor:lobby');

const fill = (count: number) => {
  server.fill('lobby', ['ann', 'bob'], count);
  server.readBy('lobby', 'bob');
};

/** Opens the chat and waits for the calls that follow. */
const open = async () => {
  await store.openChat('lobby');
  // Waits for the chat's connection, as a message written earlier wouldn't arrive by itself.
  await eventually(() => expect(server.world.hub.isOpen('u_bob', 'lobby')).toBe(true));
  await quiet();
};

bobSignsIn(() => {
  Object.assign(server.world.options, { feed: true, feedLength: 1000, feedPage: 100 });
  fill(500);
});
beforeEach(open);

describe('pages', () => {
  test('load up to the first message and back without gaps, with at most 400 messages in memory', async () => {
    // The window opens with 461 to 500, and a page has 40 rows. Eleven pages lead down to 21, and
    // the limit of 400 rows cuts the newer end at 420.
    for (let page = 1; page < 12; page += 1) await store.loadOlder('lobby');
    expect(span()).toBe('21-420');
    expect(state().hasNewer['lobby']).toBe(true);
    await store.loadOlder('lobby');
    expect(span()).toBe('1-400');
    expect(state().hasOlder['lobby']).toBe(false);
    const asked = pages().length;
    await store.loadOlder('lobby');
    // From 1-400 the three pages add 40, 40 and the last 20 messages. To stay at 400 rows the
    // window drops the first 100, so it starts at 101.
    for (let page = 1; page <= 3; page += 1) await store.loadNewer('lobby');
    expect(texts()).toEqual(Array.from({ length: 400 }, (_, index) => String(index + 101)));
    expect(state()).toMatchObject({ hasOlder: { lobby: true }, hasNewer: { lobby: false } });
    expect(pages()).toHaveLength(asked); // the way back was on the device
  });

  test('keep the shown rows when one is lost, and load it on the next try', async () => {
    const page = server.hold('GET /chats/:id/messages');
    const older = store.loadOlder('lobby');
    await page.arrived;
    expect(state().pagingEdge['lobby']).toBe('older');
    // The first request is still held, so this call must not start a second one.
    void store.loadOlder('lobby'); // scrolling on asks again
    server.disconnect();
    page.release();
    await older;
    expect(state().pagingEdge['lobby']).toBeUndefined();
    expect([span(), state().hasOlder['lobby']]).toEqual(['461-500', true]);
    server.reconnect();
    server.calls.length = 0;
    // Two calls at once must share one request. Two pages would show as 381-500.
    await Promise.all([store.loadOlder('lobby'), store.loadOlder('lobby')]);
    expect([span(), pages().length]).toEqual(['421-500', 1]);
  });

  test('don’t include stored messages with a hole', async () => {
    await store.openAround('lobby', 450); // stores 430 to 469
    await store.openLatest('lobby');
    expect(span()).toBe('461-500');
    // The next page is 421 to 460, of which the device has only 430 to 460. Showing those 31 rows
    // alone would leave out nine messages without a sign.
    await store.loadOlder('lobby');
    expect(texts().slice(0, 3)).toEqual(['421', '422', '423']);
  });
});

describe.each([
  ['with a change feed', { feed: true }],
  ['with a change feed in small portions', { feed: true, feedPage: 1 }],
  ['without a change feed', { feed: false }],
])('a server %s', (_name, options) => {
  test('reports on return what changed elsewhere, also in messages that only the device has', async () => {
    Object.assign(server.world.options, options);
    await store.loadOlder('lobby');
    await open();
    const heard: string[] = [];
    const stop = store.subscribeMessageUpdates(
      'lobby',
      ({ text }) => heard.push(text),
      () => heard.push('reset'),
    );
    store.closeChat('lobby');
    server.later(1_000);
    server.edit('lobby', 470, 'edited');
    server.delete('lobby', 480);
    server.write('lobby', 'ann', 'new');
    await quiet();
    await open();
    await eventually(() => expect(texts().at(-1)).toBe('new'));
    await eventually(() => expect(texts()).toContain('edited'));
    await eventually(() => expect(texts()).not.toContain('480'));
    await quiet();
    expect(await stored(470)).toBe('edited');
    // The deletion is reported with an empty text and the edit with its new one. 'new' is no
    // update of a known message, and 'reset' would mean that the changes weren't followed one by
    // one.
    expect(heard.sort()).toEqual(['', 'edited']);
    stop();
  });
});

test('a message deleted while the chat was closed isn’t shown from the device, with or without a feed', async () => {
  for (const feed of [false, true]) {
    Object.assign(server.world.options, { feed });
    for (let page = 0; page < 3; page += 1) await store.loadOlder('lobby');
    store.closeChat('lobby');
    await quiet();
    // The second round needs another message, since 400 is already deleted by then. Both lie in
    // the page from 381 to 420, the second one above the 40 newest rows.
    const seq = feed ? 401 : 400;
    server.delete('lobby', seq);
    // Empties the memory but not the database, so the older pages can come from the device, where
    // the message still has its text.
    store.useStore.setState({ msgs: {}, hasOlder: {}, hasNewer: {} }); // as after a restart
    await open();
    await store.loadOlder('lobby');
    await store.loadOlder('lobby');
    const message = () => state().msgs['lobby']!.find((one) => one.seq === seq);
    await eventually(() => expect(message()).toMatchObject({ kind: 'deleted' }));
    expect(await stored(seq)).toBe('');
  }
});

test('when the change feed no longer reaches back, everything is loaded again', async () => {
  const onReset = jest.fn();
  const stop = store.subscribeMessageUpdates('lobby', () => undefined, onReset);
  await store.openAround('lobby', 100);
  await store.openLatest('lobby');
  await quiet();
  expect(await stored(100)).toBe('100');
  store.closeChat('lobby');
  // The feed now keeps two changes, and four follow, so the phone's cursor points to a place that
  // is gone. The edit of 100 is one of those it can't learn about.
  server.world.options.feedLength = 2;
  for (const seq of [100, 470, 471, 472]) server.edit('lobby', seq, `edited ${seq}`);
  const before = cursor();
  await open();
  await eventually(() => expect(onReset).toHaveBeenCalled());
  expect(texts()).toEqual(expect.arrayContaining(['edited 470', 'edited 472']));
  expect(await stored(100)).toBeUndefined(); // nothing outdated is left
  expect(cursor()).not.toBe(before);
  stop();
});

describe('while the window refreshes', () => {
  let refreshWindow: typeof import('@/lib/store/window/paging').refreshWindow;
  beforeEach(async () => {
    ({ refreshWindow } =
      require('@/lib/store/window/paging') as typeof import('@/lib/store/window/paging'));
    // Starts with the chat closed, so that each test can open it with its connection or without.
    store.closeChat('lobby');
    await quiet();
  });
  /** Opens the chat without its socket, so that nothing arrives unasked. */
  const openQuietly = () => store.openChat('lobby', new Promise(() => undefined));

  test('a message after a gap isn’t missed', async () => {
    await open();
    beforeAnswer('/chats/lobby/messages', async () => {
      // 'unheard' takes seq 501 and isn't announced, then 'heard' arrives live as 502. The phone
      // has to notice the missing number and load it, not just append the row.
      server.fill('lobby', ['ann'], 1, () => ({ text: 'unheard' }));
      server.write('lobby', 'ann', 'heard');
      await quiet();
    });
    await refreshWindow('lobby');
    await eventually(() => expect(texts().slice(-2)).toEqual(['unheard', 'heard']));
    expect(state().hasNewer['lobby']).toBe(false);
  });

  test('rows that the user has scrolled to stay, even when everything is loaded again', async () => {
    kvSet('history-cursor:lobby', null); // as when the chat was never brought up to date before
    await openQuietly();
    for (let page = 1; page <= 4; page += 1) await store.loadOlder('lobby');
    const shown = state().msgs['lobby'];
    await refreshWindow('lobby');
    expect(cursor()).toBeTruthy();
    // Compares the array itself and not its content: a refresh that changes nothing visible must
    // leave the same object in the store. The four pages had brought the window down to 301.
    expect(state().msgs['lobby']).toBe(shown);
    expect(await stored(301)).toBe('301');
  });

  test('a new message stays shown, though everything is loaded again', async () => {
    await open();
    kvSet('history-cursor:lobby', null);
    const ends: (string | undefined)[] = [];
    const stop = store.useStore.subscribe(() => ends.push(texts().at(-1)));
    beforeAnswer('/chats/lobby/messages?limit=40&change_cursor', async () => {
      server.write('lobby', 'ann', 'new');
      await eventually(() => expect(texts().at(-1)).toBe('new'));
    });
    await refreshWindow('lobby');
    await quiet();
    stop();
    // From the first moment that 'new' was the last row, no later state may end with '500'. An
    // answer that replaced the rows with its own page would make the message flicker.
    expect(ends.slice(ends.indexOf('new'))).not.toContain('500');
    expect(texts().slice(-2)).toEqual(['500', 'new']);
    expect(state().hasNewer['lobby']).toBe(false);
  });

  test('a new message loads the next page', async () => {
    await openQuietly();
    beforeAnswer('/chats/lobby/messages', async () => {
      server.write('lobby', 'ann', 'new');
      // The chat list hears of the message while the window doesn't, as its own connection is
      // missing. The refresh has to notice the difference and fetch the row.
      await eventually(() => expect(state().chats['lobby']?.last_text).toBe('new'));
    });
    await refreshWindow('lobby');
    await eventually(() => expect(texts().at(-1)).toBe('new'));
  });

  test('a user who scrolls to the end gets the next page', async () => {
    await openQuietly();
    await store.openAround('lobby', 100);
    await quiet();
    // Around 100 the window holds 80 to 119. The page asked for during the refresh must not be
    // dropped, so 120 to 159 follow.
    beforeAnswer('/chats/lobby/messages', () => void store.loadNewer('lobby'));
    await refreshWindow('lobby');
    await eventually(() => expect(span()).toBe('80-159'));
  });

  test.each([
    ['another refresh', () => refreshWindow('lobby')],
    ['a jump', () => store.openAround('lobby', 480)],
  ])('an outdated answer doesn’t count after %s', async (_name, interrupt) => {
    await openQuietly();
    beforeAnswer('/chats/lobby/messages', () => {
      // The edit comes while the first answer is on its way, and the interruption then asks anew.
      // If the older answer were applied last, it could put the old text of 490 back. The jump to
      // 480 also shows this row.
      server.edit('lobby', 490, 'edited');
      void interrupt();
    });
    await refreshWindow('lobby');
    await eventually(() => expect(texts()).toContain('edited'));
  });
});

test('a chat that gets private messages is no longer paged from the device', async () => {
  server.chat('lobby', { privateMsg: true });
  store.closeChat('lobby');
  server.write('lobby', 'ann', 'psst', { thread: 'u_bob' });
  await open();
  await eventually(() => expect(texts().at(-1)).toBe('psst'));
  // Counts the requests for rows before a given one, which scrolling up sends when it doesn't read
  // from the device. One call must add exactly one of them.
  const older = () => pages().filter(({ query }) => 'before' in query).length;
  const asked = older();
  await store.loadOlder('lobby');
  expect(older()).toBe(asked + 1);
  expect(texts()).toHaveLength(120);
});
