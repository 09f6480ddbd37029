/*
 * Checks which messages end up in the stored history of a chat, by writing copies and reading
 * their texts back from the database. Writes are queued, so `stored` flushes them before it loads.
 * A save adds or replaces messages, an update touches only what is there, and a replacement makes
 * the given messages the whole history. The chat must be in the state as well, since its fields
 * decide whether anything may be stored.
 */
import { clearMessages, flushWrites, loadMessages } from '@/lib/db';
import { PRIVATE_SEQUENCE_START as PRIVATE } from '@/lib/private-messages';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { publish, state } from '@/lib/store/state';
import { orderHistoryStorage, writeHistoryCache } from '@/lib/store/window/history-cache';
import { invalidateHistory } from '@/lib/store/window/history-revision';
import { aChat, aMessage } from '../../records';

const chatId = 'lobby';
const copy = (rev: number | undefined, text: string, fields: Partial<MessageRecord> = {}) =>
  aMessage({ rev, text, ...fields });
const stored = async () => {
  await flushWrites();
  return (await loadMessages(chatId)).map(({ text }) => text);
};
const join = (fields: Partial<ChatRecord> = {}) =>
  publish({ chats: { ...state().chats, [chatId]: aChat({ id: chatId, ...fields }) } });

beforeEach(async () => {
  await clearMessages(chatId);
  join();
});

// The two numbers are the held and the incoming revision. Held 5 and incoming 4 keeps 'old', held
// 3 and incoming 4 gives 'new'. A missing revision on either side lets the incoming copy win.
test.each<[string, number | undefined, number | undefined, 'save' | 'update', string]>([
  ['a newer copy replaces an older one', 3, 4, 'save', 'new'],
  ['an older copy is refused', 5, 4, 'save', 'old'],
  ['an older copy is refused as an update', 5, 4, 'update', 'old'],
  ['an update changes what is there', 3, 4, 'update', 'new'],
  ['a copy without revision replaces any', 5, undefined, 'save', 'new'],
  ['an update without revision replaces any', 5, undefined, 'update', 'new'],
  ['a copy with a revision replaces one without', undefined, 4, 'save', 'new'],
])('%s', async (_name, held, incoming, mode, expected) => {
  await writeHistoryCache(chatId, [copy(held, 'old')]);
  await writeHistoryCache(chatId, [copy(incoming, 'new')], mode);
  expect(await stored()).toEqual([expected]);
});

test('an update adds no messages', async () => {
  await writeHistoryCache(chatId, [copy(1, 'a'), copy(undefined, 'b', { id: 'b' })], 'update');
  expect(await stored()).toEqual([]);
});

test('a replacement removes all other messages of the chat', async () => {
  publish({ chats: { ...state().chats, hall: aChat({ id: 'hall' }) } });
  await writeHistoryCache('hall', [copy(1, 'other chat', { id: 'h' })]);
  // The held copies have revision 9, above the 2 of the incoming 'two'. The replacement is stored
  // all the same, so revisions don't protect old copies from it.
  await writeHistoryCache(
    chatId,
    [1, 2, 3].map((seq) => aMessage({ seq, rev: 9 })),
  );
  await writeHistoryCache(
    chatId,
    [copy(undefined, 'one'), copy(2, 'two', { id: 'm_2', seq: 2 })],
    'replace',
  );
  expect(await stored()).toEqual(['one', 'two']);
  expect(await loadMessages('hall')).toHaveLength(1);
});

test('a replacement that is called off before its turn changes nothing', async () => {
  await writeHistoryCache(chatId, [copy(1, 'old')]);
  let isWanted = true;
  // Not awaited, so `isWanted` turns false right after the call returns, while the write is still
  // pending. The condition has to be asked when the write gets its turn, not when it is requested.
  const written = writeHistoryCache(chatId, [copy(2, 'new')], 'replace', () => isWanted);
  isWanted = false;
  await written;
  expect(await stored()).toEqual(['old']);
});

test('private and unsent messages are never stored, nor any of a protected chat', async () => {
  // Each copy has a single reason to stay out: a private thread, a private number, an answer to a
  // private number, or no number yet.
  const secrets = [
    copy(1, 'thread', { id: 'a', private_thread: 'u_bob' }),
    copy(1, 'number', { id: 'b', seq: PRIVATE + 1 }),
    copy(1, 'answer', { id: 'c', reply_to: PRIVATE + 1 }),
    copy(1, 'unsent', { id: 'd', seq: null }),
  ];
  await writeHistoryCache(chatId, [...secrets, copy(1, 'open')]);
  expect(await stored()).toEqual(['open']);
  // None of these may be stored, so the replacement leaves an empty history and 'open' is gone
  // too.
  await writeHistoryCache(chatId, secrets, 'replace');
  expect(await stored()).toEqual([]);
  // A parent or a missing role protects the chat. `join` builds the record anew, so the parent
  // from the first round isn't carried into the second.
  for (const fields of [{ parent: { id: 'hall', title: 'Hall' } }, { role: null }]) {
    join(fields);
    await writeHistoryCache(chatId, [copy(1, 'protected'), copy(undefined, 'too', { id: 'e' })]);
    expect(await stored()).toEqual([]);
  }
});

test('a write that is under way during a purge leaves nothing', async () => {
  const late = writeHistoryCache(chatId, [copy(1, 'late')]);
  invalidateHistory(chatId);
  // The purge is ordered among the writes: 'late' was requested before the history was invalidated
  // and must not survive, while 'after' was requested later and must not be purged.
  const purged = orderHistoryStorage(() => clearMessages(chatId));
  const next = writeHistoryCache(chatId, [copy(1, 'after')]);
  await Promise.all([late, purged, next]);
  expect(await stored()).toEqual(['after']);
});

test('fields that only this device needs aren’t stored', async () => {
  await writeHistoryCache(chatId, [copy(1, 'a', { status: 'failed', local_uri: 'file:///a' })]);
  await flushWrites();
  expect(await loadMessages(chatId)).toEqual([copy(1, 'a')]);
});
