import { path } from '../api';
import { badAnswer } from '../api-error';
import { ask } from '../ask';
import type {
  BlockedSendersAnswer,
  OwnPrivateRequestsAnswer,
  PrivateRequestAnswer,
  PrivateRequestPageRecord,
  PrivateRequestRecord,
  PrivateRequestsAnswer,
  RequestDecisionAnswer,
  RequestMessageAnswer,
  RequestStatusAnswer,
  SentPrivateRequestRecord,
} from '../records';
import { completeRequests } from '../records/complete';

/** The id of a request's first message, which the server makes. */
export const firstMessageId = (requestId: string): string => `initial_${requestId}`;

/** A request as the screens rely on it: messages always there, nothing left of a cancelled one. */
export function normalizePrivateRequest(request: SentPrivateRequestRecord): PrivateRequestRecord {
  if (request.status === 'cancelled') return { ...request, note: '', messages: [] };
  if (Array.isArray(request.messages)) return { ...request, messages: request.messages };
  const { id, note, created_at } = request;
  return {
    ...request,
    messages: note
      ? [{ id: firstMessageId(id), text: note, position: 1, created_at, hidden: false }]
      : [],
  };
}

async function list<Answer extends PrivateRequestsAnswer>(
  pathAndQuery: string,
): Promise<Omit<Answer, 'requests'> & { requests: PrivateRequestRecord[] }> {
  const answer = await ask<Answer>('GET', pathAndQuery);
  if (!Array.isArray(answer?.requests)) throw badAnswer();
  return { ...answer, requests: completeRequests(answer.requests).map(normalizePrivateRequest) };
}

/** The member's own requests and support chats. */
export const getOwnPrivateRequests = () => list<OwnPrivateRequestsAnswer>('/me/private');

export interface TeamRequestOptions {
  status?: 'pending' | 'held' | '';
  limit?: number;
  cursor?: string | null;
}

/** A page of the requests that the user reviews, in one group or in all. */
export function getTeamPrivateRequests(chatId?: string | null, options: TeamRequestOptions = {}) {
  const query = new URLSearchParams();
  if (options.status) query.set('status', options.status);
  if (options.limit !== undefined) query.set('limit', String(options.limit));
  if (options.cursor) query.set('cursor', options.cursor);
  const text = query.toString();
  const base = chatId ? path`/chats/${chatId}/private/requests` : '/me/private-requests';
  return list<PrivateRequestPageRecord>(text ? `${base}?${text}` : base);
}

export const createPrivateRequest = (chatId: string, text: string) =>
  ask<Partial<PrivateRequestAnswer> | null>('POST', path`/chats/${chatId}/private/requests`, {
    text,
  });

export const postPrivateRequestMessage = (
  chatId: string,
  requestId: string,
  id: string,
  text: string,
) =>
  ask<Partial<RequestMessageAnswer> | null>(
    'POST',
    path`/chats/${chatId}/private/requests/${requestId}/messages`,
    { id, text },
  );

export const withdrawPrivateRequest = (chatId: string, requestId: string) =>
  ask<Partial<RequestStatusAnswer> | null>(
    'DELETE',
    path`/chats/${chatId}/private/requests/${requestId}`,
  );

export const reviewPrivateRequest = (
  chatId: string,
  requestId: string,
  action: 'accept' | 'hold' | 'reject',
  block?: boolean,
) =>
  ask<RequestDecisionAnswer | null>('POST', path`/chats/${chatId}/private/requests/${requestId}`, {
    action,
    block,
  });

export const reportPrivateRequest = (
  chatId: string,
  requestId: string,
  reason: string,
  comment?: string,
) => ask('POST', path`/chats/${chatId}/private/requests/${requestId}/report`, { reason, comment });

export const getPrivateRequestBlocks = (chatId: string) =>
  ask<BlockedSendersAnswer>('GET', path`/chats/${chatId}/private/blocks`);

export const unblockPrivateRequests = (chatId: string, userId: string) =>
  ask('DELETE', path`/chats/${chatId}/private/blocks/${userId}`);
