/*
 * Keeps the user's private requests in step with the groups they may write to and with the
 * decisions made on those requests. Each new set of chats is compared with the previous one: lost
 * groups are revoked, and a verified set may also start a delivery run. Decisions from the socket
 * update the shown request and the queue before such a run starts. The functions share the
 * session's `entries`, `leftover` and `revoked`, so the order in which they change them matters.
 */
import { dateNow, steadyNow } from '@/platform/time';
import { updatePrivateRequestQueue } from '../db';
import type { ChatRecord } from '../records';
import { run } from './delivery';
import { closed, replaceRequest, withDecision } from './requests';
import { canSendPrivateRequest } from './rules';
import {
  changeEntries,
  currentSession,
  type Decision,
  type PrivateRequestQueueRecord,
  type PrivateRequestSession,
  publishQueue,
  report,
  useOwnRequestsState,
} from './session';

/** Time until the server's list is fetched again for an unconfirmed first message. */
const LOOK_AGAIN_MS = 120_000;

const sendable = (chats: Readonly<Record<string, ChatRecord>>) =>
  new Set(
    Object.values(chats)
      .filter(canSendPrivateRequest)
      .map((chat) => chat.id),
  );

/** The member can't write to the group any more: drops unsent messages, closes requests. */
function revoke(session: PrivateRequestSession, chatId: string): void {
  // The mark keeps later syncs from revoking the group again, and makes socket decisions for it
  // ignored until the user can send there again.
  session.revoked.add(chatId);
  const { requests, chats } = useOwnRequestsState.getState();
  useOwnRequestsState.setState({
    requests: requests.map((request) =>
      request.parent_chat_id === chatId ? closed(request) : request,
    ),
    chats: chats.filter(
      (chat) => chat.support?.parent.id !== chatId || !!session.access[chatId]?.role,
    ),
  });
  // Memory is cleared and published at once; the stored queue follows without being awaited, and a
  // failure there is only reported.
  session.entries = session.entries.filter((entry) => entry.chatId !== chatId);
  session.leftover = session.leftover.filter((entry) => entry.chatId !== chatId);
  publishQueue(session);
  updatePrivateRequestQueue(session.account, [], [], chatId).catch((error: unknown) =>
    report(session, error),
  );
}

/** Takes the chats from the store. `verified`: they come from a finished sync. */
export function setPrivateRequestAccess(
  chats: Readonly<Record<string, ChatRecord>>,
  verified = false,
): void {
  const session = currentSession();
  if (!session) return;
  const before = sendable(session.access);
  const now = sendable(chats);
  // Read before `session.verified` is set below, or no sync would ever count as the first.
  const isFirst = verified && !session.verified;
  // Must be set after `before` is computed and before the loop: `revoke` reads it to keep support
  // chats of a group where the user still has a role.
  session.access = chats;
  session.verified ||= verified;

  // Includes groups known only from a queued message or a request, so that their loss is noticed
  // even if neither set of chats has them as sendable.
  const groups = new Set([
    ...now,
    ...before,
    ...session.entries.map((entry) => entry.chatId),
    ...useOwnRequestsState.getState().requests.map((request) => request.parent_chat_id),
  ]);
  for (const chatId of groups) {
    // An unverified set may be incomplete, so a missing group is revoked only if it was sendable
    // just before. With a verified set, being missing is enough.
    if (now.has(chatId)) session.revoked.delete(chatId);
    else if (!session.revoked.has(chatId) && (before.has(chatId) || verified)) {
      revoke(session, chatId);
    }
  }
  if (session.entries.length > 0) publishQueue(session);

  if (!verified) return;
  const changed = [...groups].some((chatId) => now.has(chatId) !== before.has(chatId));
  // An unconfirmed attempt alone starts a run only once the last snapshot is 120 seconds old; at
  // 119 it still waits.
  const isStale = steadyNow() - session.lastSnapshot >= LOOK_AGAIN_MS;
  const wanted =
    session.leftover.length > 0 ||
    session.entries.some(
      (entry) => entry.status === 'queued' || (entry.attemptedAgainst && isStale),
    );
  if (changed || wanted || (isFirst && groups.size > 0)) void run(true);
}

/** Shows a decision at once, and stops sending messages for the request. */
export async function decide(
  session: PrivateRequestSession,
  chatId: string,
  requestId: string,
  decision: Decision,
): Promise<void> {
  session.decided.set(requestId, decision);
  const request = useOwnRequestsState
    .getState()
    .requests.find(({ id, parent_chat_id }) => id === requestId && parent_chat_id === chatId);
  if (request) replaceRequest(withDecision(request, decision));
  const isOfRequest = (entry: PrivateRequestQueueRecord) =>
    entry.chatId === chatId && entry.requestId === requestId;
  const waiting = session.entries.filter(isOfRequest);
  // `waiting` is collected first, since this removes those entries from the queue.
  session.entries = session.entries.filter((entry) => !isOfRequest(entry));
  publishQueue(session);
  // After a cancellation the unsent messages are dropped; after any other decision they move to
  // `leftover`, which makes the next verified sync start a run.
  if (decision.status === 'cancelled') {
    await changeEntries(session, () => ({ dropped: waiting.map((entry) => entry.id) }));
  } else session.leftover.push(...waiting);
}

/** Handles a decision that the account socket reports. */
export function settlePrivateRequestEvent(
  chatId: string,
  requestId: string,
  status: Decision['status'],
  supportChatId?: string,
): void {
  const session = currentSession();
  if (!session || session.revoked.has(chatId)) return;
  // `decide` runs up to its first `await` at once, so the entries have left the queue before the
  // run below starts.
  decide(session, chatId, requestId, { status, at: dateNow(), supportChatId }).catch(
    (error: unknown) => report(session, error),
  );
  void run(true);
}

/**
 * Without queued messages, requests or a group to write to, reconnecting starts no run.
 */
export function refreshPrivateRequestsAfterReconnect(): void {
  const session = currentSession();
  if (!session) return;
  const hasReason =
    session.entries.length > 0 ||
    useOwnRequestsState.getState().requests.length > 0 ||
    sendable(session.access).size > 0;
  if (hasReason) void run();
}
