/*
 * Types the calls for signing in, for sessions and for the account's email addresses, and states
 * which fields of their answers are needed. `SignInCalls` maps each method and path to its body or
 * query, its answer and, for calls other than GET, a `repeat` rule. `signInAnswers` is keyed by
 * the same paths, and calls that answer with `Done` have no entry there. `satisfies` checks each
 * description against its record type while keeping the literal values.
 */
import { chatReferenceNeeds, type ChatReference } from './chat';
import type { Done } from './contract';
import type { Need, Needs } from './needs';

export interface SignInAnswer {
  token: string;
  /**
   * Not among the needs of the three sign-in calls, which list only `token`.
   */
  needs_profile: boolean;
}

export interface SessionRecord {
  id: string;
  device: string;
  platform?: string;
  /**
   * Null and absent are both accepted, so a session without a time still counts.
   */
  last_seen?: number | null;
  /** The session that sent the request. */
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
  member?: boolean;
  /** The number of groups that the address has opened; null while the server is still searching. */
  joined: number | null;
}

/** The device that signs in. */
export interface DeviceRecord {
  /**
   * All three fields are optional, so a sign-in body is valid without any device details.
   */
  device?: string;
  device_id?: string;
  platform?: string;
}

export interface SignInCalls {
  'POST /auth/otp': { body: { email: string }; answer: Done; repeat: 'freely' };
  'POST /auth/verify': {
    body: DeviceRecord & { email: string; code: string };
    answer: SignInAnswer;
    repeat: 'freely';
  };
  'POST /auth/google': {
    body: DeviceRecord & { id_token: string };
    answer: SignInAnswer;
    repeat: 'freely';
  };
  'POST /auth/apple': {
    body: DeviceRecord & { identity_token: string; name: string };
    answer: SignInAnswer;
    repeat: 'freely';
  };
  'POST /auth/logout': { answer: Done; repeat: 'freely' };
  'GET /sessions': { answer: SessionsAnswer };
  'DELETE /sessions/:id': { answer: Done; repeat: 'until answered' };
  'GET /me/emails': { answer: EmailAccountRecord };
  'POST /me/emails': { body: { email: string }; answer: Done; repeat: 'until answered' };
  'POST /me/emails/verify': {
    body: { email: string; code: string; chat_id?: string };
    answer: EmailVerifiedAnswer;
    repeat: 'after a look';
  };
  'GET /me/emails/preview': { query: { email: string }; answer: { groups: ChatReference[] } };
  'POST /me/emails/remove': {
    /**
     * Plain strings, whereas the preview returns `ChatReference` objects: a caller has to convert
     * them.
     */
    body: { email: string; groups: string[] };
    answer: Done;
    repeat: 'after a look';
  };
}

/** An id is enough to sign a session out. */
const sessionNeeds = { id: 'text', last_seen: ['perhaps', 'number'] } satisfies Need<SessionRecord>;

/**
 * A plain list, unlike the `'every'` list of the email preview, where no entry may be missing.
 */
const sessionsNeeds = { sessions: [sessionNeeds] } satisfies Need<SessionsAnswer>;

/**
 * Leaves out `primary` and `needs_profile`, although the record type declares both as required.
 */
const emailAccountNeeds = {
  emails: [{ email: 'text' }],
  max: 'number',
} satisfies Need<EmailAccountRecord>;

export const signInAnswers = {
  'POST /auth/verify': { token: 'text' },
  'POST /auth/google': { token: 'text' },
  'POST /auth/apple': { token: 'text' },
  'GET /sessions': sessionsNeeds,
  'GET /me/emails': emailAccountNeeds,
  'POST /me/emails/verify': { joined: ['perhaps', 'number'] },
  // The user confirms the loss of these groups, so none may be missing.
  'GET /me/emails/preview': { groups: ['every', chatReferenceNeeds] },
} satisfies Needs<SignInCalls>;
