/*
 * Types a student's private requests to a chat's team, from sending through the decision to the
 * list of blocked senders. The server's form of a request may lack parts and knows an extra
 * status; `PrivateRequestRecord` is the complete form. The list answers build on
 * `PrivateRequestsAnswer`, adding either the resulting chats or the paging. The needs at the end
 * ask for little, so that a request with gaps still gets through.
 */
import type { ChatRecord } from './chat';
import type { Done } from './contract';
import type { Incomplete } from './incomplete';
import type { Need, Needs } from './needs';
import type { ReportReason } from './report';

export interface RequestMessageRecord {
  id: string;
  text: string;
  position: number;
  created_at: number;
  hidden: boolean;
}

export interface PrivateRequestRecord {
  id: string;
  student: { id: string; name: string; avatar: string | null };
  student_id: string;
  parent_chat_id: string;
  parent_title: string;
  status: 'pending' | 'accepted' | 'rejected' | 'cancelled';
  /**
   * A held request is still undecided: its `status` counts as pending, and this flag sets it
   * apart.
   */
  held: boolean;
  note: string;
  messages: RequestMessageRecord[];
  created_at: number;
  decided_at?: number | null;
  support_chat_id?: string | null;
}

/** A request as the server sends it: `messages` may be missing if `note` is the only one. */
export type IncompletePrivateRequestRecord = Omit<
  PrivateRequestRecord,
  'student' | 'note' | 'messages' | 'status'
> &
  Partial<Pick<PrivateRequestRecord, 'student' | 'note' | 'messages'>> & {
    /** "held" counts as pending. */
    status: PrivateRequestRecord['status'] | 'held';
  };

/** May lack the request's text, which its sender knows. */
export interface PrivateRequestAnswer {
  /**
   * Only the `id` is certain, so a caller has to supply the rest from what it sent.
   */
  request: Partial<IncompletePrivateRequestRecord> & { id: string };
}

export interface PrivateRequestsAnswer {
  requests: IncompletePrivateRequestRecord[];
}

/** A member's requests, and the chats that they led to. */
export interface OwnPrivateRequestsAnswer extends PrivateRequestsAnswer {
  chats: Incomplete<ChatRecord>[];
}

/** A page of the requests that the team has to decide; `count` covers all pages. */
export interface PrivateRequestPageRecord extends PrivateRequestsAnswer {
  /**
   * Goes back as `cursor` in the query for the following page.
   */
  next_cursor?: string | null;
  /**
   * Not the length of `requests`: with 45 waiting and a `limit` of 20, the page has 20 entries and
   * this is 45.
   */
  count: number;
}

export interface RequestMessageAnswer {
  message: RequestMessageRecord;
}

/**
 * The type allows every outcome, not just 'cancelled', so the caller should take the status from
 * here rather than assume it.
 */
export interface RequestStatusAnswer {
  status: PrivateRequestRecord['status'];
}

/** With `held` the request was put on hold, with `chat_id` accepted, with neither declined. */
export type RequestDecisionAnswer = { held?: true; chat_id?: string } | null;

/**
 * `student` may be null, so `user_id` is what identifies the entry; lifting the block takes it as
 * `:uid`.
 */
export interface PrivateRequestBlockRecord {
  user_id: string;
  student?: { name: string; avatar: string | null } | null;
  blocked_at?: number | null;
}

export interface BlockedSendersAnswer {
  blocks: PrivateRequestBlockRecord[];
}

export interface PrivateRequestCalls {
  'GET /me/private': { answer: OwnPrivateRequestsAnswer };
  'GET /me/private-requests': {
    /**
     * Here "held" is a filter of its own, although a held request counts as pending in the record.
     */
    query: { status?: 'pending' | 'held'; limit?: number; cursor?: string };
    answer: PrivateRequestPageRecord;
  };
  'GET /chats/:id/private/requests': {
    query: { status?: 'pending' | 'held'; limit?: number; cursor?: string };
    answer: PrivateRequestPageRecord;
  };
  'POST /chats/:id/private/requests': {
    /**
     * Has no `id` to recognize a repeat by, so after a lost answer the app must look whether the
     * request exists.
     */
    body: { text: string };
    answer: PrivateRequestAnswer;
    repeat: 'after a look';
  };
  'POST /chats/:id/private/requests/:rid/messages': {
    /**
     * Unlike the request itself, a further message brings its own `id` and can be repeated with
     * it.
     */
    body: { id: string; text: string };
    answer: RequestMessageAnswer;
    repeat: 'with its id';
  };
  'DELETE /chats/:id/private/requests/:rid': {
    answer: RequestStatusAnswer;
    repeat: 'until answered';
  };
  'POST /chats/:id/private/requests/:rid': {
    /**
     * The answer mirrors the action: 'hold' gives `held`, 'accept' gives `chat_id`, and 'reject'
     * gives neither.
     */
    body: { action: 'accept' | 'hold' | 'reject'; block?: boolean };
    answer: RequestDecisionAnswer;
    repeat: 'after a look';
  };
  'POST /chats/:id/private/requests/:rid/report': {
    body: { reason: ReportReason; comment?: string };
    answer: Done;
    repeat: 'until answered';
  };
  'GET /chats/:id/private/blocks': { answer: BlockedSendersAnswer };
  'DELETE /chats/:id/private/blocks/:uid': { answer: Done; repeat: 'until answered' };
}

/** `completeRequest` fills in the other fields. */
const sentRequestNeeds = {
  id: 'text',
  parent_chat_id: 'text',
  status: 'text',
} satisfies Need<IncompletePrivateRequestRecord>;

/**
 * An entry without an `id` is dropped from its list, and the others stay.
 */
const ownPrivateRequestsNeeds = {
  requests: [sentRequestNeeds],
  chats: [{ id: 'text' }],
} satisfies Need<OwnPrivateRequestsAnswer>;

/**
 * `count` is required because it can't be worked out from one page.
 */
const privateRequestPageNeeds = {
  requests: [sentRequestNeeds],
  count: 'number',
} satisfies Need<PrivateRequestPageRecord>;

/**
 * A damaged `student` becomes null and the entry stays, so the block can still be lifted. An entry
 * without `user_id` is dropped.
 */
const privateRequestBlockNeeds = {
  user_id: 'text',
  student: ['perhaps', { name: 'text' }],
  blocked_at: ['perhaps', 'number'],
} satisfies Need<PrivateRequestBlockRecord>;

const blockedSendersNeeds = {
  blocks: [privateRequestBlockNeeds],
} satisfies Need<BlockedSendersAnswer>;

/**
 * `{}` requires no particular field, while null means that the answer isn't read. Reporting and
 * unblocking answer with a bare `Done` and have no entry.
 */
export const privateRequestAnswers = {
  'GET /me/private': ownPrivateRequestsNeeds,
  'GET /me/private-requests': privateRequestPageNeeds,
  'GET /chats/:id/private/requests': privateRequestPageNeeds,
  'POST /chats/:id/private/requests': {},
  'POST /chats/:id/private/requests/:rid/messages': {},
  'DELETE /chats/:id/private/requests/:rid': {},
  'POST /chats/:id/private/requests/:rid': null,
  'GET /chats/:id/private/blocks': blockedSendersNeeds,
} satisfies Needs<PrivateRequestCalls>;
