import type { Role } from './chat';
import type { Done } from './contract';
import type { Need, Needs } from './needs';
import { usersNeeds, type UsersAnswer } from './user';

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
  title?: string;
  verified?: boolean;
  anon?: boolean;
  alias?: string;
  muted?: boolean;
  perms?: Permission[] | null;
}

export interface MemberPageRecord {
  members: MemberRecord[];
  /** The offset of the next page. */
  next?: number | null;
  /** The list shows only the team. */
  hidden?: boolean;
}

export interface AddMemberAnswer {
  /** "invited": the account can't be added directly and has to accept. */
  status: 'member' | 'added' | 'invited';
}

export interface MemberCalls {
  'GET /chats/:id/members': { query: { offset?: number; q?: string }; answer: MemberPageRecord };
  'POST /chats/:id/members': {
    body: { username: string };
    answer: AddMemberAnswer;
    repeat: 'until answered';
  };
  'POST /chats/:id/members/:uid/mute': {
    body: { duration?: number };
    answer: Done;
    repeat: 'until answered';
  };
  'POST /chats/:id/members/:uid/unmute': { answer: Done; repeat: 'until answered' };
  'POST /chats/:id/members/:uid/promote': { answer: Done; repeat: 'until answered' };
  'POST /chats/:id/members/:uid/demote': { answer: Done; repeat: 'until answered' };
  'POST /chats/:id/members/:uid/ban': { answer: Done; repeat: 'until answered' };
  'POST /chats/:id/members/:uid/unban': { answer: Done; repeat: 'until answered' };
  'PUT /chats/:id/members/:uid/perms': {
    body: { perms: Permission[] };
    answer: Done;
    repeat: 'freely';
  };
  'GET /chats/:id/banned': { answer: UsersAnswer };
  'POST /chats/:id/leave': { answer: Done; repeat: 'until answered' };
}

/** Permissions are saved whole. */
const memberNeeds = {
  id: 'text',
  name: 'text',
  perms: ['perhaps', ['every', 'text']],
} satisfies Need<MemberRecord>;

const memberPageNeeds = { members: [memberNeeds] } satisfies Need<MemberPageRecord>;

export const memberAnswers = {
  'GET /chats/:id/members': memberPageNeeds,
  'POST /chats/:id/members': {},
  'GET /chats/:id/banned': usersNeeds,
} satisfies Needs<MemberCalls>;
