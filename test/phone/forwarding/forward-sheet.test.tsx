/*
 * Tests forwardTargets, the plain function that picks the chats a message may be forwarded to,
 * without rendering the sheet. The first test varies one chat and tries each kind of message on
 * it; the second checks the sorting.
 */
import type { ChatRecord, MessageKind } from '@/lib/records';
import { forwardTargets } from '@/ui/forwarding/ForwardSheet';
import { aChat, aMessage } from '../../records';

const perms = (text: boolean, media: boolean) =>
  ({ member_perms: { text, media } }) as Partial<ChatRecord>;

test.each<[string, Partial<ChatRecord>, MessageKind[]]>([
  ['a group', {}, ['text', 'image', 'video']],
  ['a group without pictures', perms(true, false), ['text']],
  ['a group without texts', perms(false, true), ['image', 'video']],
  [
    'a group without both, for its admin',
    { ...perms(false, false), role: 'admin' },
    ['text', 'image', 'video'],
  ],
  ['an academy', { academy_id: 'a' }, ['text', 'image']],
  ['a direct chat', { kind: 'dm' }, []],
  ['the saved messages', { kind: 'saved' }, []],
  ['a support chat', { id: 'sup_1' }, []],
  ['a chat that was left', { role: null }, []],
  ['a chat where the user can’t write', { can_post: false, role: 'admin' }, []],
  ['a chat where the user is muted', { write_banned: true }, []],
  ['the message’s own chat', { id: 'source' }, []],
])('the kinds that can be forwarded to %s', (_, chat, kinds) => {
  // With a single chat passed in, a result that isn't empty means that this chat takes the kind.
  // The message comes from 'source', the id that the last case gives to the chat itself.
  const takes = (kind: MessageKind) =>
    forwardTargets([aChat(chat)], aMessage({ kind }), 'source').length > 0;
  expect((['text', 'image', 'video'] as const).filter(takes)).toEqual(kinds);
});

test('the latest chat comes first', () => {
  // Neither ascending nor descending, so an unsorted or merely reversed list would fail.
  const chats = [1, 3, 2].map((at) => aChat({ id: `c${at}`, last_at: at }));
  const targets = forwardTargets(chats, aMessage(), '');
  expect(targets.map(({ id }) => id)).toEqual(['c3', 'c2', 'c1']);
});
