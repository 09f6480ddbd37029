/*
 * Checks what a person may do in a chat, worked out by conversationRights from one chat record and
 * a fixed time. Each case overrides a few fields of the record and names just the rights it is
 * about, since toMatchObject ignores the others. The rights to write have a table of their own.
 * The last test covers a selector that keeps returning the same record while only the reading
 * progress changes.
 */
import type { ChatRecord } from '@/lib/records';
import type { StoreState } from '@/lib/store';
import { selectChatWithoutReadProgress } from '@/ui/chat/chat-record';
import { type ConversationRights, conversationRights } from '@/ui/chat/conversation-rights';
import { aChat } from '../../records';

const NOW = 1_000;
const rightsIn = (fields: Partial<ChatRecord>) => conversationRights(aChat(fields), NOW);

/**
 * Open with the smallest margin: closes_at is 1001 against a NOW of 1000. The ended case moves it
 * to 1000, which already counts as closed, and can_post doesn't reopen the chat.
 */
const support = {
  status: 'open' as const,
  closes_at: NOW + 1,
  role: 'student' as const,
  parent: { id: 'lobby', title: 'Lobby' },
  peer: { name: 'Ann', avatar: null },
};
/**
 * A member loses text, media and polls through these limits, while an admin with the same limits
 * loses none of them.
 */
const perms = { text: false, media: false, invite: true, links: true, polls: false };

test.each<[string, Partial<ChatRecord>, Partial<ConversationRights>]>([
  ['a member', {}, { canSend: true, isGroup: true, isTeam: false }],
  ['a channel', { format: 'channel', can_post: false }, { canSend: false, isGroup: false }],
  ['a private chat', { support }, { canSend: true, protectedContent: true, isGroup: false }],
  [
    'a private chat that has ended',
    { support: { ...support, closes_at: NOW }, can_post: true },
    { supportClosed: true, canSend: false, canReact: false },
  ],
  ['an admin who may post', { role: 'admin', my_perms: ['post'] }, { canPromote: true }],
  ['an admin who may not post', { role: 'admin', my_perms: ['pin'] }, { canPromote: false }],
  ['saved messages', { role: 'owner', my_perms: ['post'], kind: 'saved' }, { canPromote: false }],
  [
    'a chat without reactions',
    { reactions: { mode: 'none', allowed: [] } },
    { allowedReactions: [] },
  ],
  ['a member where screenshots are off', { no_screenshots: true }, { isCaptureProtected: true }],
  [
    'an admin where screenshots are off',
    { no_screenshots: true, role: 'admin' },
    { isCaptureProtected: false },
  ],
])('the rights in a chat: %s', (_case, fields, expected) => {
  expect(rightsIn(fields)).toMatchObject(expected);
});

// Rich media and plain media are separate rights: a member of an academy lacks the first although
// mediaOff is false.
test.each<[string, Partial<ChatRecord>, Partial<ConversationRights['composer']>]>([
  [
    'a member with limits',
    { member_perms: perms, slow_mode: 30 },
    { textOff: true, mediaOff: true, pollsOff: true, richMedia: false, slow: 30 },
  ],
  [
    'an admin without limits',
    { member_perms: perms, slow_mode: 30, role: 'admin' },
    { textOff: false, mediaOff: false, pollsOff: false, richMedia: true, slow: 0 },
  ],
  ['a member of an academy', { academy_id: 'a' }, { richMedia: false, mediaOff: false }],
  ['a member who may write privately', { private_msg: true }, { privateToggle: true }],
  [
    'the owner, who doesn’t write privately',
    { private_msg: true, role: 'owner' },
    { privateToggle: false },
  ],
  [
    'an admin who can’t read private messages',
    { private_msg: true, role: 'admin', private_to: 'coaches' },
    { privateToggle: true },
  ],
])('the rights to write: %s', (_case, fields, expected) => {
  expect(rightsIn(fields).composer).toMatchObject(expected);
});

test('reading a chat doesn’t change the selected chat record', () => {
  const select = selectChatWithoutReadProgress('lobby');
  // Builds a new record on each call, so an identical result can only come from the selector
  // holding on to its earlier one.
  const given = (fields: Partial<ChatRecord>) =>
    select({ chats: { lobby: aChat(fields) } } as unknown as StoreState);
  const first = given({ unread: 5 });
  expect(given({ unread: 0, last_read_seq: 9, unread_mentions: 1 })).toBe(first);
  expect(given({ title: 'Other' })).not.toBe(first);
  expect(select({ chats: {} } as StoreState)).toBeUndefined();
});
