/*
 * Checks what the user does to existing messages: reacting, editing, pinning, deleting and
 * clearing the history. Reactions and edits show at once and are corrected if the server refuses,
 * while pins and deletions wait for the answer. By holding, refusing or losing answers, the tests
 * fix the order in which requests and answers cross. They share one server, so its world and its
 * logs are emptied before each test.
 */
import { serverForAll } from '../../local-server';
import { eventually } from '../eventually';
import { type App, quiet, signIn } from './writing-phone';

const server = serverForAll();
let app: App;

const REACT = 'POST /chats/:id/messages/:seq/react';
/**
 * Reads the state anew on each call, so a test gets the current copy of the message rather than
 * the one from before an action.
 */
const shown = (at = 0) => app.useStore.getState().msgs['lobby']![at]!;
const lobby = () => app.useStore.getState().chats['lobby']!;

beforeEach(async () => {
  // Setting the length to 0 empties the arrays that the server itself keeps writing to.
  server.log.length = 0;
  server.calls.length = 0;
  server.world.chats.clear();
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob', { role: 'owner' });
  server.write('lobby', 'bob', 'first');
  server.write('lobby', 'ann', 'second');
  app = await signIn(server, 'bob', 'lobby');
});
afterEach(async () => {
  await app.logout('ended');
});

describe('reactions', () => {
  test('quick taps are sent in order and the last one counts, even if one is refused', async () => {
    const first = server.hold(REACT);
    const taps = ['❤', '😂', '👍'].map((emoji) => app.react('lobby', shown(), emoji));
    // All three taps are already applied here, though no answer has come: the last one is what the
    // user sees.
    expect(shown().reactions).toEqual({ '👍': ['u_bob'] });
    await first.arrived;
    // Placed once the first request has arrived, so it hits the second, '😂'. The refusal must
    // neither stop '👍' from being sent nor change what is shown.
    server.refuse(REACT, 403, 'forbidden');
    first.release();
    // Settled rather than awaited with `Promise.all`, which would reject at the refusal and hide
    // the other outcomes.
    const outcomes = await Promise.allSettled(taps);
    expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled']);
    expect(server.seen(REACT).map(({ body }) => body)).toEqual([
      { emoji: '❤' },
      { emoji: '😂' },
      { emoji: '👍' },
    ]);
    expect(shown().reactions).toEqual({ '👍': ['u_bob'] });
  });

  test('a refused reaction returns to the last confirmed one, and keeps other people’s newer ones', async () => {
    const call = server.hold(REACT);
    // Null takes the reaction back, so nothing is shown while '❤' is still on its way.
    const taps = ['❤', null].map((emoji) => app.react('lobby', shown(), emoji));
    expect(shown().reactions).toEqual({});
    await call.arrived;
    server.react('lobby', 1, 'ann', '🔥');
    await eventually(() => expect(shown().reactions).toEqual({ '🔥': ['u_ann'] }));
    server.refuse(REACT, 403, 'forbidden');
    call.release();
    const outcomes = await Promise.allSettled(taps);
    expect(outcomes.map(({ status }) => status)).toEqual(['fulfilled', 'rejected']);
    // '❤' was confirmed and its removal refused, so it comes back. Ann's '🔥' arrived in between
    // and would be lost if the whole earlier set of reactions were restored.
    expect(shown().reactions).toEqual({ '🔥': ['u_ann'], '❤': ['u_bob'] });
  });

  test('a double tap never removes a reaction', async () => {
    // With `ensure`, tapping the same emoji again is no toggle. The second call finds the reaction
    // in place and sends nothing, hence one request.
    await app.react('lobby', shown(), '❤', { ensure: true });
    await app.react('lobby', shown(), '❤', { ensure: true });
    expect(server.seen(REACT)).toHaveLength(1);
  });

  test('a message outside the window can get a reaction too', async () => {
    await eventually(() => expect(app.kvGet('history-cursor:lobby')).not.toBeNull()); // its window is read
    const elsewhere = { ...shown(), seq: 2, id: 'x' };
    const copies: unknown[] = [];
    // With an empty window the store has no copy to change, so the caller learns of the new
    // reactions through `onUpdate`: once at the tap and once more with the server's answer.
    app.useStore.setState({ msgs: { lobby: [] } });
    await app.react('lobby', elsewhere, '👍', { onUpdate: (copy) => copies.push(copy.reactions) });
    expect(copies).toEqual([{ '👍': ['u_bob'] }, { '👍': ['u_bob'] }]);

    // The server may keep an empty list for a reaction that nobody gives any more.
    const body = JSON.stringify({ message: { reactions: { '👍': [], '🔥': ['u_ann'] } } });
    server.answerPage(REACT, { type: 'application/json', body });
    await app.react('lobby', elsewhere, null, { onUpdate: (copy) => copies.push(copy.reactions) });
    // The empty list for '👍' is left out instead of being shown as a reaction with no people.
    expect(copies.at(-1)).toEqual({ '🔥': ['u_ann'] });

    server.calls.length = 0;
    await app.react('lobby', elsewhere, '👎');
    // For this emoji the call resolves without any request.
    expect(server.seen(REACT)).toEqual([]);
  });
});

test('an edit is shown at once, and undone when it is refused', async () => {
  const edit = 'PATCH /chats/:id/messages/:seq';
  server.refuse(edit, 403, 'forbidden');
  // Not awaited yet, as the new text has to be visible before the server answers.
  const refused = app.editMessage('lobby', shown(), 'changed');
  expect(shown()).toMatchObject({ text: 'changed', edited_at: expect.any(Number) });
  await expect(refused).rejects.toThrow('forbidden');
  expect(shown()).toMatchObject({ text: 'first', edited_at: null });
  await app.editMessage('lobby', shown(), 'changed');
  // The refusal was used up by the first edit, so this one succeeds, and the revision 2 comes from
  // the server.
  expect(shown()).toMatchObject({ text: 'changed', rev: 2 });
  expect(server.textsIn('lobby')[0]).toBe('changed');
});

test('after two refused edits the server’s text returns', async () => {
  // The second edit starts from the unconfirmed 'changed'. Undoing it must lead back to 'first',
  // the last text the server confirmed, and not to that intermediate text.
  server.refuse('PATCH /chats/:id/messages/:seq', 403, 'forbidden', { times: 2 });
  const edits = ['changed', 'changed again'].map((text) => app.editMessage('lobby', shown(), text));
  await expect(edits[0]).rejects.toThrow('forbidden');
  await expect(edits[1]).rejects.toThrow('forbidden');
  expect(shown()).toMatchObject({ text: 'first', edited_at: null });
});

test('a change whose answer was lost counts as done, and doesn’t undo later ones', async () => {
  // The server carries out the change but the phone gets no answer to it. Such a change must not
  // be undone, or the later ones of each pair would be overwritten.
  server.loseAnswer('PATCH /chats/:id/messages/:seq');
  server.loseAnswer(REACT);
  server.loseAnswer('PATCH /chats/:id/me');
  await Promise.all([
    ...[true, false].map((pinned) => app.setChatPref('lobby', { pinned })),
    ...['changed', 'changed again'].map((text) => app.editMessage('lobby', shown(), text)),
    ...['❤', '👍'].map((emoji) => app.react('lobby', shown(), emoji)),
  ]);
  expect(shown()).toMatchObject({ text: 'changed again', reactions: { '👍': ['u_bob'] } });
  expect(lobby().pinned).toBe(false);
  // The phone's view alone could be wrong, so the server's own records and ann's view are compared
  // too.
  expect(server.chat('lobby').members.get('u_bob')!.pinned).toBe(false);
  expect(server.asSeenBy('ann', 'lobby', 1)).toMatchObject({
    text: 'changed again',
    reactions: { '👍': ['u_bob'] },
  });
});

test('an edit that waits for another one is dropped when the user signs out', async () => {
  const edit = 'PATCH /chats/:id/messages/:seq';
  const first = server.hold(edit);
  const edits = ['changed', 'changed again'].map((text) => app.editMessage('lobby', shown(), text));
  // Attached before signing out, so that edits which fail in the meantime already have a handler.
  const settled = Promise.allSettled(edits);
  await first.arrived;
  await app.logout('ended');
  first.release();
  await settled;
  // The second edit was waiting behind the held one and must not be sent for a user who has left.
  expect(server.seen(edit)).toHaveLength(1);
});

test('deleting and pinning wait for the server and notify subscribers', async () => {
  const heard: string[] = [];
  const stop = app.subscribeMessageUpdates('lobby', ({ kind }) => heard.push(kind), jest.fn());
  await app.pinMessage('lobby', shown(), true);
  expect(app.useStore.getState().pins['lobby']).toEqual([1]);
  await app.pinMessage('lobby', shown(), false);
  await app.deleteMessage('lobby', shown());
  // The deleted message keeps its place in the window as an empty entry, so index 0 still finds
  // it.
  expect(shown()).toMatchObject({ kind: 'deleted', text: '' });
  expect(heard).toContain('deleted');
  stop();
});

test('an answer after signing out changes nothing', async () => {
  const call = server.hold('POST /chats/:id/messages/:seq/pin');
  const pinned = app.pinMessage('lobby', shown(), true);
  await call.arrived;
  // Signing out empties the state while the pin is still unanswered. The answer released
  // afterwards must not write a pin into it.
  await app.logout('ended');
  call.release();
  await pinned;
  expect(app.useStore.getState().pins).toEqual({});
});

describe('clearing the history', () => {
  test('empties the window, the chat list’s preview and the stored messages', async () => {
    await app.clearHistory('lobby');
    expect(app.useStore.getState()).toMatchObject({
      msgs: { lobby: [] },
      hasOlder: { lobby: false },
    });
    // Two messages existed, so the chat counts as cleared and read up to 2. Numbering goes on from
    // there, and the next message gets 3.
    expect(lobby()).toMatchObject({ last_text: '', cleared_seq: 2, last_read_seq: 2, unread: 0 });
    expect(await app.loadMessages('lobby')).toEqual([]);
    app.sendText('lobby', 'a new start');
    await eventually(() => expect(shown()).toMatchObject({ text: 'a new start', seq: 3 }));
  });

  test('needs the server’s confirmation', async () => {
    // The answer is a page instead of the expected confirmation. The phone can't tell whether the
    // history was cleared, so it reports an error and keeps the messages.
    server.answerPage('POST /chats/:id/clear');
    await expect(app.clearHistory('lobby')).rejects.toThrow('unclear');
    await quiet();
    expect(shown().text).toBe('first');
  });
});
