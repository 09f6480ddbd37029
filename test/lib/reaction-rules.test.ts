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
const support = (status: 'open' | 'closed', ends: number) =>
  chat({ support: { status, closes_at: Date.now() + ends } as ChatRecord['support'] });

test.each([
  ['any chat of the user', chat(), true],
  ['a chat left', chat({ role: null }), false],
  ['no chat', undefined, false],
  ['reactions turned off', chat({ reactions: { mode: 'none', allowed: [] } }), false],
  ['some reactions', only('👍'), true],
  ['some reactions, but none', only(), false],
  ['an open support chat', support('open', HOUR), true],
  ['one that is over by the clock', support('open', -1), false],
  ['a closed one', support('closed', HOUR), false],
])('reacting in %s', (_what, where, allowed) => {
  expect(canReactInChat(where)).toBe(allowed);
  expect(canReactInChat(where, true)).toBe(false);
});

test.each<[string, Partial<MessageRecord>, boolean]>([
  ['an accepted message', {}, true],
  ['an unsent one', { seq: null, status: 'failed' }, false],
  ['a deleted one', { kind: 'deleted' }, false],
  ['a notice of the system', { kind: 'system' }, false],
  ['a private one of another member', { private_thread: 'u_ann' }, false],
  ['a private one of the user', { private_thread: 'u_bob' }, true],
])('reacting to %s', (_what, fields, allowed) => {
  const message = { seq: 1, kind: 'text', sender: { id: 'u_ann' }, ...fields } as MessageRecord;
  expect(canReactToMessage(chat(), message, false, 'u_bob')).toBe(allowed);
});

test('a chat may allow only some reactions; taking one away is always allowed', () => {
  expect([null, '👍', '😂'].map((emoji) => isAllowedReaction(only('👍'), emoji))).toEqual([
    true,
    true,
    false,
  ]);
  expect(isAllowedReaction(chat(), '😂')).toBe(true);
  expect(isAllowedReaction(chat({ reactions: { mode: 'none', allowed: [] } }), null)).toBe(false);
});

test.each([
  [['👍', '\u2764'], true, '\u2764'],
  [['👍', '\u2764\uFE0F'], true, '\u2764\uFE0F'],
  [['👍', '🔥'], true, '👍'],
  [['👍', '🔥'], false, '\u2764\uFE0F'],
])('a double tap on %j (limited: %s) gives %s', (offered, limited, expected) => {
  expect(preferredDoubleReaction(offered, limited)).toBe(expected);
});
