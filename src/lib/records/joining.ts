import type { Done } from './calls';
import type { BrandReference, ChatFormat, ChatKind, Visibility } from './chat';
import type { UserRecord } from './user';

/** What a verified account must show before somebody is let in. */
export interface JoinRuleRecord {
  provider_id: string;
  name: string;
  met: boolean;
  /** 0: a verified account is enough. */
  min_metric: number;
  current: number | null;
  metric_label: string;
}

export interface JoinResultRecord {
  status: 'member' | 'pending' | 'needs_access' | 'needs_verify' | 'banned';
  /** With "needs_access": the address isn't confirmed; otherwise it has no registration. */
  unavailable?: boolean;
  /** With "needs_verify": how many of the rules must be met, and which there are. */
  match?: 'any' | 'all';
  rules?: JoinRuleRecord[];
}

export interface JoinFormRecord {
  questions: string[];
  /** "" when there are none. */
  rules: string;
  /** Somebody of the team reads the answers first. */
  review: boolean;
}

export interface JoinRequestRecord extends UserRecord {
  note?: string;
  answers?: { q: string; a: string }[];
  /** Where a course has registrations: whether the applicant's address is among them. */
  registered?: boolean;
}

export interface InvitationRecord {
  chat: { id: string; title: string; avatar: string | null; brand: BrandReference | null };
  by: { name: string; username: string };
}

export interface InvitationsAnswer {
  invites: InvitationRecord[];
}

export type InviteState = 'active' | 'expired' | 'full' | 'revoked';

/** A link that lets people in. */
export interface InviteRecord {
  id: string;
  label: string;
  url: string;
  state: InviteState;
  uses: number;
  max_uses: number | null;
  expires_at: number | null;
  needs_approval: boolean;
  email_locked: boolean;
}

export interface InvitesAnswer {
  invites: InviteRecord[];
}

export interface NewInviteAnswer {
  invite: InviteRecord;
}

/** A chat as it is listed for people who may not be in it. */
export interface ListedChatRecord {
  id: string;
  kind: ChatKind;
  format: ChatFormat;
  title: string;
  about: string;
  handle: string | null;
  visibility: Visibility;
  official: boolean;
  avatar: string | null;
  member_count: number;
  brand: BrandReference | null;
  joined: boolean;
}

export interface InvitePageAnswer {
  member: boolean;
  chat: ListedChatRecord;
  state: InviteState;
  needs_approval: boolean;
}

/** Of a payment for a membership. */
export interface PayerAnswer {
  email: string;
}

export interface JoiningCalls {
  'POST /chats/:id/join': JoinResultRecord;
  'GET /chats/:id/join-form': { form: JoinFormRecord };
  'PUT /chats/:id/join-form': { enabled: boolean };
  'GET /chats/:id/requests': { requests: JoinRequestRecord[] };
  'POST /chats/:id/requests/:rid': Done;
  'GET /me/invites': InvitationsAnswer;
  'POST /me/invites/:id': Done;
  'GET /chats/:id/invites': InvitesAnswer;
  'POST /chats/:id/invites': NewInviteAnswer;
  'DELETE /chats/:id/invites/:invite': Done;
  'GET /invites/:token': InvitePageAnswer;
  'POST /invites/:token/redeem': JoinResultRecord & { chat_id: string };
  'GET /pay/session/:session': PayerAnswer;
}
