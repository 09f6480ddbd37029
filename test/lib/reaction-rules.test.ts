/*
 * Checks the rules for reactions on small made-up records: whether a chat takes them, whether a
 * message does, which emoji is accepted and which one a double tap picks. The helpers start from a
 * plain member's chat, so that each case names only what it changes.
 */
import {
  canReactInChat,
  canReactToMessage,
  isAllowedReaction,
  preferredDoubleReaction,
} from '@/lib/reaction-rules';
import type { ChatRecord, MessageRecord } from '@/lib/records';

const HOUR = 3_600_000;
const chat = (fields: Partial<ChatRecord> = {}) => ({ role: 'member', ...fields }) as ChatRecord;
const only = (...allowed: string[]) => chat({ reactions: { mode: 'some', allowed } });
/**
 * `ends` counts in milliseconds from now: HOUR lies ahead, -1 is just past. Status and end both
 * count, so an open chat past its end refuses too.
 */
const support = (status: 'open' | 'closed', ends: number) =>
  chat({ support: { status, closes_at: Date.now() + ends } as ChatRecord['support'] });

test.each([
  ['any chat of the user', chat(), true],
  ['a chat that the user has left', chat({ role: null }), false],
  ['no chat', undefined, false],
  ['a chat without reactions', chat({ reactions: { mode: 'none', allowed: [] } }), false],
  ['a chat with some reactions', only('👍'), true],
  ['a chat with an empty list of reactions', only(), false],
  ['an open support chat', support('open', HOUR), true],
  ['a support chat past its end', support('open', -1), false],
  ['a closed support chat', support('closed', HOUR), false],
])('reacting in %s', (_what, where, allowed) => {
  expect(canReactInChat(where)).toBe(allowed);
  // The second argument set to true refuses reactions even in the rows that allow them otherwise.
  expect(canReactInChat(where, true)).toBe(false);
});

test.each<[string, Partial<MessageRecord>, boolean]>([
  ['an accepted message', {}, true],
  ['an unsent message', { seq: null, status: 'failed' }, false],
  ['a deleted message', { kind: 'deleted' }, false],
  ['a system message', { kind: 'system' }, false],
  ['another member’s private message', { private_thread: 'u_ann' }, false],
  ['the user’s own private message', { private_thread: 'u_bob' }, true],
])('reacting to %s', (_what, fields, allowed) => {
  // Ann is the sender in every row, so of the two private messages it is `private_thread`,
  // compared with the user's id, that decides.
  const message = { seq: 1, kind: 'text', sender: { id: 'u_ann' }, ...fields } as MessageRecord;
  expect(canReactToMessage(chat(), message, false, 'u_bob')).toBe(allowed);
});

test('a chat with some reactions allows only those, and removing one', () => {
  // Null stands for removing a reaction, which needs no place on the list.
  expect([null, '👍', '😂'].map((emoji) => isAllowedReaction(only('👍'), emoji))).toEqual([
    true,
    true,
    false,
  ]);
  expect(isAllowedReaction(chat(), '😂')).toBe(true);
  expect(isAllowedReaction(chat({ reactions: { mode: 'none', allowed: [] } }), null)).toBe(false);
});

// A heart may come with or without the sign U+FE0F, and the form on offer is the one returned. A
// limited list without a heart gives its first entry; without a limit the list doesn't matter.
test.each([
  [['👍', '\u2764'], true, '\u2764'],
  [['👍', '\u2764\uFE0F'], true, '\u2764\uFE0F'],
  [['👍', '🔥'], true, '👍'],
  [['👍', '🔥'], false, '\u2764\uFE0F'],
])('a double tap on %j (limited: %s) gives %s', (offered, limited, expected) => {
  expect(preferredDoubleReaction(offered, limited)).toBe(expected);
});
