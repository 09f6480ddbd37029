import type { PrivateRequestRecord } from '../records';
import { isSupportClosed } from './rules';
import { type Decision, type PrivateRequestSession, useOwnRequestsState } from './session';

const EMPTIED = { note: '', messages: [] };

/** A request after the member has lost access to the group: without its texts. */
export const closed = (request: PrivateRequestRecord): PrivateRequestRecord => ({
  ...request,
  ...EMPTIED,
  status: request.status === 'pending' ? 'cancelled' : request.status,
});

export const withDecision = (
  request: PrivateRequestRecord,
  decision: Decision,
): PrivateRequestRecord => ({
  ...request,
  status: decision.status,
  decided_at: request.decided_at || decision.at,
  support_chat_id: decision.supportChatId ?? request.support_chat_id,
  ...(decision.status === 'cancelled' && EMPTIED),
});

/** Adds a request or replaces the one with the same id; newest first. */
export function replaceRequest(request: PrivateRequestRecord): void {
  const others = useOwnRequestsState.getState().requests.filter(({ id }) => id !== request.id);
  const requests = [...others, request].sort((a, b) => b.created_at - a.created_at);
  useOwnRequestsState.setState({ requests });
}

/** The group's request that still waits for a decision. */
export const pendingRequest = (
  session: PrivateRequestSession,
  chatId: string,
  requestId?: string | null,
): PrivateRequestRecord | undefined =>
  useOwnRequestsState
    .getState()
    .requests.find(
      (request) =>
        request.parent_chat_id === chatId &&
        request.status === 'pending' &&
        (!requestId || request.id === requestId) &&
        !session.decided.has(request.id),
    );

export const hasOpenSupportChat = (chatId: string): boolean =>
  useOwnRequestsState
    .getState()
    .chats.some(({ support }) => support?.parent.id === chatId && !isSupportClosed(support));
