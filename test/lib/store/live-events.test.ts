/*
 * Checks how live events change the store of a signed-in phone: messages, previews, unread counts,
 * mentions and the notices inside the app. The server writes or edits, the events travel over real
 * sockets, and the tests move the mocked clock so that queued events are applied. Where something
 * must not happen, a test first waits for a visible effect of the same event or for a quiet
 * moment. Otherwise it would pass before the event had arrived.
 */
import { appGoes, bobSignsIn, eventually, quiet, server, state, store } from './live-phone';

const chat = (id = 'lobby') => state().chats[id]!;
const texts = () => state().msgs['lobby']?.map((message) => message.text) ?? [];
const notice = () => {
  const { useToast } = jest.requireActual('@/lib/toast');
  return useToast.getState().notice?.text;
};

/**
 * Opening resolves independently of the socket, so this also waits until the server counts bob's
 * connection to the lobby. Messages written earlier would not test that socket.
 */
const open = async () => {
  await store.openChat('lobby');
  await eventually(() => expect(server.world.hub.isOpen('u_bob', 'lobby')).toBe(true));
};

bobSignsIn(() => {
  server.fill('lobby', ['ann', 'bob'], 3);
  server.fill('garden', ['ann', 'bob'], 3);
  server.readBy('lobby', 'bob');
});
afterEach(() => {
  jest.advanceTimersByTime(3_000); // hides a notice
});

test('a burst of messages changes the state only once', async () => {
  await open();
  // Lets answers from the opening settle before changes are counted.
  await quiet();
  let changes = 0;
  const stop = store.useStore.subscribe((now, before) => {
    // On a busy machine, answers from the opening may still arrive.
    const isNews = now.msgs['lobby'] !== before.msgs['lobby'] || now.chats !== before.chats;
    if (isNews) changes += 1;
  });
  // The clock stands still while the 20 events arrive, and `quiet` then moves it by 32 ms, so they
  // are applied in one change. With the 3 filled messages the window holds 23.
  for (let i = 1; i <= 20; i += 1) server.write('lobby', 'ann', `burst ${i}`);
  await quiet();
  stop();
  expect(texts()).toHaveLength(23);
  expect(chat()).toMatchObject({ last_text: 'burst 20', unread: 20 });
  expect(changes).toBe(1);
});

test('messages missing before a live one are fetched first', async () => {
  await open();
  server.fill('lobby', ['ann'], 2, () => ({ text: 'untold' }));
  // The window ends at 3 and this is message 6, so 4 and 5 have to be fetched before it may join.
  server.write('lobby', 'ann', 'told');
  await eventually(() => expect(texts()).toEqual(['1', '2', '3', 'untold', 'untold', 'told']));
  expect(state().hasNewer['lobby']).toBe(false);
});

test('a message that is edited while its chat opens shows the new text', async () => {
  const page = server.hold('GET /chats/lobby/messages');
  const opening = store.openChat('lobby');
  await page.arrived;
  await eventually(() => expect(state().openingWindow).toBe(true));
  const { connectChat } = jest.requireActual('@/lib/store/live/chat-socket');
  // Connects while the page is still held, so the edit reaches the phone before the messages it
  // belongs to. It has to be kept and must win over the text in the page.
  connectChat('lobby');
  await eventually(() => expect(server.world.hub.isOpen('u_bob', 'lobby')).toBe(true));
  server.edit('lobby', 2, 'two');
  await quiet();
  page.release();
  await opening;
  expect(texts()).toEqual(['1', 'two', '3']);
});

test('a message that the user writes on another device marks the chat as read', async () => {
  const { seq } = server.write('lobby', 'bob', 'from my other phone');
  await eventually(() => expect(chat()).toMatchObject({ last_seq: seq, unread: 0 }));
  // The read report is sent after a delay, and timers move only with the mocked clock.
  jest.advanceTimersByTime(350);
  await eventually(() =>
    expect(server.seen('POST /chats/lobby/read').at(-1)?.body).toEqual({ seq }),
  );
  expect(notice()).toBeUndefined();
});

test('a mention is listed and counted once, whichever socket reports it first', async () => {
  await open();
  const { seq } = server.write('lobby', 'ann', 'hi @bob_user');
  await eventually(() => expect(texts()).toHaveLength(4));
  // Gives a second report of the same mention time to arrive, which must not raise the count to 2.
  await quiet();
  expect(state().unreadMentionSeqs['lobby']).toEqual([seq]);
  expect(chat().unread_mentions).toBe(1);
  server.delete('lobby', seq);
  await eventually(() => expect(state().unreadMentionSeqs['lobby']).toEqual([]));
  expect(chat().unread_mentions).toBe(0);
});

describe('a notice inside the app', () => {
  test('tells of the latest message elsewhere, not of the open chat', async () => {
    await open();
    server.write('lobby', 'ann', 'seen at once');
    await eventually(() => expect(texts()).toHaveLength(4));
    expect(notice()).toBeUndefined();
    server.write('garden', 'ann', 'first');
    // The text is cut where the emoji stands. The thumb and its skin tone are two code points of
    // two UTF-16 units each, so a cut inside would leave a broken character. The whole emoji is
    // dropped instead.
    server.write('garden', 'ann', `${'x'.repeat(68)}👍🏽 and more`);
    await eventually(() =>
      expect(notice()).toBe(`${chat('garden').title} · Ann: ${'x'.repeat(68)}…`),
    );
    // Text that starts in a right-to-left script is wrapped in U+2067 and U+2069, which isolate
    // its direction from the title and name before it. The line break becomes a space.
    server.write('garden', 'ann', 'مع Bob؟\nنعم');
    await eventually(() =>
      expect(notice()).toBe(`${chat('garden').title} · Ann: \u2067مع Bob؟ نعم\u2069`),
    );
    await store.openChat('garden');
    expect(notice()).toBeUndefined(); // it would cover the message
  });

  test('doesn’t replace an error', async () => {
    const { toast } = jest.requireActual('@/lib/toast');
    toast('Slow mode is on', 'err');
    server.write('garden', 'ann', 'meanwhile');
    // The preview shows that the event has been handled, so the error still standing means that it
    // wasn't replaced.
    await eventually(() => expect(chat('garden').last_text).toBe('meanwhile'));
    expect(notice()).toBe('Slow mode is on');
  });

  test('isn’t shown for muted chats, nor while the app is in the background', async () => {
    await store.setChatPref('garden', { muted: true });
    server.write('garden', 'ann', 'muted');
    await eventually(() => expect(chat('garden').last_text).toBe('muted'));
    // The lobby isn't muted, so here the app's state alone has to keep the notice away.
    appGoes('inactive');
    server.write('lobby', 'ann', 'unseen');
    await eventually(() => expect(chat().last_text).toBe('unseen'));
    expect(notice()).toBeUndefined();
  });
});

test('an event from before the history was cleared is dropped', async () => {
  await open();
  const { liveEvents, queueLiveEvent } = jest.requireActual('@/lib/store/live/live-events');
  const { invalidateHistory } = jest.requireActual('@/lib/store/window/history-revision');
  queueLiveEvent('lobby', { type: 'typing', name: 'Ann', at: 1 });
  // Comes between queueing and flushing, so the event is still waiting when its history becomes
  // invalid. The flush has to notice this and drop it.
  invalidateHistory('lobby');
  liveEvents.flush();
  expect(state().typing['lobby']).toBeUndefined();
});
