import { router } from '../navigation';
import type { PrivateRequestRecord } from '../records';
import { useStore } from '../store/state';

/** The request that a reviewer tapped, shown at once while its screen looks it up. */
let kept: { account: string; request: PrivateRequestRecord } | null = null;

const PATH = '/message-request/[id]';

/** The member's side of a request; `closedChat` is the support chat that a new request follows. */
export function openStudentRequest(
  chatId: string,
  requestId?: string | null,
  closedChat?: string | null,
): void {
  router.push({
    pathname: PATH,
    params: {
      id: chatId,
      ...(requestId && { request: requestId }),
      ...(closedChat && { closed: closedChat }),
    },
  });
}

export function openReviewerRequest(request: PrivateRequestRecord, tab: 'pending' | 'held'): void {
  const account = useStore.getState().me?.id;
  if (!account) return;
  kept = { account, request };
  router.push({
    pathname: PATH,
    params: { id: request.parent_chat_id, request: request.id, reviewer: tab },
  });
}

export const requestPreview = (
  chatId: string,
  requestId: string,
  account: string,
): PrivateRequestRecord | undefined =>
  kept?.account === account &&
  kept.request.id === requestId &&
  kept.request.parent_chat_id === chatId
    ? kept.request
    : undefined;

export function clearRequestPreview(requestId: string, account: string): void {
  if (kept?.account === account && kept.request.id === requestId) kept = null;
}
