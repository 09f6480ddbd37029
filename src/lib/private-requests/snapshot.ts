import { steadyNow } from '@/platform/time';
import type { PrivateRequestRecord } from '../records';
import { completeChats } from '../records/complete';
import { firstMessageId, getOwnPrivateRequests } from './calls';
import { closed, withDecision } from './requests';
import { isSupportClosed } from './rules';
import {
  changeEntries,
  isCurrent,
  maySend,
  patchEntry,
  type PrivateRequestQueueRecord,
  type PrivateRequestSession,
  useOwnRequestsState,
} from './session';
import { keepUnsent } from './unsent';

/** The server's code if the member already has an open request or private chat in this group. */
export const ALREADY_ACTIVE = 'private_request_active';

/** Applies a decision that this device has received, until the server's list has one. */
export function adjust(
  session: PrivateRequestSession,
  request: PrivateRequestRecord,
): PrivateRequestRecord {
  const chatId = request.parent_chat_id;
  if (session.revoked.has(chatId) || (session.verified && !maySend(session, chatId))) {
    return closed(request);
  }
  const decision = session.decided.get(request.id);
  if (!decision) return request;
  if (request.status === 'pending') return withDecision(request, decision);
  session.decided.delete(request.id);
  return request;
}

/** Adds the group's waiting messages to this request, or returns them if it is decided. */
const sendAlong = (
  session: PrivateRequestSession,
  request: PrivateRequestRecord,
  arrived: string[] = [],
): Promise<void> =>
  changeEntries(session, (entries) => {
    const waiting = entries.filter(
      ({ id, chatId, requestId }) =>
        chatId === request.parent_chat_id && !requestId && !arrived.includes(id),
    );
    if (request.status === 'pending') {
      return {
        rewritten: waiting.map((entry) => ({ ...entry, requestId: request.id, initial: false })),
        dropped: arrived,
      };
    }
    const { rewritten, dropped } = keepUnsent(request, waiting);
    return { rewritten, dropped: [...arrived, ...dropped] };
  });

/** Removes the first message, which has arrived, and adds those behind it to its request. */
export const bindInitial = (
  session: PrivateRequestSession,
  initial: PrivateRequestQueueRecord,
  request: PrivateRequestRecord,
): Promise<void> => sendAlong(session, request, [initial.id]);

/** Whether the request still takes the member's messages: then the server accepts no other one. */
const isActive = ({ status, support_chat_id }: PrivateRequestRecord): boolean =>
  status === 'pending' ||
  (status === 'accepted' &&
    useOwnRequestsState
      .getState()
      .chats.some(
        ({ id, support }) => id === support_chat_id && support && !isSupportClosed(support),
      ));

/** Finds the request that an unconfirmed first message created; undefined if several match. */
function requestOf(
  entry: PrivateRequestQueueRecord,
  requests: readonly PrivateRequestRecord[],
): PrivateRequestRecord | undefined {
  const candidates = requests.filter(
    (request) =>
      request.parent_chat_id === entry.chatId &&
      !entry.attemptedAgainst?.includes(request.id) &&
      request.messages.some(
        (message) =>
          message.position === 1 &&
          message.id === firstMessageId(request.id) &&
          message.text === entry.text,
      ),
  );
  return candidates.length === 1 ? candidates[0] : undefined;
}

async function settle(
  session: PrivateRequestSession,
  entry: PrivateRequestQueueRecord,
  requests: readonly PrivateRequestRecord[],
): Promise<void> {
  if (entry.initial && entry.attemptedAgainst) {
    const request = requestOf(entry, requests);
    if (request) await bindInitial(session, entry, request);
    else if (entry.errorCode === ALREADY_ACTIVE) {
      await patchEntry(session, entry.id, { status: 'failed', attemptedAgainst: undefined });
    }
  } else if (entry.initial && entry.status === 'queued') {
    // Written offline, it may belong to an open request that the device didn't know of.
    const active = requests.find(
      (request) => request.parent_chat_id === entry.chatId && isActive(request),
    );
    if (active) await sendAlong(session, active);
  } else if (entry.requestId) {
    const request = requests.find(
      ({ id, parent_chat_id }) => id === entry.requestId && parent_chat_id === entry.chatId,
    );
    const isThere = request?.messages.some((message) => message.id === entry.id);
    if (request && (request.status !== 'pending' || isThere)) {
      await changeEntries(session, () => keepUnsent(request, [entry]));
    }
  }
}

/** Fetches the member's requests from the server, and settles the waiting messages accordingly. */
export async function takeSnapshot(session: PrivateRequestSession): Promise<void> {
  const answer = await getOwnPrivateRequests();
  if (!isCurrent(session)) return;
  session.lastSnapshot = steadyNow();
  const requests = answer.requests
    .filter((request) => request.student_id === session.account)
    .map((request) => adjust(session, request));
  const received = completeChats(answer.chats);
  const chats = received.filter(
    (chat) => !session.verified || !chat.support || !!session.access[chat.support.parent.id]?.role,
  );
  useOwnRequestsState.setState({ requests, chats, loaded: true, loading: false, error: null });

  for (const chat of received) {
    if (chat.kind !== 'support' || !chat.role || !chat.support) continue;
    if (session.revoked.has(chat.support.parent.id) || session.seenSupport.has(chat.id)) continue;
    session.seenSupport.add(chat.id);
    session.onSupportChat(chat);
  }
  const { leftover } = session;
  session.leftover = [];
  const rewritten = requests.flatMap(
    (request) =>
      keepUnsent(
        request,
        leftover.filter((entry) => entry.requestId === request.id),
      ).rewritten,
  );
  const isKept = (id: string) => rewritten.some((entry) => entry.id === id);
  const dropped = leftover.map(({ id }) => id).filter((id) => !isKept(id));
  await changeEntries(session, () => ({ rewritten, dropped }));
  for (const { id } of session.entries) {
    // Settling one message changes those behind it, so each is read again.
    const entry = session.entries.find((held) => held.id === id);
    if (!isCurrent(session) || !entry || session.revoked.has(entry.chatId)) continue;
    await settle(session, entry, requests);
  }
}
