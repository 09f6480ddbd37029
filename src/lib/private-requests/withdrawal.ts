/*
 * Calls off what a member has asked of a group. A request that exists is withdrawn on the server
 * first and then decided locally as cancelled, while messages that never created one are just
 * dropped from the queue. For the whole run the chat stays in `session.cancelling`, which keeps
 * messages from being added, retried or discarded there. The session and `revoked` are looked at
 * again after hydrating, after a delivery run and after the server's answer, since either may have
 * changed during the wait.
 */
import { dateNow } from '@/platform/time';
import { decide } from './access';
import { withdrawPrivateRequest } from './calls';
import { hydrate, run } from './delivery';
import { invalidatePrivateRequests } from './invalidation';
import { inactive, unavailable, unconfirmed } from './refusals';
import { pendingRequest } from './requests';
import { currentSession, dropEntries, isCurrent, type PrivateRequestSession } from './session';

/** Withdraws a request, or drops the messages that would have created one. */
export async function cancel(chatId: string, requestId?: string | null): Promise<void> {
  const session = currentSession();
  if (!session || session.revoked.has(chatId) || session.cancelling.has(chatId)) {
    throw unavailable();
  }
  session.cancelling.add(chatId);
  try {
    await withdraw(session, chatId, requestId);
  } catch (error) {
    if (isCurrent(session)) void run(true); // the screen then shows the server's view
    throw error;
  } finally {
    session.cancelling.delete(chatId);
  }
}

async function withdraw(
  session: PrivateRequestSession,
  chatId: string,
  requestId?: string | null,
): Promise<void> {
  // A function rather than a value, because it has to be asked anew after a wait.
  const isOver = () => !isCurrent(session) || session.revoked.has(chatId);
  await hydrate(session);
  if (isOver()) throw unavailable();

  let id = requestId;
  if (!id) {
    id = await unsentRequest(session, chatId, isOver);
    if (!id) return;
  }
  const pending = pendingRequest(session, chatId, id);
  if (!pending) throw inactive();
  const answer = await withdrawPrivateRequest(chatId, pending.id);
  if (answer?.status !== 'cancelled') throw unconfirmed();
  // The server has already withdrawn the request, so an ended session is no failure here; only the
  // local records are left alone.
  if (isOver()) return;
  await decide(session, chatId, pending.id, { status: 'cancelled', at: dateNow() });
  invalidatePrivateRequests(chatId);
}

/** Drops messages that haven't created a request. If they have after all, returns its id. */
async function unsentRequest(
  session: PrivateRequestSession,
  chatId: string,
  isOver: () => boolean,
): Promise<string | null> {
  const firstMessage = () =>
    session.entries.find((entry) => entry.chatId === chatId && entry.initial);
  const dropUnsent = () =>
    dropEntries(session, (entry) => entry.chatId === chatId && !entry.requestId);

  const first = firstMessage();
  // A first message that was neither tried nor is being sent can't have created a request, so
  // dropping is enough. Otherwise it may have, and the server's list must tell.
  if (!first || (!first.attemptedAgainst && session.sending !== first.id)) {
    await dropUnsent();
    return null;
  }
  await run(true); // lets a running delivery finish and fetches the server's list
  if (isOver()) throw unavailable();
  const still = firstMessage();
  // Tried, yet still queued after the run: whether a request exists stays unknown, so nothing is
  // dropped.
  if (still?.attemptedAgainst) throw unconfirmed();
  if (still) {
    await dropUnsent();
    return null;
  }
  // The first message left the queue during the run, so its request is looked for among the
  // pending ones, without an id to go by.
  const pending = pendingRequest(session, chatId);
  if (!pending) throw inactive();
  return pending.id;
}
