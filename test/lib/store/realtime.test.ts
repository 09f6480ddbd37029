/*
 * Follows the app's live connections through losses, absences and sign-outs, against a local
 * server whose hub shows which sockets are open. There is one connection for the account and
 * another for the open chat; isConnected() without a chat asks for the first. Tests change
 * something on the server or move the app to the background, advance the fake timers, and then
 * wait for the state to catch up. What was missed while no socket was open has to come from a sync
 * or from loading the history again.
 */
import type { HubFrame } from '@/lib/records';
import { appGoes, bobSignsIn, eventually, quiet, server, state, store } from './live-phone';

const lobby = () => state().chats['lobby']!;
const isConnected = (chat: string | null = null) => server.world.hub.isOpen('u_bob', chat);
const later = (ms: number) => jest.advanceTimersByTime(ms);
const syncs = () => server.seen('GET /sync').length;

bobSignsIn(() => {
  server.fill('lobby', ['ann', 'bob'], 3);
  server.readBy('lobby', 'bob');
});

test('a lost connection is retried with growing delays, up to 15 seconds', () => {
  const { reconnectDelay } = jest.requireActual('@/lib/store/live/socket-line');
  // The delay doubles from 600 ms: the fifth is 600 × 16 = 9600, and the sixth would be 19200, so
  // it is cut to 15000.
  expect([0, 1, 2, 3, 4, 5, 6].map(reconnectDelay)).toEqual([
    600, 1200, 2400, 4800, 9600, 15000, 15000,
  ]);
});

test('a reconnect loads what was missed, however short the loss', async () => {
  server.disconnect();
  await eventually(() => expect(state().online).toBe(false));
  const { seq } = server.write('lobby', 'ann', 'while you were away');
  server.reconnect();
  // The first retry is due after 600 ms. At 500 there must be no connection yet, and the next 100
  // bring it.
  later(500);
  await quiet();
  expect(isConnected()).toBe(false);
  later(100);
  await eventually(() => expect(state().online).toBe(true));
  // The message was written while no socket was open, so no frame announces it. The time lets the
  // sync that follows a connection run.
  later(5_000);
  await eventually(() =>
    expect(lobby()).toMatchObject({ last_seq: seq, last_text: 'while you were away' }),
  );
});

test('a server that closes each chat connection at once isn’t asked for the history each time', async () => {
  await store.openChat('lobby');
  await eventually(() => expect(isConnected('lobby')).toBe(true));
  later(1_000);
  await quiet();
  const history = () => server.seen('GET /chats/lobby/messages').length;
  const before = history();
  // From here on the hub closes every socket as soon as it is added, and the mock's calls count
  // the attempts to connect.
  const closing = jest
    .spyOn(server.world.hub, 'add')
    .mockImplementation(({ socket }) => socket.close(1012));
  server.cutSockets(1012);
  const comeBack = async () => {
    // The count is taken before the timers move, so that an attempt made during this round isn't
    // missed.
    const times = closing.mock.calls.length;
    await quiet();
    later(600);
    await eventually(() => expect(closing.mock.calls.length).toBeGreaterThan(times));
  };
  await comeBack();
  await comeBack();
  await eventually(() => expect(history()).toBe(before + 2));
  // The first two rounds load the history once each. With these 28 it makes 30 rounds, which
  // together may cause at most 8 loads.
  for (let times = 0; times < 28; times += 1) await comeBack();
  expect(history() - before).toBeLessThan(9);

  // The edit happens while no connection lasts, so the app can learn of it only by loading the
  // history once a socket stays open. Otherwise the limit on loads would leave an old text on the
  // screen.
  server.edit('lobby', 1, 'changed meanwhile');
  closing.mockRestore();
  later(600);
  await eventually(() => expect(isConnected('lobby')).toBe(true));
  later(1_000);
  await eventually(() => expect(state().msgs['lobby']?.[0]?.text).toBe('changed meanwhile'));
});

test('a text written offline is sent as soon as the connection is back', async () => {
  await store.openChat('lobby');
  server.disconnect();
  await eventually(() => expect(state().online).toBe(false));
  store.sendText('lobby', 'from the tunnel');
  await eventually(() => expect(state().msgs['lobby']?.at(-1)?.status).toBe('failed'));
  server.reconnect();
  later(600);
  await eventually(() => expect(server.textsIn('lobby').at(-1)).toBe('from the tunnel'));
});

test('a text whose call failed is retried soon, even if the socket stays open', async () => {
  await eventually(() => expect(isConnected()).toBe(true));
  later(6_000); // the sync that follows every connection is over
  await quiet();
  // Only the call is lost and the socket stays open, so no reconnect can trigger the retry. The
  // app has to count itself offline and try again by itself.
  server.loseRequest('POST /chats/:id/messages');
  store.sendText('lobby', 'once more');
  await eventually(() => expect(state().online).toBe(false));
  later(10_000);
  await eventually(() => expect(server.textsIn('lobby').at(-1)).toBe('once more'));
  await eventually(() => expect(state().online).toBe(true));
});

test('after the server has sent it away, the app reconnects only when the user returns to it', async () => {
  // After this close code the app must not reconnect by timer. A minute brings one sync and no
  // socket, yet it still counts as online; only the return from the background connects it again.
  server.cutSockets(4001);
  await eventually(() => expect(isConnected()).toBe(false));
  const before = syncs();
  later(60_000);
  await eventually(() => expect(syncs()).toBe(before + 1)); // the regular sync replaces the socket
  expect(isConnected()).toBe(false);
  expect(state().online).toBe(true);
  appGoes('background');
  appGoes('active');
  await eventually(() => expect(isConnected()).toBe(true));
});

describe('in the background', () => {
  test('a short absence keeps the connections, a longer one closes them without showing as offline', async () => {
    await store.openChat('lobby');
    await eventually(() => expect(isConnected('lobby')).toBe(true));
    const cuts = jest.spyOn(server.world.hub, 'add');
    appGoes('background');
    later(4_900);
    appGoes('active');
    // The connections are closed after 5 seconds in the background. If the return hadn't cancelled
    // that timer, it would fire 100 ms into this second stretch.
    later(4_900);
    await quiet();
    expect(cuts).not.toHaveBeenCalled();

    appGoes('background');
    later(5_000);
    await eventually(() => expect([isConnected(), isConnected('lobby')]).toEqual([false, false]));
    expect(state().online).toBe(true);
    const { seq } = server.write('lobby', 'ann', 'are you there?');
    // Neither a socket nor the regular sync brings the message during a minute in the background.
    // It arrives only after the return.
    later(60_000);
    await quiet();
    expect(lobby().last_seq).toBeLessThan(seq);

    appGoes('active');
    await eventually(() => expect([isConnected(), isConnected('lobby')]).toEqual([true, true]));
    await eventually(() => expect(state().msgs['lobby']?.at(-1)?.text).toBe('are you there?'));
  });

  test('a longer absence ends with new connections, even if timers stood still meanwhile', async () => {
    await store.openChat('lobby');
    await eventually(() => expect(isConnected('lobby')).toBe(true));
    const opened = jest.spyOn(server.world.hub, 'add').mockClear();
    const awayFor = async (ms: number) => {
      appGoes('background');
      // Only the clock jumps; the timers don't run, as on a phone that suspends the app. So the
      // length of the absence has to be judged by the clock on return.
      jest.setSystemTime(Date.now() + ms);
      appGoes('active');
      await quiet();
    };
    await awayFor(4_000);
    store.realtimeHold.call = true;
    // The 4 seconds before were too short to matter, and this minute doesn't count because a call
    // holds the connections. The 6 seconds below exceed the limit and replace both, which makes
    // two calls of add.
    await awayFor(60_000);
    store.realtimeHold.call = false;
    expect(opened).not.toHaveBeenCalled();
    await awayFor(6_000);
    await eventually(() => expect(opened).toHaveBeenCalledTimes(2));
    await eventually(() => expect([isConnected(), isConnected('lobby')]).toEqual([true, true]));
  });

  test('a call or an open voice room keeps the connection', async () => {
    store.realtimeHold.call = true;
    // The two holds overlap, and the end of the call must not release the one of the room.
    store.realtimeHold.room = true;
    store.realtimeHold.call = false;
    appGoes('background');
    later(5_000);
    await quiet();
    expect(isConnected()).toBe(true);
    store.realtimeHold.room = false;
    appGoes('active');
    appGoes('background');
    later(5_000);
    await eventually(() => expect(isConnected()).toBe(false));
  });
});

test('signing in on another device signs out here and closes the connection', async () => {
  server.signIn('bob');
  await eventually(() => expect(state().revokedReason).toBe('new_device'));
  await eventually(() => expect(isConnected()).toBe(false));
  later(60_000);
  await quiet();
  expect(isConnected()).toBe(false);
});

describe('the account’s other devices', () => {
  test('messages read there are read here', async () => {
    server.write('lobby', 'ann', 'one');
    const { seq } = server.write('lobby', 'ann', 'two');
    await eventually(() => expect(lobby()).toMatchObject({ last_seq: seq, unread: 2 }));
    server.readBy('lobby', 'bob', seq - 1);
    await eventually(() => expect(lobby().unread).toBe(1));
  });

  test('a chat joined there appears here', async () => {
    server.join('library', 'bob');
    await eventually(() => expect(state().chats['library']).toBeDefined());
  });

  test('a message in an unknown chat adds the chat', async () => {
    // Bob is put straight into the member list, because a join would make the chat appear by
    // itself, as in the test above. The spread gives garden its own copy of his entry.
    server.chat('garden').members.set('u_bob', { ...server.join('lobby', 'bob') });
    server.write('garden', 'ann', 'hello');
    await eventually(() => expect(state().chats['garden']?.last_text).toBe('hello'));
  });
});

test('incomplete frames change nothing', async () => {
  const before = state();
  const say = (frame: { type: string }) => server.world.hub.toAccount('u_bob', frame as HubFrame);
  // Each frame has an unusable number, lacks a field or brings nothing new. The last type is a
  // name that every plain object inherits, so a lookup by type must not take it for a handler.
  for (const frame of [
    { type: 'read', chat_id: 'lobby', last_read_seq: -1 },
    { type: 'read', chat_id: 'lobby', last_read_seq: 2 ** 52 },
    { type: 'read', chat_id: 'lobby', last_read_seq: 1.5 },
    { type: 'chat_preview', chat_id: 'lobby', seq: before.chats['lobby']?.last_seq, preview: 'x' },
    { type: 'chat', chat_id: 'lobby', preview: 'no number' },
    { type: 'private_request' },
    { type: 'toString', chat_id: 'lobby' },
  ]) {
    say(frame);
  }
  await quiet();
  // toBe compares identity: even an equal copy of the chats would count as a change.
  expect(state().chats).toBe(before.chats);
});

test('calls and screen recorders are passed on to subscribers', async () => {
  const heard: string[] = [];
  const listener = (frame: { type: string }) => heard.push(frame.type);
  store.hubListeners.add(listener);
  const types = ['call', 'call_accepted', 'call_end', 'security_capture', 'invite'];
  for (const type of types)
    server.world.hub.toAccount('u_bob', { type, chat_id: 'lobby' } as HubFrame);
  // The invite is sent last and raises a counter instead of reaching the listeners. Once it has
  // arrived, the four frames before it have been handled too.
  await eventually(() => expect(state().inviteTick).toBeGreaterThan(0));
  expect(heard).toEqual(types.slice(0, 4));
  store.hubListeners.delete(listener);
});
