/*
 * Bob's app runs against a local server, whose `hub` holds the open sockets. The tests cause
 * events on the server and wait until the store's state shows them. Pauses before a new connection
 * pass by moving Jest's clock. Where nothing may happen, a test lets the app become quiet before
 * it looks.
 */
import type { ChatFrame } from '@/lib/records';
import { addChat, type Chat } from '../../../server/world';
import { bobSignsIn, eventually, quiet, server, state, store } from './live-phone';

const texts = (chat = 'lobby') => state().msgs[chat]?.map((message) => message.text) ?? [];
/**
 * Asks the server's side, which may differ for a moment from what the app believes.
 */
const isConnected = (chat: string) => server.world.hub.isOpen('u_bob', chat);
/**
 * Sends a frame to the sockets of a chat without changing anything on the server. The cast also
 * admits frames that the type doesn't know.
 */
const say = (chat: string, frame: { type: string; [field: string]: unknown }) =>
  server.world.hub.inChat(chat, () => frame as ChatFrame);

/**
 * Waits for the socket too, because a frame sent before it is open would reach nobody.
 */
const open = async (chat: string) => {
  await store.openChat(chat);
  await eventually(() => expect(isConnected(chat)).toBe(true));
};

bobSignsIn(() => {
  server.fill('lobby', ['ann', 'bob'], 3);
});

test('the open chat shows new, edited and deleted messages', async () => {
  await open('lobby');
  const { seq } = server.write('lobby', 'ann', 'helo');
  await eventually(() => expect(texts()).toEqual(['1', '2', '3', 'helo']));
  server.edit('lobby', seq, 'hello');
  // A deleted message keeps its place in the list with an empty text.
  server.delete('lobby', 2);
  await eventually(() => expect(texts()).toEqual(['1', '', '3', 'hello']));
  expect(state().chats['lobby']?.last_text).toBe('hello');
});

test('a lost socket reconnects to the open chat and loads missed messages', async () => {
  await open('lobby');
  server.world.hub.cut(1012, (line) => line.chat === 'lobby');
  await eventually(() => expect(isConnected('lobby')).toBe(false));
  // No socket is open now, so the app can get this message only by loading it after it reconnects.
  server.write('lobby', 'ann', 'missed');
  jest.advanceTimersByTime(600);
  await eventually(() => expect(texts()).toEqual(['1', '2', '3', 'missed']));

  server.world.hub.cut(1012, (line) => line.chat === 'lobby');
  // The chat is closed while its socket is down, so even a minute later no new connection may
  // appear.
  store.closeChat('lobby');
  jest.advanceTimersByTime(60_000);
  await quiet();
  expect(isConnected('lobby')).toBe(false);
});

test('a message written just before the socket connects isn’t missed', async () => {
  await open('lobby');
  store.closeChat('lobby');
  await eventually(() => expect(isConnected('lobby')).toBe(false));
  const { hub } = server.world;
  // Keeps the real method, since a call of `hub.add` inside the mock would run the mock again.
  const add = hub.add.bind(hub);
  const spy = jest.spyOn(hub, 'add').mockImplementation((line) => {
    // Written before the socket is registered, so no event about it reaches Bob.
    if (line.chat === 'lobby') server.write('lobby', 'ann', 'just before');
    add(line);
  });
  // The first load of the history fails as well, which leaves the message to a later load.
  server.loseRequest('GET /chats/lobby/messages');
  await open('lobby');
  spy.mockRestore();
  jest.advanceTimersByTime(1_000);
  await eventually(() => expect(texts()).toEqual(['1', '2', '3', 'just before']));
});

test('typing is sent, and shown until the message comes', async () => {
  await open('lobby');
  const heard = jest.spyOn(server, 'typing');
  await eventually(() => {
    store.sendTyping('lobby');
    expect(heard).toHaveBeenCalledWith('lobby', 'u_bob');
  });
  // A chat without a socket must be ignored and not throw.
  store.sendTyping('nowhere');
  server.typing('lobby', 'ann');
  await eventually(() => expect(state().typing['lobby']?.name).toBe('Ann'));
  server.write('lobby', 'ann', 'done');
  await eventually(() => expect(state().typing['lobby']).toBeUndefined());
});

test('pins, voice room and settings of the open chat update at once', async () => {
  await open('lobby');
  say('lobby', { type: 'pins', pins: [2, 3] });
  say('lobby', { type: 'room', room: { live: true } });
  server.chat('lobby', { title: 'Foyer' });
  // The frame doesn't contain the new title, so the app has to load the chat to learn it.
  say('lobby', { type: 'chat_changed' });
  await eventually(() => {
    expect(state().pins['lobby']).toEqual([2, 3]);
    expect(state().chats['lobby']).toMatchObject({ title: 'Foyer' });
  });
});

test('a setting that is switched off is off at once, though the server leaves it out', async () => {
  const { memberPerms } = server.chat('lobby');
  const on: Partial<Chat> = {
    slowMode: 30,
    autoDelete: 86_400,
    noSave: true,
    noScreenshots: true,
    hideMembers: true,
    emojiMode: 'none',
    reactions: { mode: 'none', allowed: [] },
    memberPerms: { ...memberPerms, text: false },
    lockedContent: true,
  };
  // An untouched chat supplies the usual value of each setting for switching them off below.
  const usual = addChat(server.world, { id: 'usual' });
  const chat = server.chat('lobby', on);
  // Bob may edit the settings as the owner, and being silenced without end makes him
  // `write_banned`.
  const bob = server.join('lobby', 'bob', {
    role: 'owner',
    perms: ['edit_info'],
    silencedUntil: Infinity,
  });
  await store.sync(true);
  await open('lobby');
  const shown = () => state().chats['lobby']!;
  expect(shown()).toMatchObject({ slow_mode: 30, hide_members: true, write_banned: true });

  await store.saveChatSettings('lobby', { hide_members: false });
  // A setting that is off may be false or absent.
  expect(shown().hide_members).toBeFalsy();

  bob.silencedUntil = 0;
  for (const name of Object.keys(on) as 'noSave'[]) chat[name] = usual[name];
  say('lobby', { type: 'chat_changed' });
  await eventually(() => expect(shown().write_banned).toBeFalsy());
  const before = shown();
  await store.sync(true);
  // The same object must remain: the event has already brought everything that a full sync brings.
  expect(shown()).toBe(before);
});

test('a removed member keeps the chat in the list, without its history', async () => {
  server.chat('lobby', { visibility: 'public' });
  await open('lobby');
  server.kick('lobby', 'bob');
  await eventually(() => expect(state().chats['lobby']?.role ?? null).toBeNull());
  expect(texts()).toEqual([]);
  jest.advanceTimersByTime(60_000);
  await quiet();
  expect(isConnected('lobby')).toBe(false);
});

test('a private chat closes and reopens with the team, and disappears when access ends', async () => {
  const closesAt = Date.now() + 3_600_000;
  const support = { closed: false, closesAt, student: 'u_bob', coach: 'u_ann' };
  server.chat('sup_1', { kind: 'support', parent: 'lobby', support });
  server.join('sup_1', 'ann');
  server.join('sup_1', 'bob');
  // Bob joins while his app is running, so the chat has to appear without a new sign-in.
  await eventually(() => expect(state().chats['sup_1']).toBeDefined());
  await open('sup_1');
  for (const status of ['closed', 'open'] as const) {
    say('sup_1', { type: 'support_status', status, closes_at: closesAt });
    await eventually(() =>
      expect(state().chats['sup_1']).toMatchObject({
        support: { status },
        can_post: status === 'open',
      }),
    );
  }
  // An unknown status is ignored, and the chat stays open as the loop left it.
  say('sup_1', { type: 'support_status', status: 'sleeping', closes_at: closesAt });
  await quiet();
  expect(state().chats['sup_1']?.support?.status).toBe('open');

  // Deleting the member directly bypasses `server.kick`, so the closing of the socket with 4003 is
  // the only sign. The private chat then leaves the list altogether.
  server.world.chats.get('sup_1')!.members.delete('u_bob');
  server.world.hub.cut(4003, (line) => line.chat === 'sup_1');
  await eventually(() => expect(state().chats['sup_1']).toBeUndefined());
});

test('a removed member learns of it even if the connection closes before any event', async () => {
  await open('lobby');
  server.world.chats.get('lobby')!.members.delete('u_bob');
  server.world.hub.cut(4003, (line) => line.chat === 'lobby');
  await eventually(() => expect(state().chats['lobby']?.role ?? null).toBeNull());
});
