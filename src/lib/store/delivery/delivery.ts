import { cacheFolder, fileSize } from '@/platform/files';
import { getToken } from '../../api';
import { ApiError, isRefusal } from '../../api-error';
import { outboxAdd, outboxGet, outboxRemove, outboxWaiting } from '../../db';
import { errText, hasOwnText } from '../../error-texts';
import { deleteCopies } from '../../outgoing-copies';
import { hasPrivateVisibility, isPrivateMessage, isProtectedChat } from '../../private-messages';
import type { MessageRecord, OutboxEntryRecord } from '../../records';
import { toast } from '../../toast';
import { forgetDeniedChat, patchChat } from '../chats/chats';
import { stampChange } from '../live/live-stamps';
import { atSignOut, sessionMap } from '../session/session-memory';
import { publish, state } from '../state';
import { logStorageFailure } from '../storage-failure';
import { holdUpLine, isInLine, leaveLine, type Place, takePlace, turnAt } from './delivery-line';
import { discards } from './kept-discards';
import { changeUnsent, shownMessage } from './local-message';
import {
  beforePreparing,
  forgetPreparation,
  isAsPicked,
  LONGEST_READING_MS,
  leavesNoFiles,
  posterOf,
  preparedPicture,
  releaseOutgoing,
  removeCacheFiles,
  withKeptFiles,
} from './outgoing-files';
import { uploadMedia } from './outgoing-upload';
import { postMessage } from './posting';
import { isTakenBack } from './refused-texts';
import { sentAhead } from './sent-ahead';
import { acceptOutgoing, settleOutgoing } from './settle';
import { checkSlowMode, pauseSending, secondsOfSlowMode } from './slow-mode';

/** One attempt to send a message. */
interface Delivery {
  readonly chatId: string;
  readonly token: string | null;
  readonly place: Place;
  /** The message as the outbox holds it, or is about to. */
  entry: OutboxEntryRecord;
  /** An automatic retry, after a failure that the user has seen. */
  readonly isRepeated: boolean;
  /** Aborted when the message is discarded or purged. */
  readonly interest: AbortController;
  done: Promise<void>;
}

const deliveries = new Map<string, Delivery>();

/** Messages being discarded; they are no longer sent. */
export const discarding = new Set<string>();

export const isDelivering = (id: string): boolean => deliveries.has(id);

export function dropDeliveries(
  chatId: string | undefined,
  test: (entry: OutboxEntryRecord) => boolean,
): void {
  for (const delivery of deliveries.values()) {
    if ((chatId ?? delivery.chatId) === delivery.chatId && test(delivery.entry)) {
      delivery.interest.abort();
    }
  }
}

/**
 * Sends a message after its chat's earlier waiting ones. Resolves once it is accepted or no longer
 * wanted. When it rejects, the failure has already been handled.
 */
export function deliver(chatId: string, message: MessageRecord): Promise<void> {
  if (discarding.has(message.id)) return Promise.resolve();
  return deliveries.get(message.id)?.done ?? postQueuedMessage(chatId, message);
}

const needsUpload = ({ local_uri, media }: MessageRecord) => !!local_uri && !media?.key;

/** Retries the chat's earlier failed messages too: messages must arrive in the order written. */
function retryEarlier({ chatId, entry }: Delivery): void {
  for (const earlier of outboxWaiting(chatId)) {
    if (earlier.created_at < entry.created_at) deliver(chatId, earlier).catch(() => undefined);
  }
}

/** For `deliver`, which starts no second attempt for the same message. */
export function postQueuedMessage(chatId: string, message: MessageRecord): Promise<void> {
  const delivery: Delivery = {
    chatId,
    token: getToken(),
    place: takePlace(chatId, message.created_at, {
      hasFile: !!message.local_uri,
      hasWaited: !!outboxGet(message.id),
    }),
    entry: { ...message, ...(isPrivateMessage(message) && { private: true }), chat_id: chatId },
    isRepeated: shownMessage(chatId, message.id)?.status === 'failed',
    interest: new AbortController(),
    done: Promise.resolve(),
  };
  deliveries.set(message.id, delivery);
  const { place } = delivery;
  const stepAside = setTimeout(() => {
    if (place.state === 'coming') leaveLine(place); // it queues again when it is ready
  }, LONGEST_READING_MS);
  delivery.done = run(delivery).finally(() => {
    clearTimeout(stepAside);
    deliveries.delete(message.id);
    forgetPreparation(message.id);
    leaveLine(place);
  });
  return delivery.done;
}

function isWanted({ chatId, token, entry, interest }: Delivery): boolean {
  const { chats, me } = state();
  const isSameSession = token !== null && getToken() === token;
  return (
    isSameSession && !interest.signal.aborted && hasPrivateVisibility(chats[chatId], entry, me?.id)
  );
}

const UNWANTED = new Error('unwanted');

/** Call it after every `await`. */
function checkWanted(delivery: Delivery): void {
  if (!isWanted(delivery)) throw UNWANTED;
}

/** The server's copy, if it is already shown: the answer to an earlier attempt was lost. */
function acceptedCopy({ chatId, entry: { id } }: Delivery): MessageRecord | undefined {
  const shown = shownMessage(chatId, id);
  return sentAhead(chatId, id) ?? (shown?.seq === null ? undefined : shown);
}

async function run(delivery: Delivery): Promise<void> {
  const { chatId, isRepeated } = delivery;
  try {
    checkWanted(delivery);
    if (isRepeated) changeUnsent(chatId, delivery.entry.id, { status: 'pending' });
    await beforePreparing(store(delivery, delivery.entry));
    const accepted = acceptedCopy(delivery) ?? (await send(delivery));
    if (getToken() !== delivery.token || discards.get(accepted.id)) return;
    acceptOutgoing(chatId, delivery.entry, accepted);
  } catch (error) {
    const { entry } = delivery;
    if (!isWanted(delivery)) {
      if (!outboxGet(entry.id)) releaseOutgoing(entry, chatId);
      return;
    }
    const accepted = acceptedCopy(delivery);
    if (accepted) return acceptOutgoing(chatId, entry, accepted);
    if (isForGood(error)) refuse(delivery, error);
    else postpone(delivery, error);
    throw error;
  }
}

/** Temporary refusals: timeout, conflict, lock, too many requests. */
const PASSING = [408, 409, 423, 429];

/**
 * Whether a retry is pointless. An error with a text of its own is final whatever its status,
 * except slow mode, which says when it ends.
 */
const isForGood = (error: unknown): error is ApiError =>
  isRefusal(error) &&
  secondsOfSlowMode(error) === undefined &&
  (hasOwnText(error) || !PASSING.includes(error.status));

/** The system may have deleted the file if the app was closed before copying it. */
async function checkFile(entry: OutboxEntryRecord): Promise<void> {
  const isThere = !needsUpload(entry) || (await fileSize(entry.local_uri!)) > 0;
  if (!isThere) throw new ApiError(410, 'media_gone');
}

async function send(delivery: Delivery): Promise<MessageRecord> {
  const { place, entry } = delivery;
  await checkFile(entry);
  if (entry.kind === 'video' && entry.local_uri) void showPoster(delivery);
  if (isAsPicked(entry)) await preparePicture(delivery);
  if (delivery.entry.local_uri) {
    retryEarlier(delivery);
    await turnAt('upload', place);
    checkWanted(delivery);
    if (needsUpload(delivery.entry)) await upload(delivery);
  }
  retryEarlier(delivery);
  await turnAt('post', place);
  checkWanted(delivery);
  checkSlowMode(delivery.chatId);
  return post(delivery);
}

/**
 * Stores the message on disk, then its files, which may take a while. After that, closing the app
 * loses nothing. Returns false if the disk is full.
 */
async function store(delivery: Delivery, next: OutboxEntryRecord): Promise<boolean> {
  const { chatId } = delivery;
  const { id, local_uri, local_thumb } = next;
  if (!outboxGet(id)) await outboxAdd(next);
  delivery.entry = local_uri ? await withKeptFiles(next) : next;
  checkWanted(delivery);
  const { entry } = delivery;
  const isStored = await outboxAdd(entry);
  checkWanted(delivery);

  const isMoved = entry.local_uri !== local_uri && local_uri?.startsWith(cacheFolder());
  if (isMoved && leavesNoFiles(entry, chatId)) {
    changeUnsent(chatId, id, { local_uri: entry.local_uri, local_thumb: entry.local_thumb });
    removeCacheFiles([local_uri, local_thumb]);
  }
  return isStored;
}

async function preparePicture(delivery: Delivery): Promise<void> {
  const { chatId, entry, place } = delivery;
  const prepared = await preparedPicture(entry).catch((error: unknown) => {
    leaveLine(place); // a retry won't help, so later messages needn't wait
    throw error;
  });
  const picked = shownMessage(chatId, entry.id)?.local_uri;
  if (!isWanted(delivery)) removeCacheFiles([picked, prepared.local_uri, prepared.local_thumb]);
  checkWanted(delivery);
  changeUnsent(chatId, entry.id, prepared);
  const isStored = await store(delivery, { ...entry, ...prepared });
  if (!isStored) return; // after a restart, the picked file is still needed
  deleteCopies(entry.local_uri);
  if (picked !== prepared.local_uri) removeCacheFiles([picked]);
}

async function showPoster(delivery: Delivery): Promise<void> {
  const { chatId, entry } = delivery;
  const local_thumb = await posterOf(entry);
  if (local_thumb && isWanted(delivery)) changeUnsent(chatId, entry.id, { local_thumb });
}

async function upload(delivery: Delivery): Promise<void> {
  const { chatId, entry, interest } = delivery;
  const media = await uploadMedia(chatId, entry, () => isWanted(delivery), interest.signal);
  checkWanted(delivery);
  await store(delivery, { ...delivery.entry, media });
}

function post({ chatId, entry }: Delivery): Promise<MessageRecord> {
  const { id, kind, text, media, reply_to, private_thread, ask_bot, ents } = entry;
  const isPrivate = isPrivateMessage(entry);
  const asksBot = ask_bot && !isPrivate && !isProtectedChat(state().chats[chatId], chatId);
  return postMessage(chatId, {
    id,
    kind,
    text,
    media,
    reply_to,
    ...(isPrivate && { private: true, private_thread }),
    ...(asksBot && { ask_bot: true }),
    ...(ents?.length && { ents }),
  });
}

/**
 * Returns the refused text to the chat's field. If it can't, the message stays as failed, so that
 * the user can copy it.
 */
function refuse({ chatId, entry }: Delivery, error: ApiError): void {
  const { id } = entry;
  toast(errText(error), 'err');
  forgetDeniedChat(chatId, error); // may also delete the chat's waiting messages
  const chat = state().chats[chatId];
  if (!chat?.role || isTakenBack(chatId, entry)) {
    outboxRemove(id).catch(logStorageFailure);
    releaseOutgoing(entry, chatId);
    settleOutgoing(chatId, id);
  } else {
    const refused = { status: 'failed', refusal: error.code } as const;
    changeUnsent(chatId, id, refused);
    outboxAdd({ ...entry, ...refused }).catch(logStorageFailure);
  }
  const { support } = chat ?? {};
  if (error.code === 'support_closed' && support) {
    stampChange(chatId, 'support');
    patchChat(chatId, { support: { ...support, status: 'closed' }, can_post: false });
  }
}

function sendWaiting(chatId: string): void {
  for (const entry of outboxWaiting(chatId)) deliver(chatId, entry).catch(() => undefined);
}

/** An overloaded server, or a proxy that can't reach it. */
const BUSY = [429, 502, 503, 504];

/** Whether the server failed at this message. Other errors would affect the next message too. */
const isItsOwn = (error: unknown): boolean =>
  error instanceof ApiError &&
  !BUSY.includes(error.status) &&
  (error.status >= 500 || isRefusal(error));

const SOON_MS = 10_000;
const retries = new Map<string, ReturnType<typeof setTimeout>>();
atSignOut(() => {
  for (const timer of retries.values()) clearTimeout(timer);
  retries.clear();
});

/** Retries soon: many messages may wait for this one, and the next sync may be far off. */
function trySoon(chatId: string): void {
  clearTimeout(retries.get(chatId));
  retries.set(
    chatId,
    setTimeout(() => sendWaiting(chatId), SOON_MS),
  );
}

/** How often each message has held up the others while the app was online. */
const setbacks = sessionMap<string, number>();

/** After so many failures of one message, the others pass it. */
const PATIENCE = 3;

/**
 * Keeps the message in the outbox for a later retry, and lets the next one go. Only after a
 * connection failure do all wait: otherwise a short text could arrive before the earlier photo.
 */
function postpone({ chatId, entry: { id }, place }: Delivery, error: unknown): void {
  const seconds = secondsOfSlowMode(error);
  if (seconds !== undefined) {
    changeUnsent(chatId, id, { status: 'pending' });
    holdUpLine(place, error);
    pauseSending(chatId, seconds, () => sendWaiting(chatId));
    return;
  }
  const isOffline = error instanceof ApiError && error.status === 0;
  const wasOnline = state().online;
  if (isOffline && wasOnline) publish({ online: false });
  changeUnsent(chatId, id, { status: 'failed' });
  if (!isInLine(place) || isItsOwn(error)) return;
  const times = (setbacks.get(id) ?? 0) + (wasOnline ? 1 : 0);
  setbacks.set(id, times);
  if (times >= PATIENCE) return;
  if (state().online) trySoon(chatId); // when offline, the next sync retries
  holdUpLine(place, error instanceof ApiError ? error : new ApiError(0, 'offline'));
}
