/*
 * Opens the message-request screen for a member or a reviewer. A reviewer's tap also puts the
 * request into a single slot in memory, which the next tap overwrites and signing out empties; the
 * screen can read it by chat, request and account.
 */
import { router } from '../navigation';
import type { PrivateRequestRecord } from '../records';
import { atSignOut } from '../store/session/session-memory';
import { useStore } from '../store/state';

/** The request that a reviewer tapped, shown while its screen is loading. */
let kept: { account: string; request: PrivateRequestRecord } | null = null;
atSignOut(() => {
  kept = null;
});

const open = (params: Record<string, string> & { id: string }) =>
  router.push({ pathname: '/message-request/[id]', params });

/** The member's side of a request; `closedChat` is the support chat that a new request follows. */
export const openStudentRequest = (
  chatId: string,
  requestId?: string | null,
  closedChat?: string | null,
): void =>
  open({
    id: chatId,
    ...(requestId && { request: requestId }),
    ...(closedChat && { closed: closedChat }),
  });

export function openReviewerRequest(request: PrivateRequestRecord, tab: 'pending' | 'held'): void {
  const account = useStore.getState().me?.id;
  // Without an account the preview would have no owner, so nothing opens.
  if (!account) return;
  kept = { account, request };
  open({ id: request.parent_chat_id, request: request.id, reviewer: tab });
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
  // A late call for an earlier request leaves a newer preview in place.
  if (kept?.account === account && kept.request.id === requestId) kept = null;
}
