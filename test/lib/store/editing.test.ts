/*
 * Follows edits of messages from the app to the server and back. An edit shows at once, marked
 * `saving`, until the server accepts or refuses it. Unsent ones survive a restart and are resumed
 * by a sync, or handed back through `takeBackEdits` if they no longer fit. All tests share one
 * server, whose chats are renewed before each test, and sign in a new app.
 */
import type { PendingEdit } from '@/lib/store/pending-edits';
import { type LocalServer, startServer } from '../../../server';
import { eventually } from '../eventually';
import { type App, quiet, restart, signIn } from './writing-phone';

let server: LocalServer;
let app: App;

const EDIT = 'PATCH /chats/:id/messages/:seq';

const shown = (chat = 'lobby', seq = 1) =>
  app.useStore.getState().msgs[chat]!.find((message) => message.seq === seq)!;
/**
 * Starts an edit without waiting for it. Its failure is swallowed here, since many tests make it
 * fail on purpose and would otherwise leave an unhandled rejection.
 */
const edit = (text: string, chat = 'lobby', seq = 1) =>
  void app.editMessage(chat, shown(chat, seq), text).catch(() => undefined);
/**
 * Taking edits back also removes them, so a second call gives an empty list.
 */
const offered = () => {
  const edits: PendingEdit[] = [];
  app.takeBackEdits('lobby', (one) => edits.push(one));
  return edits.map(({ text, message }) => [text, message.kind, message.text]);
};

beforeAll(async () => {
  server = await startServer();
});
afterAll(() => server.close());

beforeEach(async () => {
  server.world.chats.clear();
  for (const chat of ['lobby', 'hall']) {
    server.join(chat, 'bob');
    server.write(chat, 'bob', 'one');
    server.write(chat, 'bob', 'two');
  }
  app = await signIn(server, 'bob', 'lobby');
});
afterEach(async () => {
  server.reconnect();
  server.liftFaults();
  await app.logout('ended');
  expect(server.mistakes).toEqual([]);
});

/** Closes the app while its calls hang, and opens it again after `meanwhile`. */
async function closeAndOpen(meanwhile: () => void = () => {}): Promise<void> {
  // Unwritten changes would be lost with the old app, so they are stored first. `meanwhile` runs
  // when the new app has started but the server is still disconnected, so the app learns of the
  // change only after `server.reconnect`.
  await app.flushWrites();
  server.disconnect();
  app = await restart(app, server);
  meanwhile();
}

test('an edit that is unsent when the app closes is shown and sent after the restart', async () => {
  await app.openChat('hall');
  // The returned function ends the fault, which otherwise has no end.
  const call = server.loseRequest(EDIT, Infinity);
  edit('one!', 'hall');
  edit('two?', 'hall', 2);
  // Replaces the unsent edit of the same message, so `two?` must not be what remains on the
  // server.
  edit('two!', 'hall', 2);
  await app.openChat('lobby');
  edit('uno');
  expect(shown()).toMatchObject({ text: 'uno', saving: true });
  expect(await app.hasUnsent()).toBe(true);
  await closeAndOpen();
  await app.openChat('lobby');
  await eventually(() => expect(shown()).toMatchObject({ text: 'uno', saving: true }));
  call();
  server.reconnect();
  await app.sync(true);
  await eventually(() => {
    expect(server.textsIn('hall')).toEqual(['one!', 'two!']);
    expect(server.textsIn('lobby')).toEqual(['uno', 'two']);
  });
  await eventually(() => expect(shown()).not.toHaveProperty('saving'));
  expect(shown().text).toBe('uno');
  await eventually(async () => expect(await app.hasUnsent()).toBe(false));
});

// The third column is what the server has in the end. The last one lists the edits offered again:
// the unsent text, then the kind and text of the message as it is now.
test.each<[string, () => unknown, string[], string[][]]>([
  [
    'was changed elsewhere',
    () => server.edit('lobby', 1, 'uno'),
    ['uno', 'two'],
    [['one!', 'text', 'uno']],
  ],
  ['was deleted', () => server.delete('lobby', 1), ['two'], [['one!', 'deleted', '']]],
  [
    'may not be changed any more',
    () => server.refuse(EDIT, 403, 'forbidden', { times: Infinity }),
    ['one', 'two'],
    [['one!', 'text', 'one']],
  ],
  ['has these words already', () => server.edit('lobby', 1, 'one!'), ['one!', 'two'], []],
])(
  'an unsent edit isn’t applied to a message that %s meanwhile; a different text is offered again',
  async (_, befall, texts, back) => {
    server.loseRequest(EDIT, Infinity);
    edit('one!');
    await closeAndOpen(() => {
      // Must come before `befall`, or it would also lift the refusal that one case sets up.
      server.liftFaults();
      befall();
    });
    await app.openChat('lobby');
    server.reconnect();
    await app.sync(true);
    await eventually(() => expect(shown()).not.toHaveProperty('saving'));
    // Leaves time for a late repetition of the edit, which would show in the texts below.
    await quiet();
    expect(server.textsIn('lobby')).toEqual(texts);
    expect(offered()).toEqual(back);
    expect(offered()).toEqual([]);
  },
);

test('two syncs at once resume an edit only once', async () => {
  const { noteEdit } =
    require('@/lib/store/pending-edits') as typeof import('@/lib/store/pending-edits');
  const { synced } = require('@/lib/store/events') as typeof import('@/lib/store/events');
  // Notes an edit without sending it, as if it were left from before.
  noteEdit('lobby', shown(), { text: 'once', edited_at: 1 });
  synced.emit();
  synced.emit();
  await eventually(() => expect(server.textsIn('lobby')).toEqual(['once', 'two']));
  await quiet();
  // Apps that earlier tests closed may still repeat their own edits.
  const sent = server.seen(EDIT).filter(({ body }) => (body as { text: string }).text === 'once');
  expect(sent).toHaveLength(1);
});

test('a message keeps its unconfirmed new text when other events change it', async () => {
  const call = server.hold(EDIT);
  edit('one!');
  await call.arrived;
  // The event comes while the server still has the old text `one`, which must not replace the
  // unconfirmed one.
  server.react('lobby', 1, 'ann', '🎉');
  await eventually(() => expect(shown().reactions).toHaveProperty('🎉'));
  expect(shown()).toMatchObject({ text: 'one!', saving: true });
  // Applies to the second edit, as the first has already arrived. The message then falls back to
  // the accepted `one!` and not to the original `one`.
  server.refuse(EDIT, 403, 'forbidden');
  edit('one?');
  call.release();
  await eventually(() => expect(shown()).not.toHaveProperty('saving'));
  expect(shown()).toMatchObject({ text: 'one!', reactions: { '🎉': [expect.any(String)] } });
});

test('after an unreadable answer the message itself tells whether the edit was saved', async () => {
  const body = '{"message":{"id":"x"}}';
  // Valid JSON, but without the fields of a message, so the app can't tell from it what happened.
  server.answerPage(EDIT, { type: 'application/json', body, times: Infinity });
  const taken = app.editMessage('lobby', shown(), 'one!');
  const lost = app.editMessage('lobby', shown('lobby', 2), 'two!');
  // Stands for an edit that was saved despite the answer. Message 2 stays unchanged, so its edit
  // fails and the old text returns.
  server.edit('lobby', 1, 'one!');
  await Promise.all([taken, expect(lost).rejects.toThrow('bad_answer')]);
  const texts = app.useStore.getState().msgs['lobby']!.map(({ text }) => text);
  expect(texts).toEqual(['one!', 'two']);
});

test('a refused edit is undone even if the user has become an admin meanwhile', async () => {
  const call = server.hold(EDIT);
  edit('one!');
  await call.arrived;
  server.refuse(EDIT, 403, 'forbidden');
  edit('one?');
  server.join('lobby', 'bob', { role: 'admin' });
  // Brings the new role into the app while the first edit is still unanswered.
  await app.sync(true);
  call.release();
  await eventually(() => expect(shown()).not.toHaveProperty('saving'));
  expect(shown().text).toBe('one!');
});
