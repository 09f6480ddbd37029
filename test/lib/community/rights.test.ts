/*
 * Checks what a viewer may do in a community and how its settings are put into a few words. The
 * rights follow from three things together: the viewer's role, the permissions listed in the chat,
 * and facts about the viewer such as being a platform admin. Each case changes a default chat and,
 * where needed, the default viewer.
 */
import type { ChatRecord } from '@/lib/records';
import { type CommunityRights, communityRights } from '@/ui/common/community-rights';
import {
  permissionNotes,
  permissionSummary,
  reactionSummary,
  signalSummary,
} from '@/ui/community/info/summaries';
import { aChat } from '../../records';

/**
 * Every case that needs full permissions uses this list, including the member whose leftover
 * permissions must have no effect.
 */
const ALL = ['approve', 'ban', 'pin', 'edit_info', 'post', 'delete', 'hide', 'add_admins'];
const owner = { role: 'owner', my_perms: ALL } as const;
const room = { live: true, banned: ['u_bob'] };

/**
 * An ordinary viewer on a platform with payments; a case's fourth entry replaces single fields.
 */
const viewer = { id: 'u_ann', isPlatformAdmin: false, hasPayments: true };

// A role and its permissions are separate. An owner with an empty list still manages and runs the
// community but can't edit it, while a member with the full list gets nothing from it. In the same
// way, a platform admin from outside may set access rules but not run team tools.
test.each<[string, Partial<ChatRecord>, Partial<CommunityRights>, Partial<typeof viewer>?]>([
  ['an owner', { ...owner }, { canDelete: true, canTransfer: true, canLeave: false }],
  [
    'the owner of the official channel',
    { ...owner, id: 'c_kelvor', kind: 'community' },
    { canManage: true, canDelete: false, canTransfer: false, canLeave: false },
  ],
  [
    'an owner who may not edit',
    { role: 'owner', my_perms: [] },
    { canManage: true, canEditInfo: false, canEditProfile: false, canRunCommunity: true },
  ],
  [
    'an admin who decides about requests',
    { role: 'admin', my_perms: ['approve'] },
    { canManage: true, canEditProfile: false, canApprove: true, canRunCommunity: false },
  ],
  [
    'a member with leftover permissions of an admin',
    { role: 'member', my_perms: ALL },
    { canManage: false, canEditInfo: false, canApprove: false, canLeave: true },
  ],
  [
    'a platform admin from outside',
    { role: null },
    { canManage: true, canSetAccessRules: true, canRunTeamTools: false, canReport: true },
    { isPlatformAdmin: true },
  ],
  ['a member beside a live room', { room }, { canUseVoice: true }],
  ['a member who is banned from the room', { room }, { canUseVoice: false }, { id: 'u_bob' }],
  ['an owner without a room', { ...owner, room: null }, { canUseVoice: true }],
  ['an owner whose room has ended', { ...owner, room: { live: false } }, { canUseVoice: false }],
  ['a subscriber of a channel', { format: 'channel' }, { canPost: false }],
  ['a subscriber who may post', { format: 'channel', can_post: true }, { canPost: true }],
  ['a member of a private group', { visibility: 'private' }, { canShareLink: false }],
  [
    'the owner of saved messages',
    { role: 'owner', kind: 'saved' },
    { canManage: false, canDelete: false },
  ],
  [
    'the owner of an updates channel',
    { ...owner, format: 'channel', parent: { id: 'p', title: 'P' } },
    { isRestricted: true, isJoined: false, canLinkCompany: false },
  ],
  ['an owner without payments', { ...owner }, { canSellMembership: false }, { hasPayments: false }],
])('the community rights of %s', (_who, chat, rights, who = {}) => {
  // Only the rights named in a case are compared, so a change to another right passes unnoticed
  // here.
  expect(communityRights(aChat(chat), { ...viewer, ...who })).toMatchObject(rights);
});

test('settings are summed up in a few words', () => {
  const perms = { text: true, media: true, links: true, polls: true, invite: true };
  const permissions = (chat: Partial<ChatRecord>) => permissionSummary(aChat(chat));
  // All five permissions are on, yet only four are counted in a course. Private groups have four
  // as well, public ones five, and a channel has no such summary.
  expect(permissions({ academy_id: 'a', member_perms: perms })).toBe('4/4');
  expect(permissions({ visibility: 'public' })).toBe('4/5');
  expect(permissions({ visibility: 'private' })).toBe('4/4');
  expect(permissions({ format: 'channel' })).toBeUndefined();
  // An `auto_delete` of 0 means off and adds no note.
  const notes = { slow_mode: 30, auto_delete: 0, hide_members: true };
  expect(permissionNotes(aChat(notes))).toBe('Slow mode on · Members hidden');
  const reactions = { mode: 'some', allowed: ['👍', '🔥'] } as const;
  // `as const` makes the list read-only, so it is copied into an ordinary array to fit the
  // record's type.
  expect(
    reactionSummary(aChat({ reactions: { ...reactions, allowed: [...reactions.allowed] } })),
  ).toBe('2 allowed');
  expect(signalSummary(aChat({ signals: true, signals_who: 'list' }))).toBe('Selected people only');
});
