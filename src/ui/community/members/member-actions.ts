/** The actions that the user may take about a member. The server checks them too. */

import type { ChatRecord, MemberRecord, Permission } from '@/lib/records';
import { may } from '@/lib/rights';
import { canOpenUserProfile } from '@/lib/sender-lookup';

export type MemberAction =
  | 'profile'
  /** Removes the role of a coach. */
  | 'uncoach'
  | 'permissions'
  | 'demote'
  | 'promote'
  | 'unmute'
  | 'mute'
  /** They may join again. */
  | 'remove'
  | 'ban';

const isHidden = ({ id }: MemberRecord) => id.startsWith('anon_');

/** In a course's group, a coach is an owner with a title. Only the creator decides about them. */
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

/** In the order of the menu. Empty if nothing can be done about the member. */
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
