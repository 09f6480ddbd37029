import { askBeforeClosing } from '@/platform/page';
import { dateNow } from '@/platform/time';
import { ApiError } from '../api-error';
import { addPrivateRequestQueue, updatePrivateRequestQueue } from '../db';
import { hydrate, run } from './delivery';
import { inactive, unavailable, UNCONFIRMED } from './refusals';
import { hasOpenSupportChat, pendingRequest } from './requests';
import { PRIVATE_REQUEST_MESSAGE_LIMIT, PRIVATE_REQUEST_TEXT_LIMIT } from './rules';
import {
  changeEntries,
  currentSession,
  isCurrent,
  maySend,
  patchEntry,
  type PrivateRequestQueueRecord,
  type PrivateRequestSession,
  publishQueue,
  useOwnRequestsState,
} from './session';
import { giveBack } from './unsent';

let counter = 0;

/** The server stores a follow-up message under this id, so that it recognises a repeat. */
function newId(createdAt: number): string {
  const id = `rq_${createdAt.toString(36)}_${counter.toString(36)}_${Math.random().toString(36).slice(2, 12)}`;
  counter += 1;
  return id;
}

/** Messages that a full disk couldn't store: sent from memory, lost if the page closes before. */
const unstored = new Set<string>();

function askWhileUnstored(id: string): void {
  if (unstored.size === 0) {
    askBeforeClosing(() => !!currentSession()?.entries.some((entry) => unstored.has(entry.id)));
  }
  unstored.add(id);
}

/** Resolves once the message is stored, if the disk has room. It is sent as soon as possible. */
export async function enqueue(
  chatId: string,
  text: string,
  requestId?: string | null,
): Promise<void> {
  const trimmed = typeof text === 'string' ? text.trim() : '';
  if (!trimmed) throw new ApiError(400, 'empty');
  if (trimmed.length > PRIVATE_REQUEST_TEXT_LIMIT) {
    throw new ApiError(400, 'request_text_too_long');
  }
  const session = currentSession();
  if (!session || !maySend(session, chatId)) throw unavailable();
  await hydrate(session);
  await session.changeInOrder(() => add(session, chatId, trimmed, requestId));
  void run();
}

async function add(
  session: PrivateRequestSession,
  chatId: string,
  text: string,
  requestId?: string | null,
): Promise<void> {
  const isClosed = () => !isCurrent(session) || session.revoked.has(chatId);
  if (isClosed() || session.cancelling.has(chatId) || !maySend(session, chatId)) {
    throw unavailable();
  }
  const pending = pendingRequest(session, chatId, requestId);
  if (requestId && !pending) throw inactive();
  const thread = session.entries.filter(
    (entry) => entry.chatId === chatId && (!entry.requestId || entry.requestId === pending?.id),
  );
  const sent = pending?.messages ?? [];
  const waiting = thread.filter((entry) => !sent.some((message) => message.id === entry.id));
  if (sent.length + waiting.length >= PRIVATE_REQUEST_MESSAGE_LIMIT) {
    throw new ApiError(409, 'private_request_message_limit');
  }
  if (!pending && hasOpenSupportChat(chatId)) throw new ApiError(409, 'private_request_active');

  const createdAt = Math.max(dateNow(), (waiting.at(-1)?.createdAt ?? 0) + 1);
  const entry: PrivateRequestQueueRecord = {
    id: newId(createdAt),
    chatId,
    requestId: pending?.id ?? null,
    text,
    createdAt,
    status: 'queued',
    initial: !pending && thread.length === 0,
  };
  await addPrivateRequestQueue(session.account, entry).catch(() => askWhileUnstored(entry.id));
  if (isClosed()) throw unavailable();
  // The team may have decided meanwhile: the field keeps the text, which moves to the private chat.
  if (entry.requestId && !pendingRequest(session, chatId, entry.requestId)) {
    await updatePrivateRequestQueue(session.account, [], [entry.id]);
    throw inactive();
  }
  const { [chatId]: _old, ...failureByChat } = useOwnRequestsState.getState().failureByChat;
  useOwnRequestsState.setState({ failureByChat });
  session.entries = [...session.entries, entry];
  publishQueue(session);
}

/** The session and the entry, unless the entry is being sent or withdrawn. */
function restingEntry(entryId: string) {
  const session = currentSession();
  const entry = session?.entries.find(({ id }) => id === entryId);
  if (!session || !entry) return undefined;
  if (session.sending === entryId || session.cancelling.has(entry.chatId)) return undefined;
  return { session, entry };
}

/** Sends a failed message again. A first message that may have arrived is only searched for. */
export async function retry(entryId: string): Promise<void> {
  const resting = restingEntry(entryId);
  if (!resting) return;
  const { session, entry } = resting;
  if (!entry.attemptedAgainst) {
    await patchEntry(session, entryId, { status: 'queued', errorCode: undefined });
  }
  await run(true);
}

/**
 * Discards a message. With a first one, those behind it go too, and their texts return to the
 * field. So does the text of an unconfirmed first message: it can't be resent, only written again.
 */
export async function discard(entryId: string): Promise<void> {
  const resting = restingEntry(entryId);
  if (!resting) return;
  const { session, entry } = resting;
  session.cancelling.add(entry.chatId);
  let gone: readonly PrivateRequestQueueRecord[] = [];
  try {
    await changeEntries(session, (entries) => {
      gone = entries.filter((other) =>
        entry.initial ? other.chatId === entry.chatId && !other.requestId : other.id === entry.id,
      );
      return { dropped: gone.map(({ id }) => id) };
    });
  } finally {
    session.cancelling.delete(entry.chatId);
  }
  const isWanted = ({ id }: PrivateRequestQueueRecord) =>
    id !== entryId || entry.errorCode === UNCONFIRMED;
  if (isCurrent(session)) giveBack(entry.chatId, gone.filter(isWanted));
  void run();
}
