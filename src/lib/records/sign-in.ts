import type { Done } from './calls';
import type { ChatReference } from './chat';

export interface SignInAnswer {
  token: string;
  needs_profile: boolean;
}

export interface SessionRecord {
  id: string;
  device: string;
  platform?: string;
  last_seen: number;
  /** The one that asks. */
  current: boolean;
}

export interface SessionsAnswer {
  sessions: SessionRecord[];
}

export interface EmailAccountRecord {
  primary: string;
  emails: { email: string }[];
  max: number;
  needs_profile: boolean;
}

export interface EmailVerifiedAnswer {
  member: boolean;
  /** How many groups the address has opened; null while the server still looks. */
  joined: number | null;
}

export interface SignInCalls {
  'POST /auth/otp': Done;
  'POST /auth/verify': SignInAnswer;
  'POST /auth/google': SignInAnswer;
  'POST /auth/apple': SignInAnswer;
  'POST /auth/logout': Done;
  'GET /sessions': SessionsAnswer;
  'DELETE /sessions/:id': Done;
  'GET /me/emails': EmailAccountRecord;
  'POST /me/emails': Done;
  'POST /me/emails/verify': EmailVerifiedAnswer;
  'GET /me/emails/preview': { groups: ChatReference[] };
  'POST /me/emails/remove': Done;
}
