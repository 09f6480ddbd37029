import { ask } from '@/lib/ask';
import type { ChatRecord, PrivateRequestRecord, RequestMessageRecord } from '@/lib/records';
import { path } from '../api';

type SentRequest = Omit<PrivateRequestRecord, 'messages'> & { messages?: RequestMessageRecord[] };

/** The id of a request's first message, which the server makes. */
export const firstMessageId = (requestId: string): string => `initial_${requestId}`;

/** A request as the screens rely on it: messages always there, nothing left of a cancelled one. */
export function normalizePrivateRequest(request: SentRequest): PrivateRequestRecord {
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

type ListAnswer = { requests: SentRequest[] };

async function list<Answer extends ListAnswer>(
  pathAndQuery: string,
): Promise<Omit<Answer, 'requests'> & { requests: PrivateRequestRecord[] }> {
  const answer = await ask<Answer>('GET', pathAndQuery);
  return { ...answer, requests: answer.requests.map(normalizePrivateRequest) };
}

/** The member's own requests and support chats. */
export const getOwnPrivateRequests = () =>
  list<ListAnswer & { chats: ChatRecord[] }>('/me/private');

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
  return list<ListAnswer & { next_cursor?: string | null; count: number }>(
    text ? `${base}?${text}` : base,
  );
}

export const createPrivateRequest = (chatId: string, text: string) =>
  ask<{ request?: SentRequest } | null>('POST', path`/chats/${chatId}/private/requests`, { text });

export const postPrivateRequestMessage = (
  chatId: string,
  requestId: string,
  id: string,
  text: string,
) =>
  ask<{ message?: RequestMessageRecord } | null>(
    'POST',
    path`/chats/${chatId}/private/requests/${requestId}/messages`,
    { id, text },
  );

export const withdrawPrivateRequest = (chatId: string, requestId: string) =>
  ask<{ status?: string } | null>('DELETE', path`/chats/${chatId}/private/requests/${requestId}`);

/** An answer with `held` put the request on hold; one with `chat_id` accepted it; any other declined it. */
export const reviewPrivateRequest = (
  chatId: string,
  requestId: string,
  action: 'accept' | 'hold' | 'reject',
  block?: boolean,
) =>
  ask<{ held?: unknown; chat_id?: string }>(
    'POST',
    path`/chats/${chatId}/private/requests/${requestId}`,
    { action, block },
  );

export const reportPrivateRequest = (
  chatId: string,
  requestId: string,
  reason: string,
  comment?: string,
) => ask('POST', path`/chats/${chatId}/private/requests/${requestId}/report`, { reason, comment });

export interface BlockedSenderRecord {
  user_id: string;
  student: { name: string; avatar: string | null };
  blocked_at: number;
}

export const getPrivateRequestBlocks = (chatId: string) =>
  ask<{ blocks: BlockedSenderRecord[] }>('GET', path`/chats/${chatId}/private/blocks`);

export const unblockPrivateRequests = (chatId: string, userId: string) =>
  ask('DELETE', path`/chats/${chatId}/private/blocks/${userId}`);
