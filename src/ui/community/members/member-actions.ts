/** What may be done about one member, by whom. The server decides all the same. */

import type { ChatRecord, MemberRecord, Permission } from '@/lib/records';
import { may } from '@/lib/rights';
import { canOpenUserProfile } from '@/lib/sender-lookup';

export type MemberAction =
  | 'profile'
  /** Takes a coach's rights away. */
  | 'uncoach'
  | 'permissions'
  | 'demote'
  | 'promote'
  | 'unmute'
  | 'mute'
  /** May join again. */
  | 'remove'
  | 'ban';

const isHidden = ({ id }: MemberRecord) => id.startsWith('anon_');

/** In a course's group, a coach is an owner with a title; the first owner of all decides about them. */
const canModerateCoach = (chat: ChatRecord, member: MemberRecord, myId?: string): boolean =>
  chat.kind === 'group' &&
  chat.format !== 'channel' &&
  !!chat.academy_id &&
  chat.role === 'owner' &&
  (!chat.created_by || chat.created_by === myId) &&
  member.role === 'owner' &&
  !!member.title?.trim() &&
  member.id !== myId &&
  !member.anon &&
  !isHidden(member);

export const canOpenMember = (member: MemberRecord, myId?: string): boolean =>
  member.id !== myId && canOpenUserProfile(member);

/** In the order in which they are offered; none for who can't be acted upon. */
export function memberActions(
  chat: ChatRecord,
  member: MemberRecord,
  myId?: string,
): MemberAction[] {
  const profile: MemberAction[] = canOpenMember(member, myId) ? ['profile'] : [];
  if (canModerateCoach(chat, member, myId)) return [...profile, 'uncoach', 'remove'];

  const canAppoint = may(chat, 'add_admins' satisfies Permission);
  const canBan = may(chat, 'ban' satisfies Permission);
  const isSubject = member.id !== myId && member.role !== 'owner' && !isHidden(member);
  if (!isSubject || !(canAppoint || canBan)) return [];
  const isAdmin = member.role === 'admin';
  const post: MemberAction[] = isAdmin ? ['permissions', 'demote'] : ['promote'];
  const order: MemberAction[] = [member.muted ? 'unmute' : 'mute', 'remove', 'ban'];
  return [
    ...profile,
    ...(canAppoint ? post : []),
    ...(canBan && (!isAdmin || canAppoint) ? order : []),
  ];
}
