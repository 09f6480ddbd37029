/*
 * Sends the member's waiting messages and settles each result. A run reads the stored queue,
 * fetches the server's list, and only then takes entries one by one: a thread's creating message
 * goes to `create`, a later one to `follow`, and errors to `settleFailure`, which may ask for
 * another pass. All steps share the session object, which can be replaced during an await, so they
 * check it again before they apply a result.
 */
import { dateNow } from '@/platform/time';
import { ApiError, isRefusal } from '../api-error';
import { loadPrivateRequestQueue, updatePrivateRequestQueue } from '../db';
import { createPrivateRequest, normalizePrivateRequest, postPrivateRequestMessage } from './calls';
import { invalidatePrivateRequests } from './invalidation';
import { UNCONFIRMED, unconfirmed } from './refusals';
import { hasOpenSupportChat, pendingRequest, replaceRequest } from './requests';
import {
  currentSession,
  dropEntries,
  isCurrent,
  maySend,
  patchEntry,
  type PrivateRequestQueueRecord,
  type PrivateRequestSession,
  publishQueue,
  report,
  useOwnRequestsState,
} from './session';
import { adjust, ALREADY_ACTIVE, bindInitial, takeSnapshot } from './snapshot';
import { giveBack, offer } from './unsent';

/** Refusals after which the member can't write to the group any more. */
const GROUP_IS_CLOSED = [
  'not_member',
  'banned',
  'chat_not_found',
  'private_chat_disabled',
  'member_only',
  'support_cap_required',
  'private_request_unavailable',
];

/** Reads the stored queue once per session; after a failure, the next run tries again. */
export function hydrate(session: PrivateRequestSession): Promise<void> {
  if (session.hydrated) return Promise.resolve();
  // Callers that come during a read share its promise, so two reads can't overwrite each other's
  // entries.
  session.hydrating ??= loadQueue(session).finally(() => {
    session.hydrating = undefined;
  });
  return session.hydrating;
}

async function loadQueue(session: PrivateRequestSession): Promise<void> {
  const stored = await loadPrivateRequestQueue<PrivateRequestQueueRecord>(session.account);
  if (!isCurrent(session)) return;
  // The creating call was started, but its outcome was never stored. The entry becomes unconfirmed
  // instead of being sent again, which could create a second request.
  const entries = stored.map((entry) =>
    entry.attemptedAgainst && !entry.errorCode
      ? { ...entry, status: 'failed' as const, errorCode: UNCONFIRMED }
      : entry,
  );
  // While `access` is still empty, `maySend` is false for every group, so without `verified` the
  // whole stored queue would count as closed.
  const closed = [...new Set(entries.map((entry) => entry.chatId))].filter(
    (chatId) => session.revoked.has(chatId) || (session.verified && !maySend(session, chatId)),
  );
  for (const chatId of closed) await updatePrivateRequestQueue(session.account, [], [], chatId);
  if (!isCurrent(session)) return;
  const open = entries.filter((entry) => !closed.includes(entry.chatId));
  open.forEach(offer);
  // Entries with `keptFor` only wait for a field to take their text, so they must not be sent.
  session.entries = open.filter((entry) => !entry.keptFor);
  session.hydrated = true;
  publishQueue(session);
}

/** Sends waiting messages, one run at a time. `again` adds a pass to a run in progress. */
export function run(again = false): Promise<void> {
  const session = currentSession();
  if (!session) return Promise.resolve();
  // A message added during a run needs no extra pass as long as the loop is still looking for
  // entries, because `nextEntry` reads the queue afresh.
  if (session.running) {
    session.refreshAgain ||= again;
    return session.running;
  }
  session.running = deliverAll(session);
  return session.running;
}

async function deliverAll(session: PrivateRequestSession): Promise<void> {
  // Outlives the single pass: an entry that stays queued after a failure is not tried again until
  // the next run.
  const tried = new Set<string>();
  try {
    await hydrate(session);
    do {
      // Cleared before the fetch, so that a wish for another pass that comes up during this one is
      // kept.
      session.refreshAgain = false;
      if (!isCurrent(session)) return;
      if (!useOwnRequestsState.getState().loaded) useOwnRequestsState.setState({ loading: true });
      // Must precede sending, as it removes messages that have arrived and may attach waiting ones
      // to an open request. If it fails, nothing is sent.
      await takeSnapshot(session);
      for (
        let next = nextEntry(session, tried);
        next && isCurrent(session) && session.verified;
        next = nextEntry(session, tried)
      ) {
        tried.add(next.id);
        await deliver(session, next);
      }
    } while (session.refreshAgain);
  } catch (error) {
    report(session, error);
  } finally {
    // In the same step as the last look at the queue, so that a message added
    // later starts a new run.
    session.running = undefined;
    if (isCurrent(session)) useOwnRequestsState.setState({ loading: false });
  }
}

/** Only the first message of each thread is sent; those behind it wait. */
function nextEntry(
  session: PrivateRequestSession,
  tried: ReadonlySet<string>,
): PrivateRequestQueueRecord | undefined {
  const threads = new Set<string>();
  return session.entries.find((entry) => {
    // Chat `c1` gives "c1\n" before its request exists and "c1\nr7" once the entry belongs to
    // `r7`.
    const thread = `${entry.chatId}\n${entry.requestId ?? ''}`;
    if (threads.has(thread)) return false;
    // Marked before the entry is tested, so a failed first message also holds back those behind
    // it.
    threads.add(thread);
    return (
      entry.status === 'queued' &&
      (entry.initial || entry.requestId !== null) &&
      !entry.attemptedAgainst &&
      !tried.has(entry.id) &&
      !session.cancelling.has(entry.chatId) &&
      maySend(session, entry.chatId)
    );
  });
}

const isHeld = (session: PrivateRequestSession, id: string) =>
  session.entries.some((entry) => entry.id === id);

const isEligible = (session: PrivateRequestSession, entry: PrivateRequestQueueRecord) =>
  isCurrent(session) &&
  !session.revoked.has(entry.chatId) &&
  !session.cancelling.has(entry.chatId) &&
  maySend(session, entry.chatId) &&
  isHeld(session, entry.id);

/**
 * For use after a call has gone out: unlike in `isEligible`, a withdrawal in progress doesn't stop
 * the result from being settled.
 */
const isOver = (session: PrivateRequestSession, entry: PrivateRequestQueueRecord) =>
  !isCurrent(session) || session.revoked.has(entry.chatId);

async function deliver(
  session: PrivateRequestSession,
  entry: PrivateRequestQueueRecord,
): Promise<void> {
  if (!isEligible(session, entry)) return;
  // Only the published copy gets the status `sending`; the stored entry keeps its own.
  session.sending = entry.id;
  publishQueue(session);
  try {
    if (entry.initial) await create(session, entry);
    else if (entry.requestId && !session.decided.has(entry.requestId)) {
      await follow(session, entry, entry.requestId);
    }
  } catch (error) {
    if (!isOver(session, entry)) await settleFailure(session, entry, error);
  } finally {
    session.sending = null;
    publishQueue(session);
  }
}

async function create(
  session: PrivateRequestSession,
  entry: PrivateRequestQueueRecord,
): Promise<void> {
  const { id, chatId, text } = entry;
  // `attemptedAgainst` is not set yet, so `settleFailure` won't take this for a call that may have
  // created a request.
  if (pendingRequest(session, chatId) || hasOpenSupportChat(chatId)) {
    throw new ApiError(409, ALREADY_ACTIVE);
  }
  const known = useOwnRequestsState
    .getState()
    .requests.filter((request) => request.parent_chat_id === chatId);
  // Stored before the call, so that a restart can't hide the attempt. If `r1` was known and the
  // list later shows `r1` and `r3`, only `r3` can be the new request.
  await patchEntry(session, id, { attemptedAgainst: known.map((request) => request.id) });
  // The entry may have been withdrawn during the write. Nothing was sent, so the mark is taken
  // back.
  if (!isEligible(session, entry)) {
    await patchEntry(session, id, { attemptedAgainst: undefined });
    return;
  }
  const answer = await createPrivateRequest(chatId, text);
  // Without an id it's unclear whether the request was created, so the entry must not simply be
  // sent again.
  if (!answer?.request?.id) throw unconfirmed();
  if (isOver(session, entry) || !isHeld(session, id)) return;
  // The answer is spread last, so its fields replace these defaults.
  const sent = normalizePrivateRequest({
    student_id: session.account,
    parent_chat_id: chatId,
    parent_title: '',
    status: 'pending',
    held: false,
    note: text,
    created_at: dateNow(),
    ...answer.request,
  });
  // A decision may have arrived before this answer; then the messages behind the first aren't
  // queued for the request.
  const request = adjust(session, sent);
  replaceRequest(request);
  await bindInitial(session, entry, request);
  invalidatePrivateRequests(chatId);
}

async function follow(
  session: PrivateRequestSession,
  entry: PrivateRequestQueueRecord,
  requestId: string,
): Promise<void> {
  const answer = await postPrivateRequestMessage(entry.chatId, requestId, entry.id, entry.text);
  const message = answer?.message;
  // Without the matching id there is no proof of arrival, so the entry must not be dropped.
  if (message?.id !== entry.id) throw new ApiError(0, 'offline');
  if (isOver(session, entry)) return;
  const request = pendingRequest(session, entry.chatId, requestId);
  if (request) {
    // A refreshed list may already hold this message, so its old copy is removed first.
    const others = request.messages.filter(({ id }) => id !== message.id);
    replaceRequest({
      ...request,
      messages: [...others, message].sort((a, b) => a.position - b.position),
    });
  }
  await dropEntries(session, ({ id }) => id === entry.id);
  invalidatePrivateRequests(entry.chatId);
}

async function settleFailure(
  session: PrivateRequestSession,
  { id, chatId }: PrivateRequestQueueRecord,
  error: unknown,
): Promise<void> {
  const code = error instanceof ApiError ? error.code : undefined;
  const passes = !isRefusal(error);
  // Looked up again because `patchEntry` replaces the entry with a new object; the one passed in
  // lacks the mark.
  const mayExist = session.entries.some((entry) => entry.id === id && entry.attemptedAgainst);
  if (code && GROUP_IS_CLOSED.includes(code)) {
    const { failureByChat } = useOwnRequestsState.getState();
    useOwnRequestsState.setState({ failureByChat: { ...failureByChat, [chatId]: code }, error });
    // Collected first, since `dropEntries` takes them out of the session.
    const waiting = session.entries.filter((entry) => entry.chatId === chatId);
    await dropEntries(session, (entry) => entry.chatId === chatId);
    if (isCurrent(session)) giveBack(chatId, waiting);
  } else if (mayExist && (passes || code === UNCONFIRMED)) {
    session.refreshAgain = true;
    await patchEntry(session, id, { status: 'failed', errorCode: UNCONFIRMED });
  } else if (mayExist && code === ALREADY_ACTIVE) {
    // Browsers and phones repeat a call when the connection breaks, so the active request
    // may be this very one.
    session.refreshAgain = true;
    // The next pass decides: a matching request takes the entry over, otherwise this code makes
    // `settle` mark it as failed.
    await patchEntry(session, id, { errorCode: ALREADY_ACTIVE });
  } else if (passes) {
    session.refreshAgain = true;
    report(session, error);
  } else {
    session.refreshAgain ||= code === 'private_request_inactive' || code === ALREADY_ACTIVE;
    // Refused, so this call created no request; without the mark the entry no longer counts as
    // unconfirmed.
    await patchEntry(session, id, {
      status: 'failed',
      errorCode: code,
      attemptedAgainst: undefined,
    });
  }
}
