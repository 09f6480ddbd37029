/*
 * Checks how a chat window gets its messages on opening: from memory, from disk or from the
 * server, also when requests fail, arrive late or are overtaken by another opening. The tests act
 * through the store and read its state, while the in-memory server is steered from the other side
 * by writing, holding, losing or refusing. Time is faked, so a test first moves the timers and
 * then lets pending work finish with quiet or eventually before it looks. Before the tests, the
 * lobby gets more messages than one window holds, and the hall fewer.
 */
import { kvGet, kvSet } from '@/lib/db';
import { bobSignsIn, eventually, quiet, server, state, store } from './live-phone';

const texts = (chat = 'lobby') => state().msgs[chat]?.map(({ text }) => text) ?? [];
/**
 * Asks the server's hub and not the store, so it shows whether the connection really exists.
 */
const isConnected = (chat = 'lobby') => server.world.hub.isOpen('u_bob', chat);
/**
 * Fires due timers at once but doesn't wait for promises they start; hence the quiet or eventually
 * after it.
 */
const later = (ms: number) => jest.advanceTimersByTime(ms);
const asked = () => server.seen('GET /chats/:id/messages').length;

const fill = (chat: string, count: number) => {
  server.fill(chat, ['ann', 'bob'], count);
  // Without this the messages would be unread, and the chat would open at the first of them
  // instead of at its end.
  server.readBy(chat, 'bob');
};

/** As after a restart: the chats are known, their messages only on disk. */
const forgetWindows = () => store.useStore.setState({ msgs: {}, hasOlder: {}, hasNewer: {} });

/** Records what the screens show while a chat opens. */
const watch = () => {
  const seen: string[] = [];
  const stop = store.useStore.subscribe(({ openChatId, openingWindow, msgs }) => {
    // A dash means that no chat is open or its window is still loading; 0 would be an open chat
    // that shows up empty.
    const shown = openChatId && !openingWindow ? (msgs[openChatId]?.length ?? 0) : '-';
    seen.push(`${openChatId} ${shown}`);
  });
  return { seen, stop };
};

bobSignsIn(() => {
  fill('lobby', 60);
  fill('hall', 5);
});

test('a chat that was written in before its first opening shows its other messages too', async () => {
  server.chat('den', { privateMsg: true });
  server.join('den', 'ann', { role: 'owner' });
  server.join('den', 'bob');
  server.write('den', 'ann', 'for you alone', { thread: 'u_bob' });
  await store.sync(true);
  store.sendText('den', 'hello');
  await eventually(() => expect(state().msgs['den']?.[0]?.seq).toBe(1));
  await store.openChat('den');
  expect(texts('den')).toEqual(['for you alone', 'hello']);
});

test('a chat that was written in after a change of rights shows its other messages too', async () => {
  await store.openChat('hall');
  store.closeChat('hall');
  // The new role empties the window that the first opening had loaded, so the text sent next is
  // alone in it.
  server.join('hall', 'bob', { role: 'admin' });
  await eventually(() => expect(texts('hall')).toEqual([]));
  store.sendText('hall', 'hello');
  // The hall has messages 1 to 5, so the sent one becomes 6. As it is first in the window, the
  // five before it are still absent, and the opening must not take the window for complete.
  await eventually(() => expect(state().msgs['hall']?.[0]?.seq).toBe(6));
  await store.openChat('hall');
  expect(texts('hall')).toEqual(['1', '2', '3', '4', '5', 'hello']);
});

describe('from the chat list', () => {
  beforeEach(async () => {
    // This opening puts the window on disk. Only then may the memory be emptied, and the call log
    // last, so that it holds just what the test itself causes.
    await store.openChat('lobby');
    store.closeChat('lobby');
    await quiet();
    forgetWindows();
    server.calls.length = 0;
  });

  test('a stored chat shows with the first change, and the network waits for the screen', async () => {
    const { seen, stop } = watch();
    store.prepareChatOpen('lobby');
    expect(await store.openChatFromList('lobby')).toBe(true);
    stop();
    // A single entry: no change showed a dash or an empty chat before the 40 messages.
    expect(seen).toEqual(['lobby 40']);

    let arrive = () => {};
    const visit = store.enterChat('lobby', new Promise<void>((resolve) => (arrive = resolve)));
    // Stays below the limit of three seconds, so that nothing but the arrival of the screen can
    // start the network.
    later(2_000);
    await quiet();
    expect([isConnected(), server.calls]).toEqual([false, []]);
    arrive();
    await eventually(() => expect(isConnected()).toBe(true));
    expect(visit.isCurrent()).toBe(true);
    visit.release();
    expect(state().openChatId).toBeNull();
    await eventually(() => expect(isConnected()).toBe(false));
  });

  test('the network waits at most three seconds for the screen', async () => {
    await store.openChatFromList('lobby');
    await quiet();
    // 2,900 ms and then 100 more make exactly the three seconds; no screen ever reports its
    // arrival here.
    later(2_900);
    await quiet();
    expect(isConnected()).toBe(false);
    later(100);
    await eventually(() => expect(isConnected()).toBe(true));
  });

  test('of two quick presses the second counts', async () => {
    const first = store.openChatFromList('lobby');
    const second = store.openChatFromList('hall');
    expect([await first, await second]).toEqual([false, true]);
    expect(state().openChatId).toBe('hall');
  });

  test('a jump loads the chat around its message', async () => {
    await store.openChatFromList('lobby');
    // The stored window holds messages 21 to 60, so message 10 has to be loaded from the server.
    store.enterChat('lobby', undefined, 10);
    await eventually(() => expect(state().windowAnchor['lobby']).toBe(10));
    expect(state().entry['lobby']).toMatchObject({ anchor: 'seq', seq: 10 });
  });
});

test('an unread chat opens at its first unread message', async () => {
  fill('news', 60);
  server.join('news', 'bob', { lastRead: 30 });
  await store.sync(true);
  await store.openChat('news');
  expect(state().entry['news']).toMatchObject({ anchor: 'unread', seq: 31, unreadAnchor: 31 });
  // Message 31 follows the last one read, 30. The window starts 20 messages before it, at 11.
  expect([state().windowAnchor['news'], texts('news')[0]]).toEqual([31, '11']);
});

test('a chat stays open until the screen that holds it closes', async () => {
  await store.openChat('lobby');
  const visit = store.enterChat('lobby');
  store.closeChat('lobby'); // the voice room leaves
  expect([state().openChatId, visit.isCurrent()]).toEqual(['lobby', true]);

  await store.openChat('lobby'); // it comes back, on top of the chat screen
  // The second opening took the chat over, so releasing the old visit must not close it. The next
  // closeChat does, as no visit holds the chat any more.
  expect(visit.isCurrent()).toBe(false);
  visit.release();
  expect(state().openChatId).toBe('lobby');
  store.closeChat('lobby');
  expect(state().openChatId).toBeNull();
});

test('a chat that the device doesn’t know yet is fetched once', async () => {
  store.forgetChat('hall');
  server.calls.length = 0;
  await store.openChat('hall');
  expect(texts('hall')).toHaveLength(5);
  expect(server.seen('GET /sync')).toHaveLength(1);
  await eventually(() => expect(isConnected('hall')).toBe(true));
});

test('a chat that the user joins while its screen waits appears by itself, also after a removal', async () => {
  await store.openChat('new');
  expect(state()).toMatchObject({ openChatId: 'new', openingWindow: true });
  // The second round adds three messages to the three already there, hence 6. The chat is not
  // opened again between the rounds: its waiting screen has to survive the removal.
  for (const count of [3, 6]) {
    server.fill('new', ['ann', 'bob'], 3);
    server.readBy('new', 'bob');
    await store.sync(true);
    await eventually(() => expect(texts('new')).toHaveLength(count));
    await eventually(() => expect(isConnected('new')).toBe(true));
    server.kick('new', 'bob');
    await eventually(() => expect(state().chats['new']?.role ?? null).toBeNull());
    expect(texts('new')).toEqual([]);
  }
});

test('a failed opening can be tried again', async () => {
  const reconnect = server.loseRequest('GET /chats/lobby/messages', Infinity);
  await store.openChat('lobby');
  expect(state()).toMatchObject({ openingWindow: true, windowError: { lobby: expect.any(Error) } });
  reconnect();
  await store.retryChatWindow('lobby');
  expect(texts()).toHaveLength(40);
  expect(state()).toMatchObject({ openingWindow: false, windowError: { lobby: undefined } });
});

test.each(['held', 'stored'])(
  'an unread chat that opens offline shows its %s messages, and the unread ones follow',
  async (known) => {
    await store.openChat('lobby');
    store.closeChat('lobby');
    await quiet();
    // Held messages are still in memory; stored ones must be read back from disk.
    if (known === 'stored') forgetWindows();
    const reconnect = server.loseRequest('GET /chats/lobby/messages', Infinity);
    for (const text of ['new 1', 'new 2']) server.write('lobby', 'ann', text);
    await eventually(() => expect(state().chats['lobby']?.unread).toBe(2));

    await store.openChat('lobby');
    expect(state()).toMatchObject({ openingWindow: false, hasNewer: { lobby: true } });
    // The server has 62 messages by now, but the window still ends at 60, and hasNewer tells that
    // more follow.
    expect([texts().length, texts().at(-1)]).toEqual([40, '60']);
    reconnect();
    await store.loadNewer('lobby'); // the list asks again and again
    expect(texts().slice(-3)).toEqual(['60', 'new 1', 'new 2']);
  },
);

test('a chat opened offline before the account was known offers a retry and keeps unsent texts', async () => {
  server.chat('den', { privateMsg: true });
  fill('den', 5);
  await store.logout();
  server.refuse('GET /me', 500, 'server_error');
  const signing = store.finishDeviceLogin({ token: server.signIn('bob'), needs_profile: false });
  await expect(signing).rejects.toMatchObject({ status: 500 });
  // The sign-in has failed, but its token still loads the chats. Holding this answer keeps the
  // account unknown while the den is opened and written in.
  const account = server.hold('GET /me');
  await eventually(() => expect(state().chats).toHaveProperty('den'));
  await store.openChat('den');
  expect(texts('den')).toHaveLength(5);
  // Keeps the text unsent until the release below, so that it is still pending when the window
  // fails to load.
  const post = server.hold('POST /chats/den/messages');
  store.sendText('den', 'hello');
  await store.openChat('hall');
  account.release();
  await eventually(() => expect(state().me).not.toBeNull());

  const reconnect = server.loseRequest('GET /chats/den/messages', Infinity);
  await store.openChat('den');
  expect(state().windowError['den']).toBeInstanceOf(Error);
  expect(state().msgs['den']).toMatchObject([{ text: 'hello', status: 'pending' }]);
  reconnect();
  post.release();
  await store.retryChatWindow('den');
  await eventually(() => expect(texts('den')).toEqual(['1', '2', '3', '4', '5', 'hello']));
});

test('a chat that denies access counts as left', async () => {
  // Changes the server's data directly instead of kicking, so the opening itself has to discover
  // the loss.
  server.world.chats.get('lobby')!.members.delete('u_bob');
  await store.openChat('lobby');
  expect(state().chats['lobby']?.role ?? null).toBeNull();
  expect(state().windowError['lobby']).toBeUndefined();
});

test('an opening that is overtaken by another changes nothing', async () => {
  const slow = server.hold('GET /chats/lobby/messages');
  const first = store.openChat('lobby');
  // Makes sure that the first request is under way before the hall overtakes it.
  await slow.arrived;
  await store.openChat('hall');
  slow.release();
  await first;
  await quiet();
  expect([texts(), texts('hall').length, isConnected()]).toEqual([[], 5, false]);
  // The overtaken opening isn't counted either.
  expect(kvGet('chatOpenCounts')).toEqual({ hall: 1 });
});

test('the eight most opened chats are loaded in advance', async () => {
  for (let index = 0; index < 9; index += 1) {
    fill(`c${index}`, 50);
    // Gives the last messages different times, so that c8 is the newest chat and c0 the oldest.
    server.world.chats.get(`c${index}`)!.messages.at(-1)!.createdAt += index;
  }
  await store.sync(true);
  for (let index = 0; index < 9; index += 1) await store.openChat(`c${index}`);
  store.closeChat('c8');
  await quiet();
  forgetWindows();
  // Replaces the counts from the loop above. The eight places go to lobby, c0 and c1 by count,
  // then to c8 down to c4 by date; c2 and c3 get none. Without the lobby, seven windows remain.
  kvSet('chatOpenCounts', { lobby: 9, c0: 5, c1: 3 });
  later(1_000);
  await quiet();
  const { warmChats } =
    require('@/lib/store/window/warm-up') as typeof import('@/lib/store/window/warm-up');
  const { warmWindows } =
    require('@/lib/store/window/history-revision') as typeof import('@/lib/store/window/history-revision');
  warmWindows.clear();
  warmChats();
  later(350);
  await eventually(() => expect(warmWindows.size).toBe(7));
  await quiet();
  // The lobby comes first, but was never opened: nothing of it is stored.
  expect([...warmWindows.keys()]).toEqual(['c0', 'c1', 'c8', 'c7', 'c6', 'c5', 'c4']);
  const before = asked();
  const { seen, stop } = watch();
  // Not awaited: watching stops at once, so the 30 messages must have been shown from memory,
  // before any answer could come.
  void store.openChat('c0');
  stop();
  expect(seen).toEqual(['c0 30']);
  expect(asked()).toBe(before);
});
