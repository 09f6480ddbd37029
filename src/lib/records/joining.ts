/*
 * Types the ways into a chat: asking to join, accepting an invitation and redeeming an invite
 * link, along with what the team does on its side. Joining and redeeming share `JoinResultRecord`,
 * whose `status` says whether the user is in, has to wait or must meet a condition first. The team
 * lists applicants and decides on them one at a time. An invite link has a full record for the
 * team and a smaller page for whoever holds its token. Calls answered with `Done` have no entry in
 * `joiningAnswers`.
 */
import {
  brandReferenceNeeds,
  type BrandReference,
  type ChatFormat,
  type ChatKind,
  type Visibility,
} from './chat';
import type { Done } from './contract';
import type { Need, Needs } from './needs';
import type { UserRecord } from './user';

/** A requirement for joining: a verified outside account. */
export interface JoinRuleRecord {
  provider_id: string;
  name: string;
  met: boolean;
  /** 0: a verified account is enough. */
  min_metric: number;
  /**
   * May be absent or null, so test it before comparing it with `min_metric`; a value of 0 is a
   * real figure and not a missing one.
   */
  current?: number | null;
  metric_label: string;
}

export interface JoinResultRecord {
  /**
   * Decides which of the other fields matter: `unavailable` goes with "needs_access", `match` and
   * `rules` with "needs_verify".
   */
  status: 'member' | 'pending' | 'needs_access' | 'needs_verify' | 'banned';
  /** With "needs_access": true if the address isn't confirmed; otherwise it isn't registered. */
  unavailable?: boolean;
  /** With "needs_verify": how many of the rules must be met, and which there are. */
  match?: 'any' | 'all';
  rules?: JoinRuleRecord[] | null;
}

export interface JoinFormRecord {
  questions: string[];
  /** "" when there are none. */
  rules: string;
  /** The team reviews the answers first. */
  review: boolean;
}

/**
 * An extending interface can't loosen an inherited field, so `avatar` is taken out first and then
 * declared again as optional.
 */
export interface JoinRequestRecord extends Omit<UserRecord, 'avatar'> {
  avatar?: string | null;
  note?: string | null;
  answers?: { q: string; a: string }[] | null;
  /** Whether the applicant's address is registered, if the course has registrations. */
  registered?: boolean | null;
}

export interface InvitationRecord {
  /**
   * The chat's id is the only id in an invitation, and the only field that `invitationsNeeds` asks
   * for.
   */
  chat: { id: string; title: string; avatar?: string | null; brand?: { name: string } | null };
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
  /**
   * Null is a value of its own here and the key isn't optional, hence "or null" instead of
   * "perhaps" in `inviteNeeds`. The same goes for `expires_at`.
   */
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

/** A chat as listed for people who may not be in it. */
export interface ListedChatRecord {
  id: string;
  kind?: ChatKind;
  format: ChatFormat;
  title: string;
  about?: string;
  handle?: string | null;
  visibility: Visibility;
  official?: boolean;
  avatar?: string | null;
  member_count?: number;
  brand?: BrandReference | null;
  joined: boolean;
}

export interface InvitePageAnswer {
  member: boolean;
  chat: Pick<ListedChatRecord, 'id' | 'title' | 'about' | 'format' | 'brand' | 'member_count'>;
  state: InviteState;
  needs_approval: boolean;
}

/** The payer of a membership. */
export interface PayerAnswer {
  email?: string | null;
}

export interface JoiningCalls {
  'POST /chats/:id/join': {
    /**
     * `answers` doesn't repeat the questions, so only the position links them: `answers[1]`
     * belongs to `questions[1]` of the join form. The team gets them back as pairs of `q` and `a`.
     */
    body: { note?: string; answers?: string[]; accept_rules?: boolean };
    answer: JoinResultRecord;
    repeat: 'until answered';
  };
  'GET /chats/:id/join-form': { answer: { form: JoinFormRecord } };
  'PUT /chats/:id/join-form': {
    body: { questions: string[]; rules: string; review: boolean };
    answer: { enabled: boolean };
    repeat: 'freely';
  };
  'GET /chats/:id/requests': { answer: { requests: JoinRequestRecord[] } };
  'POST /chats/:id/requests/:rid': {
    body: { approve: boolean };
    answer: Done;
    repeat: 'after a look';
  };
  'GET /me/invites': { answer: InvitationsAnswer };
  'POST /me/invites/:id': { body: { accept: boolean }; answer: Done; repeat: 'after a look' };
  'GET /chats/:id/invites': { answer: InvitesAnswer };
  'POST /chats/:id/invites': {
    body: {
      label: string;
      max_uses: null | number;
      /**
       * A duration, whereas `expires_at` in the resulting invite is a point in time. With
       * durations in seconds, one day is 86400 here but adds 86400000 to a time in milliseconds.
       */
      expires_in: null | number;
      /**
       * The invite record doesn't return this address; it only has the flag `email_locked`.
       */
      email?: string;
      needs_approval: boolean;
    };
    answer: NewInviteAnswer;
    repeat: 'after a look';
  };
  'DELETE /chats/:id/invites/:invite': { answer: Done; repeat: 'until answered' };
  'GET /invites/:token': { answer: InvitePageAnswer };
  'POST /invites/:token/redeem': {
    /**
     * Adds `chat_id` because the caller may know nothing but the token. `joinResultNeeds`, shared
     * with joining, doesn't list it.
     */
    answer: JoinResultRecord & { chat_id: string };
    repeat: 'until answered';
  };
  'GET /pay/session/:session': { answer: PayerAnswer };
}

/**
 * `status` is only described as text, so a value outside the union isn't singled out here. `met`
 * isn't listed either.
 */
const joinResultNeeds = {
  status: 'text',
  rules: [
    'perhaps',
    [{ provider_id: 'text', name: 'text', min_metric: 'number', current: ['perhaps', 'number'] }],
  ],
} satisfies Need<JoinResultRecord>;

/** Saved whole. */
const joinFormNeeds = {
  questions: ['every', 'text'],
  rules: 'text',
  review: 'flag',
} satisfies Need<JoinFormRecord>;

const joinRequestNeeds = {
  id: 'text',
  name: 'text',
  answers: ['perhaps', [{ q: 'text', a: 'text' }]],
  registered: ['perhaps', 'flag'],
} satisfies Need<JoinRequestRecord>;

const invitationsNeeds = { invites: [{ chat: { id: 'text' } }] } satisfies Need<InvitationsAnswer>;

const inviteNeeds = {
  id: 'text',
  url: 'text',
  state: 'text',
  uses: 'number',
  max_uses: ['or null', 'number'],
  expires_at: ['or null', 'number'],
} satisfies Need<InviteRecord>;

const invitesNeeds = { invites: [inviteNeeds] } satisfies Need<InvitesAnswer>;

/** The reloaded list has the other fields. */
const newInviteNeeds = { invite: { url: 'text' } } satisfies Need<NewInviteAnswer>;

const listedChatNeeds = {
  id: 'text',
  title: 'text',
  brand: ['perhaps', brandReferenceNeeds],
} satisfies Need<ListedChatRecord>;

/**
 * Can reuse `listedChatNeeds` because its fields, `id`, `title` and `brand`, are all in the `Pick`
 * of the answer. A field added there must also be in that `Pick`, or the invite page would be
 * asked for something its type lacks.
 */
const invitePageNeeds = { chat: listedChatNeeds, state: 'text' } satisfies Need<InvitePageAnswer>;

export const joiningAnswers = {
  'POST /chats/:id/join': joinResultNeeds,
  'GET /chats/:id/join-form': { form: joinFormNeeds },
  'PUT /chats/:id/join-form': {},
  'GET /chats/:id/requests': { requests: [joinRequestNeeds] },
  'GET /me/invites': invitationsNeeds,
  'GET /chats/:id/invites': invitesNeeds,
  'POST /chats/:id/invites': newInviteNeeds,
  'GET /invites/:token': invitePageNeeds,
  'POST /invites/:token/redeem': joinResultNeeds,
  'GET /pay/session/:session': { email: ['perhaps', 'text'] },
} satisfies Needs<JoiningCalls>;
