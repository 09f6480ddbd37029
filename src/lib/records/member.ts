import type { Done } from './calls';
import type { Role } from './chat';
import type { UsersAnswer } from './user';

/** What an admin may be allowed to do. */
export type Permission =
  | 'approve'
  | 'ban'
  | 'pin'
  | 'edit_info'
  | 'post'
  | 'delete'
  | 'hide'
  | 'add_admins';

export interface MemberRecord {
  /** "anon_..." while the identity is hidden; there are no username and picture then. */
  id: string;
  name: string;
  username?: string;
  avatar?: string | null;
  role: Role;
  title: string;
  verified: boolean;
  anon: boolean;
  alias: string;
  muted: boolean;
  perms?: Permission[];
}

export interface MemberPageRecord {
  members: MemberRecord[];
  /** The offset of the next page. */
  next: number | null;
  /** Only the team is shown. */
  hidden: boolean;
}

export interface AddMemberAnswer {
  /** "invited": the account doesn't let itself be added, and decides. */
  status: 'member' | 'added' | 'invited';
}

export interface MemberCalls {
  'GET /chats/:id/members': MemberPageRecord;
  'POST /chats/:id/members': AddMemberAnswer;
  'POST /chats/:id/members/:uid/mute': Done;
  'POST /chats/:id/members/:uid/unmute': Done;
  'POST /chats/:id/members/:uid/promote': Done;
  'POST /chats/:id/members/:uid/demote': Done;
  'POST /chats/:id/members/:uid/ban': Done;
  'POST /chats/:id/members/:uid/unban': Done;
  'PUT /chats/:id/members/:uid/perms': Done;
  'GET /chats/:id/banned': UsersAnswer;
  'POST /chats/:id/leave': Done;
}
