/*
 * Checks which actions a viewer is offered for a member of a community, depending on the viewer's
 * role and permissions and on who the member is. The actions are joined into one string, so each
 * expectation also fixes their order, and an empty string means that no action is offered.
 */
import type { ChatRecord, MemberRecord, Permission } from '@/lib/records';
import { memberActions } from '@/ui/community/members/member-actions';
import { aChat } from '../../records';

const aMember = (fields: Partial<MemberRecord> = {}): MemberRecord => ({
  id: 'u_bob',
  name: 'Bob',
  username: 'bob_user',
  role: 'member',
  title: '',
  verified: false,
  anon: false,
  alias: '',
  muted: false,
  ...fields,
});
/**
 * The viewer is 'u_me' throughout, so a member with that id is the viewer's own entry.
 */
const actions = (chat: Partial<ChatRecord>, member: Partial<MemberRecord>) =>
  memberActions(aChat({ kind: 'group', ...chat }), aMember(member), 'u_me').join(' ');
const an = (...my_perms: Permission[]) => ({ role: 'admin', my_perms }) as const;

// 'ban' brings mute, remove and ban; 'add_admins' brings promotion. Against another admin, 'ban'
// works only together with 'add_admins'. Without either permission not even the profile is
// offered, and a plain member's leftover permissions count for nothing.
test.each<[Partial<ChatRecord>, Partial<MemberRecord>, string]>([
  [an('ban', 'add_admins'), {}, 'profile promote mute remove ban'],
  [an('ban', 'add_admins'), { muted: true }, 'profile promote unmute remove ban'],
  [an('ban', 'add_admins'), { role: 'admin' }, 'profile permissions demote mute remove ban'],
  [an('ban'), {}, 'profile mute remove ban'],
  [an('ban'), { role: 'admin' }, 'profile'],
  [an('add_admins'), {}, 'profile promote'],
  [an('add_admins'), { role: 'admin' }, 'profile permissions demote'],
  [an('add_admins', 'ban'), { role: 'owner' }, ''],
  [an('add_admins', 'ban'), { id: 'u_me', role: 'admin' }, ''],
  [an('add_admins', 'ban'), { id: 'anon_7', username: undefined }, ''],
  [an('approve', 'pin'), {}, ''],
  [{ role: 'member', my_perms: ['ban', 'add_admins'] }, {}, ''],
])('the actions with %j for the member %j: %s', (chat, member, expected) => {
  expect(actions(chat, member)).toBe(expected);
});

const course = { role: 'owner', academy_id: 'a', created_by: 'u_me', my_perms: ['ban'] } as const;
const coach = { role: 'owner', title: 'Coach' } as const;

// Here even an owner can be acted on, if a coach's title isn't blank and they aren't anonymous. An
// unknown creator is treated like the viewer, but a known other one is not.
test.each<[Partial<ChatRecord>, Partial<MemberRecord>, string]>([
  [{}, {}, 'profile uncoach remove'],
  [{ created_by: undefined }, {}, 'profile uncoach remove'],
  [{ created_by: 'u_other' }, {}, ''],
  [{ academy_id: null }, {}, ''],
  [{ format: 'channel' }, {}, ''],
  [{}, { title: ' ' }, ''],
  [{}, { anon: true }, ''],
])('the actions of a course’s creator with %j for the coach %j: %s', (chat, member, expected) => {
  expect(actions({ ...course, ...chat } as Partial<ChatRecord>, { ...coach, ...member })).toBe(
    expected,
  );
});
