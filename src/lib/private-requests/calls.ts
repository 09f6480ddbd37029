/*
 * Wraps the server's private-request endpoints in typed functions, for members and for reviewers.
 * The two list calls go through `list`, which completes the requests before a caller sees them;
 * the others return what their helper gives. Nothing is kept here between calls.
 */
import { ask, send } from '../ask';
import { carryOut } from '../carry-out';
import type { Deed } from '../deeds';
import { once } from '../doubt';
import type {
  ReportReason,
  PrivateRequestRecord,
  PrivateRequestsAnswer,
  IncompletePrivateRequestRecord,
} from '../records';
import { completeRequest } from '../records/complete';

/** The id that the server gives a request's first message. */
export const firstMessageId = (requestId: string): string => `initial_${requestId}`;

/** The request as screens expect it: always with `messages`, without texts if cancelled. */
export function normalizePrivateRequest(
  sent: IncompletePrivateRequestRecord,
): PrivateRequestRecord {
  const request = completeRequest(sent);
  const { id, status, note, messages, created_at } = request;
  // Comes before the check of `messages`; otherwise a cancelled request that still carries
  // messages would keep them.
  if (status === 'cancelled') return { ...request, note: '', messages: [] };
  if (messages) return { ...request, messages };
  // Without a list, the note stands in for the first message: request `r7` with the note "Hi" gets
  // one message `initial_r7` at position 1, the form by which a snapshot recognises an unconfirmed
  // request.
  return {
    ...request,
    messages: note
      ? [{ id: firstMessageId(id), text: note, position: 1, created_at, hidden: false }]
      : [],
  };
}

/**
 * Keeps the answer's other fields, such as a list of chats, and lets a failed call reject as it
 * is.
 */
async function list<Answer extends PrivateRequestsAnswer>(
  asked: Promise<Answer>,
): Promise<Omit<Answer, 'requests'> & { requests: PrivateRequestRecord[] }> {
  const answer = await asked;
  return { ...answer, requests: answer.requests.map(normalizePrivateRequest) };
}

/** The member's own requests and support chats. */
export const getOwnPrivateRequests = () => list(ask('GET /me/private'));

export interface TeamRequestOptions {
  status?: 'pending' | 'held' | '';
  limit?: number;
  cursor?: string | null;
}

/** A page of the requests that the user reviews, in one group or in all. */
export function getTeamPrivateRequests(chatId?: string | null, options: TeamRequestOptions = {}) {
  const { status, limit, cursor } = options;
  // An empty status and a null cursor become undefined, while an empty cursor string is passed on.
  const query = { status: status || undefined, limit, cursor: cursor ?? undefined };
  return list(
    chatId
      ? ask('GET /chats/:id/private/requests', { id: chatId, query })
      : ask('GET /me/private-requests', { query }),
  );
}

/** Only for the queue, which handles a lost answer itself, even after a restart. */
export const createPrivateRequest = (chatId: string, text: string) =>
  send('POST /chats/:id/private/requests', { id: chatId, body: { text } });

/**
 * `id` is the queue entry's own id; delivery counts the message as arrived only if the answer
 * repeats it.
 */
export const postPrivateRequestMessage = (
  chatId: string,
  requestId: string,
  id: string,
  text: string,
) =>
  ask('POST /chats/:id/private/requests/:rid/messages', {
    id: chatId,
    rid: requestId,
    body: { id, text },
  });

export const withdrawPrivateRequest = (chatId: string, requestId: string) =>
  carryOut('DELETE /chats/:id/private/requests/:rid', { id: chatId, rid: requestId });

/**
 * `about` is missing from the parameter's type and set last, so that it names the same request as
 * the path.
 */
export const reviewPrivateRequest = <Before, Made>(
  chatId: string,
  requestId: string,
  decision: { action: 'accept' | 'hold' | 'reject'; block?: true },
  deed: Omit<Deed<Before, Made>, 'about'>,
) =>
  once(
    'POST /chats/:id/private/requests/:rid',
    { id: chatId, rid: requestId, body: decision },
    { ...deed, about: `decision about ${requestId}` },
  );

export const reportPrivateRequest = (
  chatId: string,
  requestId: string,
  reason: ReportReason,
  comment?: string,
) =>
  carryOut('POST /chats/:id/private/requests/:rid/report', {
    id: chatId,
    rid: requestId,
    body: { reason, comment },
  });

export const getPrivateRequestBlocks = (chatId: string) =>
  ask('GET /chats/:id/private/blocks', { id: chatId });

export const unblockPrivateRequests = (chatId: string, userId: string) =>
  carryOut('DELETE /chats/:id/private/blocks/:uid', { id: chatId, uid: userId });
