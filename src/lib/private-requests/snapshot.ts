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

/** The server's word for a member who has a request or a private chat in this group already. */
export const ALREADY_ACTIVE = 'private_request_active';

/** The request as this device knows it: a decision learnt here holds until the server's list shows one. */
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

/** What waits for the group's next request goes to this one; when it is already decided, back to the writer. */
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

/** The first message reached its request: those behind it follow there, or go when it is already decided. */
export const bindInitial = (
  session: PrivateRequestSession,
  initial: PrivateRequestQueueRecord,
  request: PrivateRequestRecord,
): Promise<void> => sendAlong(session, request, [initial.id]);

/** Still open to what the member writes: the server would take no other request beside it. */
const isActive = ({ status, support_chat_id }: PrivateRequestRecord): boolean =>
  status === 'pending' ||
  (status === 'accepted' &&
    useOwnRequestsState
      .getState()
      .chats.some(
        ({ id, support }) => id === support_chat_id && support && !isSupportClosed(support),
      ));

/** The one request that carries an ambiguous first message; none when several could. */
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
    // It may have been written without a connection, when nothing was known of a request that is there.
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

/** Takes over the server's list of the member's requests, and settles what waited for it. */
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
    // Binding one message changes those behind it, so each is read as it stands now.
    const entry = session.entries.find((held) => held.id === id);
    if (!isCurrent(session) || !entry || session.revoked.has(entry.chatId)) continue;
    await settle(session, entry, requests);
  }
}
