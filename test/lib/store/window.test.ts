/*
 * Checks which stretch of a chat's history is shown, and where it is anchored, when a chat is
 * opened or the user jumps. The first half feeds hand-made rows to the pure rules, which choose an
 * anchor, accept or refuse stored and held windows, and tell whether a request has missed
 * something. The second half runs the store against a simulated server with 300 messages in the
 * lobby. There, requests are held, lost or overtaken by events, to check that the latest wish of
 * the user wins and that a failed load doesn't harm the window on screen.
 */
import { PRIVATE_SEQUENCE_START as PRIVATE } from '@/lib/private-messages';
import { captureChatEntry } from '@/lib/store/window/chat-entry';
import {
  anchorIn,
  hasMovedOn,
  heldWindow,
  storedWindow,
  type Target,
} from '@/lib/store/window/window-rules';
import { beforeAnswer } from '../../before-answer';
import { aChat, aMessage } from '../../records';
import { bobSignsIn, eventually, quiet, server, state, store } from './live-phone';

/**
 * Both ends are included: rows(61, 100) makes 40 messages.
 */
const rows = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => aMessage({ seq: from + index }));
const whisper = aMessage({ seq: PRIVATE + 1, private: true });

describe('opening a window', () => {
  // Number 4 is missing on purpose, and the last row is an unsent message without a number.
  const window = [
    ...rows(1, 2),
    aMessage({ seq: 3, kind: 'deleted' }),
    whisper,
    ...rows(5, 6),
    aMessage({ seq: null }),
  ];
  // Without the unread flag the number must match a message that can be shown, so 3 and 4 give
  // null. With it the search moves on: from 3 it passes the deleted message and the whisper and
  // stops at 5, while from 7 it finds nothing.
  test.each<[string, number | null, boolean, number | null]>([
    ['the bottom', null, false, null],
    ['a message', 5, false, 5],
    ['no missing message', 4, false, null],
    ['no deleted message', 3, false, null],
    ['a private message', whisper.seq, false, whisper.seq],
    ['the first unread message that is neither deleted nor private', 3, true, 5],
    ['the bottom if nothing is unread', 7, true, null],
  ])('the anchor is %s', (_name, seq, unread, expected) => {
    expect(anchorIn(window, seq, unread)).toBe(expected);
  });

  const bottom: Target = { anchor: 'bottom' };
  const unread = (seq: number): Target => ({ anchor: 'unread', seq });
  const nothing = { shown: [] };
  // The chat ends at 100 and was cleared up to 10. Rows that stop at 99 can't show the bottom, and
  // rows from 60 can't show a first unread 50, since 50 to 59 may hold it. Of rows 5 to 100 those
  // from 11 on remain, and nothing older exists.
  test.each<[string, ReturnType<typeof rows>, Target, object]>([
    [
      'the newest messages',
      rows(61, 100),
      bottom,
      { shown: [61, 100], hasOlder: true, anchor: null },
    ],
    ['nothing without the newest message', rows(60, 99), bottom, nothing],
    ['nothing if all are unsent', [aMessage({ seq: null })], bottom, nothing],
    [
      'nothing from before the history was cleared',
      rows(5, 100),
      bottom,
      { shown: [11, 100], hasOlder: false },
    ],
    ['around a message', rows(30, 70), { anchor: 'seq', seq: 50 }, { anchor: 50, hasNewer: true }],
    ['at the first unread message', rows(30, 70), unread(50), { anchor: 50 }],
    ['nothing if the first unread message may lie before them', rows(60, 100), unread(50), nothing],
    [
      'the next message if the first unread one was deleted',
      [aMessage({ seq: 11, kind: 'deleted' }), ...rows(12, 100)],
      unread(11),
      { anchor: 12 },
    ],
  ])('stored rows show %s', (_name, stored, target, expected) => {
    const found = storedWindow(aChat({ last_seq: 100, cleared_seq: 10 }), stored, target);
    const seqs = found?.window.messages.map(({ seq }) => seq) ?? [];
    // Reduces the window to its first and last number. A refused window gives an empty list, which
    // is what "nothing" expects.
    const shown = [seqs[0], seqs.at(-1)].filter((seq) => seq !== undefined);
    expect({ shown, ...found?.window, anchor: found?.anchor }).toMatchObject(expected);
  });

  // The held window covers 21 to 50. Read up to 44, the first unread message is 45, which lies
  // inside, so the window serves although the chat goes on to 60. Read up to 50 it would be 51,
  // which lies outside.
  test.each<[string, object, boolean, boolean]>([
    ['the newest messages', { last_seq: 50, last_read_seq: 50 }, false, true],
    ['not when newer ones exist', { last_seq: 51, last_read_seq: 51 }, false, false],
    ['not away from the end', { last_seq: 50, last_read_seq: 50 }, true, false],
    [
      'a first unread message among them',
      { last_seq: 60, last_read_seq: 44, unread: 16 },
      false,
      true,
    ],
    [
      'no first unread message after them',
      { last_seq: 60, last_read_seq: 50, unread: 10 },
      false,
      false,
    ],
  ])('a window in memory is shown again: %s', (_name, chat, hasNewer, expected) => {
    const held = { messages: rows(21, 50), hasOlder: true, hasNewer };
    expect(!!heldWindow(held, captureChatEntry(aChat(chat)))).toBe(expected);
  });
});

// The public head was 9 before the request and the answer holds 1 to 10. A head of 10 is thus
// covered, but 11 was missed. A private arrival is looked up separately, as the public head
// doesn't show it.
test.each<[string, { head?: number; arrival?: typeof whisper }, boolean]>([
  ['nothing arrived', {}, false],
  ['a message that the answer holds', { head: 10 }, false],
  ['a message that the answer lacks', { head: 11 }, true],
  ['a private message that the answer lacks', { arrival: whisper }, true],
])(
  'whether messages were missed during a request: %s',
  (_name, { head = 9, arrival }, expected) => {
    const before = { publicHead: 9, privateArrival: undefined };
    const now = { publicHead: head, privateArrival: arrival };
    expect(hasMovedOn(before, now, rows(1, 10))).toBe(expected);
    // The answer is empty here, but the fourth argument holds all that has arrived, so nothing
    // counts as missed.
    expect(hasMovedOn(before, now, [], [...rows(1, 11), whisper])).toBe(false);
    // With the same state before and after, nothing has arrived, and even an empty answer misses
    // nothing.
    expect(hasMovedOn(now, now, [])).toBe(false);
  },
);

describe('with a server', () => {
  const texts = (chat = 'lobby') => state().msgs[chat]?.map(({ text }) => text) ?? [];
  const span = () => `${texts()[0]}-${texts().at(-1)}`;

  // Marks everything as read, so that the chat opens at its newest messages and not at a first
  // unread one.
  const fill = (chat: string, count: number) => {
    server.fill(chat, ['ann', 'bob'], count);
    server.readBy(chat, 'bob');
  };
  bobSignsIn(() => fill('lobby', 300));
  beforeEach(async () => {
    await store.openChat('lobby');
    // The last page of 40 out of 300 messages.
    await eventually(() => expect(span()).toBe('261-300'));
  });

  test('a jump loads from the server, then from the window or the device', async () => {
    // The opening ends with a page that takes the place of all that is stored.
    const last = () => server.seen('GET /chats/:id/messages').at(-1)?.query;
    await eventually(() => expect(last()).toEqual({ limit: '40', change_cursor: '' }));
    await quiet();
    // Re-anchoring loads nothing, so it fails for a message outside the window, here 100 in 261 to
    // 300.
    expect(store.reanchorWindow('lobby', 100)).toBe(false);
    expect(await store.openAround('lobby', 100)).toBe('network');
    // Again 40 messages: 20 before the target, the target itself and 19 after it.
    expect(span()).toBe('80-119');
    expect(state()).toMatchObject({ hasOlder: { lobby: true }, hasNewer: { lobby: true } });
    expect(state().windowAnchor['lobby']).toBe(100);

    const { lobby: revision = 0 } = state().windowRevision;
    // Message 90 is already in the window, so the anchor moves without a request and the revision
    // rises by one to make the change noticeable.
    expect(store.reanchorWindow('lobby', 90)).toBe(true);
    expect(state().windowRevision['lobby']).toBe(revision + 1);
    expect(store.reanchorWindow('lobby', null)).toBe(false); // the bottom isn't loaded
    expect(await store.openAround('lobby', 91)).toBe('loaded');

    expect(await store.openLatest('lobby')).toBe(true);
    expect(span()).toBe('261-300');
    expect(store.reanchorWindow('lobby', null)).toBe(true);
    await quiet(); // until what was seen is stored
    // The page around 100 was stored when the network delivered it, so the second jump there needs
    // no request.
    expect(await store.openAround('lobby', 100)).toBe('sqlite');
  });

  test('new messages show with the ones before them, or alone if those can’t be loaded', async () => {
    fill('hall', 300);
    await store.sync(true);
    // Opens the chat around message 50, so the device has no messages from just before the end
    // when the new one arrives.
    await store.openChat('hall', undefined, 50);
    await eventually(() => expect(server.world.hub.isOpen('u_bob', 'hall')).toBe(true));
    server.write('hall', 'ann', 'new');
    await eventually(() => expect(state().chats['hall']?.last_text).toBe('new'));
    await quiet(); // until it is stored

    const reconnect = server.loseRequest('GET /chats/:id/messages', Infinity);
    // With the page requests lost, the new message is all that can be shown of the end, and it
    // still counts as success.
    expect(await store.openLatest('hall')).toBe(true);
    expect(texts('hall')).toEqual(['new']);
    reconnect();
    // Leads away from the end, so that the last call has to load it again, now with the messages
    // before the new one.
    expect(await store.openAround('hall', 50)).toBe('sqlite');
    expect(await store.openLatest('hall')).toBe(true);
    expect(texts('hall')).toHaveLength(40);
  });

  test('a jump to a missing message, or without an answer, leaves the window as it is', async () => {
    server.delete('lobby', 100);
    // Below the first number, not a whole number, deleted, and beyond the last one: each gives
    // null and no error.
    for (const seq of [0, 1.5, 100, 301]) expect(await store.openAround('lobby', seq)).toBeNull();
    const reconnect = server.loseRequest('GET /chats/:id/messages', Infinity);
    await expect(store.openAround('lobby', 50)).rejects.toMatchObject({ code: 'offline' });
    reconnect();
    server.answerPage('GET /chats/:id/messages', { times: Infinity });
    await expect(store.openAround('lobby', 50)).rejects.toBeDefined();
    expect(span()).toBe('261-300');
    // A failed jump is reported by its promise. An error in the state would concern the window
    // itself, which is still good.
    expect(state().windowError['lobby']).toBeFalsy();
  });

  test('a retry loads from the server, and so does a chat whose screen has failed', async () => {
    const last = server.message('lobby', 300);
    // Without an event the phone can't learn of the new text except by asking the server, so
    // seeing it proves that stored rows weren't used.
    last.text = 'mended'; // without an event
    await store.retryChatWindow('lobby');
    expect(texts().at(-1)).toBe('mended');

    last.text = 'mended again';
    store.closeChat('lobby');
    await store.forgetHistory('lobby');
    await store.openChat('lobby');
    expect(texts().at(-1)).toBe('mended again');
  });

  test('a history without an answer counts as failed after half a minute, and can be loaded again', async () => {
    fill('hall', 3);
    // Makes the new chat known to the phone before it is opened.
    await store.sync(true);
    const silence = server.hold('GET /chats/hall/messages');
    const opening = store.openChat('hall');
    await silence.arrived;
    jest.advanceTimersByTime(30_000);
    // The opening resolves although it has failed; the error is found in the state instead.
    await opening;
    expect(state()).toMatchObject({
      windowError: { hall: expect.any(Error) },
      openingWindow: true,
    });
    await store.retryChatWindow('hall');
    expect(texts('hall')).toEqual(['1', '2', '3']);
    // The answer to the request given up comes last and must neither double the messages nor bring
    // the error back.
    silence.release();
    await quiet();
    expect(texts('hall')).toEqual(['1', '2', '3']);
  });

  test('of two jumps the later one counts', async () => {
    const slow = server.hold('GET /chats/:id/messages');
    const first = store.openAround('lobby', 50);
    // Makes sure that the first jump's request is on its way before the second jump starts; its
    // late answer must then give null and leave the window at 130 to 169.
    await slow.arrived;
    expect(await store.openAround('lobby', 150)).toBe('network');
    slow.release();
    expect(await first).toBeNull();
    expect(span()).toBe('130-169');
  });

  test('a message that arrives while the newest page loads is shown too', async () => {
    fill('hall', 3);
    await store.sync(true);
    // The message arrives while the page is on its way. It must be added to the page at the end,
    // with no gap reported after it.
    beforeAnswer('/chats/hall/messages', async () => {
      server.write('hall', 'ann', 'new');
      await eventually(() => expect(state().chats['hall']?.last_text).toBe('new'));
    });
    await store.openChat('hall');
    await eventually(() => expect(texts('hall')).toEqual(['1', '2', '3', 'new']));
    expect(state().hasNewer['hall']).toBe(false);
  });

  test('an edit that arrives while its page loads is shown', async () => {
    // The server sends the edit as an event, so the chat must be open on its side first.
    await eventually(() => expect(server.world.hub.isOpen('u_bob', 'lobby')).toBe(true));
    beforeAnswer('/chats/lobby/messages', async () => {
      // Message 100 isn't in the window of 261 to 300, so no row on screen can take the edit. It
      // has to be kept until the page with the older text arrives, and win over it.
      server.edit('lobby', 100, 'edited');
      await quiet();
    });
    await store.openChat('lobby', undefined, 100);
    expect(texts()).toContain('edited');
  });

  test('a jump during an opening replaces it, and a failed jump gives way to it again', async () => {
    fill('hall', 300);
    await store.sync(true);
    const slow = server.hold('GET /chats/hall/messages');
    const opening = store.openChat('hall');
    await slow.arrived;
    // Message 999 doesn't exist, so the jump that displaced the opening ends with null.
    expect(await store.openAround('hall', 999)).toBeNull();
    // The newest messages appear while the first request is still held, so the opening can't be
    // waiting for that answer but must have loaded again.
    await eventually(() => expect(texts('hall').at(-1)).toBe('300'));
    slow.release();
    await opening;
    await eventually(() => expect(server.world.hub.isOpen('u_bob', 'hall')).toBe(true));
  });
});
