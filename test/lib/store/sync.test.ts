/*
 * Drives the phone's store against a simulated server and checks how a sync of the chat list
 * combines with all else that happens meanwhile. Two chats, lobby and club, with three messages
 * each are set up for the sign-in. The tests then change the server, let a sync run and compare
 * the store's state with what the user should see. Where the order of events matters, beforeAnswer
 * makes changes while a sync is under way, so that its answer is older than the state it meets.
 * Forced syncs are used wherever a recent result must not be reused.
 */
import type { SyncAnswer } from '@/lib/records';
import { closeSupport, openSupport } from '../../../server/api/support';
import { beforeAnswer } from '../../before-answer';
import { bobSignsIn, eventually, quiet, server, state, store } from './live-phone';

/**
 * Reads the state anew at each call, so an assertion after an await sees the current chat and not
 * an earlier snapshot.
 */
const lobby = () => state().chats['lobby']!;
const syncs = () => server.seen('GET /sync').length;

bobSignsIn(() => {
  server.fill('lobby', ['ann', 'bob'], 3);
  server.fill('club', ['ann', 'bob'], 3);
});

// The ten seconds make the result of the sign-in's sync too old to reuse. The two plain calls then
// share one request and the two forced ones make one each, 1 + 2 = 3; the plain call after them
// adds none.
test('syncs run one at a time; a forced one always runs, others reuse a recent result', async () => {
  jest.advanceTimersByTime(10_000);
  const before = syncs();
  await Promise.all([store.sync(), store.sync(), store.sync(true), store.sync(true)]);
  expect(syncs() - before).toBe(3);
  await store.sync();
  expect(syncs() - before).toBe(3);
});

test('an unchanged chat list isn’t published again', async () => {
  await store.sync(true);
  const { chats, chatOrder } = state();
  const published = jest.fn();
  // Subscribed after the first sync, so what that sync publishes isn't counted.
  const stop = store.useStore.subscribe(published);
  await store.sync(true);
  stop();
  expect(published).not.toHaveBeenCalled();
  expect([state().chats, state().chatOrder]).toEqual([chats, chatOrder]);
  // Equal contents aren't enough: a rebuilt but equal object would pass the line above and still
  // count as a change for whoever compares by identity.
  expect(state().chats).toBe(chats);
});

// The faults differ in where they strike: a body that isn't the API's, an error status, no answer,
// and valid JSON with a null entry. In none of them may the sync reject, and the chats missing
// from the answer must not be taken for removed ones.
test.each([
  ['a hotel page', () => server.answerPage('GET /sync')],
  ['a server error', () => server.refuse('GET /sync', 500, 'server_error')],
  ['a lost answer', () => server.loseAnswer('GET /sync')],
  ['a damaged entry', () => server.answerPage('GET /sync', { body: '{"chats":[null]}' })],
])('%s removes no chat', async (_name, fault) => {
  fault();
  await store.sync(true);
  expect(Object.keys(state().chats).sort()).toEqual(['club', 'lobby']);
});

test('syncIfSoon waits for the new chat list, but not for ever', async () => {
  server.chat('club', { title: 'Renamed' });
  await store.syncIfSoon();
  expect(state().chats['club']!.title).toBe('Renamed');
  server.delay('GET /sync', 400, 1);
  let hasCome = false;
  const late = store.sync(true).then(() => {
    hasCome = true;
  });
  // Not awaited yet: the clock is a fake one, so the eight seconds must be advanced while the call
  // is waiting. It then gives up although the sync hasn't finished.
  const waited = store.syncIfSoon();
  jest.advanceTimersByTime(8_000);
  await waited;
  expect(hasCome).toBe(false);
  // Lets the slow sync end within this test, so that it can't touch the state of the next one.
  await late;
});

test('a support chat or voice room that closes during a sync stays closed', async () => {
  const group = server.chat('club', { room: { live: true } });
  server.join('club', 'eve', { role: 'owner' });
  const request = { id: 'r_1', student: 'u_bob', chat: 'club', status: 'accepted' as const };
  const support = openSupport(
    server.world,
    group,
    { ...request, held: false, messages: [], createdAt: 0, decidedAt: 0, supportChat: null },
    'u_eve',
  );
  await store.sync(true);
  await store.openChat(support.id);
  await eventually(() => expect(server.world.hub.isOpen('u_bob', support.id)).toBe(true));
  // Both closings reach the phone as events before the sync's answer does. The room is closed by
  // an event alone, while the server's chat still has the live room set above, so the answer may
  // not bring it back.
  beforeAnswer('/sync', async () => {
    closeSupport(server.world, support);
    server.world.hub.toAccount('u_bob', { type: 'room', chat_id: 'club', live: false });
    // The callback ends when the phone shows both changes, which makes certain that the older
    // answer comes second.
    await eventually(() => expect(state().chats[support.id]?.support?.status).toBe('closed'));
    await eventually(() => expect(state().chats['club']?.room).toBeNull());
  });
  await store.sync(true);
  expect(state().chats[support.id]).toMatchObject({
    support: { status: 'closed' },
    can_post: false,
  });
  expect(state().chats['club']!.room).toBeNull();
});

test('changes made during a sync aren’t undone by its older answer', async () => {
  await store.openChat('lobby');
  await eventually(() => expect(state().msgs['lobby']).toHaveLength(3));
  // Five kinds of change meet one older answer: a live message, a read mark, a preference, a new
  // chat and an unsent text. The new message gets number 4 after the three from the setup, hence
  // last_read_seq 4 and unread 0 below.
  beforeAnswer('/sync', async () => {
    server.write('lobby', 'ann', 'live');
    await eventually(() => expect(lobby().last_text).toBe('live'));
    store.markRead('lobby', lobby().last_seq);
    // Not awaited, so the change may still be on its way to the server when the sync's answer is
    // applied.
    void store.setChatPref('club', { muted: true });
    await store.openSaved();
    store.sendText('sv_u_bob', 'not to be forgotten');
  });
  await store.sync(true);
  await eventually(() => expect(server.textsIn('sv_u_bob')).toEqual(['not to be forgotten']));
  // The saved chat was opened during the sync, so its absence from the older answer must not
  // remove it.
  expect(state().chats).toHaveProperty('sv_u_bob');
  expect(lobby()).toMatchObject({ last_text: 'live', unread: 0, last_read_seq: 4 });
  expect(state().chats['club']!.muted).toBe(true);
});

test('a correct chat list repairs a chat whose last number was too high', async () => {
  await store.openChat('lobby');
  await eventually(() => expect(state().msgs['lobby']).toHaveLength(3));
  const { api } = require('@/lib/api') as typeof import('@/lib/api');
  // Takes a real answer and falsifies one number, so that everything else in it is still valid.
  const { chats } = (await api('GET', '/sync')) as SyncAnswer;
  const wrong = chats.map((chat) => (chat.id === 'lobby' ? { ...chat, last_seq: 700 } : chat));
  server.answerPage('GET /sync', {
    type: 'application/json',
    body: JSON.stringify({ chats: wrong }),
  });
  await store.sync(true);
  expect(lobby().unread).toBeGreaterThan(600);
  // Loads the newest messages while the false number 700 is in force; the next sync then gets the
  // real list, and 3 must replace 700 although it is lower.
  await store.openLatest('lobby');
  await store.sync(true);
  expect(lobby()).toMatchObject({ last_seq: 3, last_text: '3', unread: 3 });
  // Number 4 is far below the false 700. It must still count as new, both in the chat list and in
  // the open window.
  server.write('lobby', 'ann', 'news');
  await eventually(() => expect(lobby()).toMatchObject({ last_seq: 4, last_text: 'news' }));
  await eventually(() => expect(state().msgs['lobby']!.at(-1)).toMatchObject({ text: 'news' }));
});

test('a chat that the user was removed from loses its history, others stay', async () => {
  await store.openChat('lobby');
  await eventually(() => expect(state().msgs['lobby']).toHaveLength(3));
  server.disconnect(); // nobody tells the phone but the sync
  server.kick('lobby', 'bob');
  server.reconnect();
  await store.sync(true); // finds the old connection dead
  await store.sync(true);
  await quiet();
  // The chat may be gone from the list or kept without a role; both count as removed.
  expect(state().chats['lobby']?.role ?? null).toBeNull();
  expect(state().msgs['lobby'] ?? []).toEqual([]);
  const { loadMessages } = require('@/lib/db') as typeof import('@/lib/db');
  // The history must also be gone from the device's database, not just from memory.
  expect(await loadMessages('lobby')).toEqual([]);
  expect(state().chats['club']!.role).toBe('member');
});

test('a refused change of a chat’s settings is undone, unless a newer one followed', async () => {
  server.refuse('PATCH /chats/:id/me', 403, 'forbidden');
  const refused = store.setChatPref('lobby', { muted: true, pinned: true });
  // Checked without an await: the change shows at once, before the server has refused it.
  expect(lobby()).toMatchObject({ muted: true, pinned: true });
  await expect(refused).rejects.toMatchObject({ code: 'forbidden' });
  expect(lobby()).toMatchObject({ muted: false, pinned: false });

  server.refuse('PATCH /chats/:id/me', 403, 'forbidden', { times: 2 });
  // The pin goes from false to true and back to false. Undoing the second change to the value it
  // found would leave true.
  const both = [true, false].map((pinned) => store.setChatPref('lobby', { pinned }));
  await expect(both[0]).rejects.toBeDefined();
  await expect(both[1]).rejects.toBeDefined();
  expect(lobby().pinned).toBe(false); // the server's value, not that of the first change

  // Here one refusal hits the first change and the second succeeds. Undoing the first must not
  // lift the mute that the second has set again with an end time.
  server.refuse('PATCH /chats/:id/me', 403, 'forbidden');
  const first = store.setChatPref('lobby', { muted: true });
  const second = store.setChatPref('lobby', { muted: true, mute_until: Date.now() + 60_000 });
  await expect(first).rejects.toBeDefined();
  await second;
  expect(lobby().mute!.until).toBeGreaterThan(0);
  jest.advanceTimersByTime(60_000);
  expect(lobby().muted).toBe(false); // the mute has ended
});
