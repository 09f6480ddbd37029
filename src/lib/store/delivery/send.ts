/*
 * Turns what the user writes or picks into messages and starts them on their way. Most kinds take
 * one path: a local record is built, shown in the window and handed to `deliver`. Pictures do the
 * same, but their caller also waits for the preparation. GIFs and stickers bypass `deliver`: they
 * wait for their turn in the chat's line, post themselves and settle the result. Scheduled texts
 * go straight to the server and aren't shown from here.
 */
import { getToken } from '../../api';
import { ApiError } from '../../api-error';
import { carryOut } from '../../carry-out';
import {
  hasPrivateVisibility,
  isPrivateMessage,
  isProtectedChat,
  privateReply,
} from '../../private-messages';
import type { MessageMediaRecord, MessageRecord, TextEntityRecord } from '../../records';
import { patchChat } from '../chats/chats';
import { markRead } from '../chats/read-receipts';
import { state } from '../state';
import { logStorageFailure } from '../storage-failure';
import { writeHistoryCache } from '../window/history-cache';
import { showWritten } from '../window/window';
import { deliver } from './delivery';
import { leaveLine, takePlace, turnAt } from './delivery-line';
import { discardPending } from './discard';
import { discards } from './kept-discards';
import { localMessage, shownMessage } from './local-message';
import { preparedPicture } from './outgoing-files';
import { postMessage } from './posting';
import { settleOutgoing } from './settle';

type ReplyTarget = MessageRecord | null | undefined;

/**
 * A target that isn't accepted yet has no `seq`: the reply then shows a preview, but its
 * `reply_to` is null.
 */
const replyFields = (target: ReplyTarget): Pick<MessageRecord, 'reply_to' | 'reply_preview'> => ({
  reply_to: target?.seq ?? null,
  reply_preview: target
    ? {
        name: target.sender.title || target.sender.name,
        text: target.text,
        kind: target.kind,
      }
    : null,
});

const canWrite = (chatId: string): boolean => getToken() !== null && !!state().chats[chatId]?.role;

/** Shows a new message at once and sends it. The window shows whether that fails. */
function showAndDeliver(chatId: string, fields: Partial<MessageRecord>): void {
  const message = localMessage(chatId, fields);
  showWritten(chatId, message);
  deliver(chatId, message).catch(() => undefined);
}

/** Options of every new message. */
interface Sending {
  replyTo?: ReplyTarget;
  /** Visible to the team only. Replies to private messages are private without it. */
  isPrivate?: boolean;
}

/** A file's message may have a caption. */
interface Captioned extends Sending {
  text?: string;
}

const sendingFields = ({ replyTo, isPrivate }: Sending) => ({
  ...privateReply(replyTo, isPrivate),
  ...replyFields(replyTo),
});

export function sendText(
  chatId: string,
  text: string,
  { askBot, ents, ...sending }: Sending & { askBot?: boolean; ents?: TextEntityRecord[] } = {},
): void {
  // Needed before the rest: a reply can be private even without `isPrivate`, and a private text
  // must not get `ask_bot`.
  const fields = sendingFields(sending);
  showAndDeliver(chatId, {
    ...fields,
    text,
    ...(ents?.length && { ents }),
    ...(askBot && !fields.private && { ask_bot: true }),
  });
}

interface LocalMedia extends Captioned {
  kind: MessageRecord['kind'];
  uri: string;
  mime: string;
  media: MessageMediaRecord;
}

/** For local files other than pictures, which `sendImage` prepares for sending. */
export function sendMedia(
  chatId: string,
  { kind, uri, mime, media, text = '', ...sending }: LocalMedia,
): void {
  // `local_mime` also exempts an image from scaling, as `isAsPicked` is false for a message that
  // has one. A `key` given in `media` wins over the default before it.
  showAndDeliver(chatId, {
    ...sendingFields(sending),
    kind,
    text,
    local_uri: uri,
    local_mime: mime,
    media: { key: '', ...media },
  });
}

/** For a video already uploaded. `id` is the upload's, and becomes the message's. */
export function sendUploadedVideo(
  chatId: string,
  { id, media, text = '', ...sending }: Captioned & { id: string; media: MessageMediaRecord },
): void {
  // This `id` replaces the one `localMessage` generated. Only the generated one was passed to
  // `notePostable` there.
  showAndDeliver(chatId, { ...sendingFields(sending), id, kind: 'video', text, media });
}

interface PickedFile extends Captioned {
  uri: string;
  name: string;
  size: number;
  mime: string;
}

export function sendFile(
  chatId: string,
  { uri, name, size, mime, ...captioned }: PickedFile,
): void {
  // The name travels in `media`, where `withKeptFiles` takes the copy's extension from it and
  // `uploadMedia` the name to send.
  sendMedia(chatId, { kind: 'file', uri, mime, media: { name, size, mime }, ...captioned });
}

/** Sends a link to a moment in a lesson. */
export function sendLessonRef(
  chatId: string,
  lessonId: string,
  title: string,
  seconds: number,
  text: string,
): void {
  // The moment is kept in whole seconds: 83.6 becomes 84.
  const media = { key: '', lesson_id: lessonId, t: Math.round(seconds), title };
  showAndDeliver(chatId, { kind: 'lesson', text, media });
}

/** Resolves when the picture is ready for sending. On failure, removes the message and throws. */
export async function sendImage(
  chatId: string,
  { uri, w, h, text = '', ...sending }: Captioned & { uri: string; w: number; h: number },
): Promise<void> {
  if (!canWrite(chatId)) return;
  const message = localMessage(chatId, {
    ...sendingFields(sending),
    kind: 'image',
    text,
    local_uri: uri,
    media: { key: '', w, h },
  });
  const { chats, me } = state();
  // Tested before showing, so that a private message the user may not see never appears in the
  // window.
  if (!hasPrivateVisibility(chats[chatId], message, me?.id)) return;
  showWritten(chatId, message);
  // The catch is attached at once because the promise is awaited only if the preparation fails.
  const delivery = deliver(chatId, message).catch(() => undefined);
  try {
    await preparedPicture(message);
  } catch (error) {
    // The delivery must have ended before its message is discarded, or it would still be working
    // on it.
    await delivery;
    await discardPending(chatId, message);
    throw error;
  }
}

/**
 * Throws before anything is shown or posted. The requests of both callers have no `private` field,
 * so a reply that would have to be private is refused.
 */
function refusePrivacy(chatId: string, replyTo: ReplyTarget): void {
  if (isProtectedChat(state().chats[chatId], chatId) || privateReply(replyTo).private) {
    throw new ApiError(403, 'private_not_allowed');
  }
}

/** GIFs and stickers aren't retried: after a failure the message is removed. */
export async function sendGif(
  chatId: string,
  kind: 'gif' | 'sticker',
  { url, w, h, id: gid }: { url: string; w: number; h: number; id: string },
  replyTo?: ReplyTarget,
): Promise<void> {
  refusePrivacy(chatId, replyTo);
  if (!canWrite(chatId)) return;
  const token = getToken();
  // After a sign-out or a new sign-in the token differs, and a late answer must not change the new
  // session's state.
  const isCurrent = () => getToken() === token;
  const media = { url, w, h, gid };
  const message = localMessage(chatId, {
    kind,
    media: { key: '', ...media },
    ...replyFields(replyTo),
  });
  const { id, reply_to, created_at } = message;
  showWritten(chatId, message);
  const place = takePlace(chatId, created_at);
  try {
    await turnAt('post', place);
    if (!isCurrent() || !shownMessage(chatId, id)) return; // discarded meanwhile
    const accepted = await postMessage(chatId, { id, kind, media, reply_to });
    // Discarded while the call was under way: the noted discard stands, so the accepted message
    // isn't put back into the window.
    if (!isCurrent() || discards.get(id)) return;
    const chat = state().chats[chatId];
    const { seq } = accepted;
    // The history may have been cleared during the call: with `cleared_seq` 40, an answer with
    // `seq` 38 is settled without its message.
    const isCleared = seq !== null && seq <= (chat?.cleared_seq || 0);
    settleOutgoing(chatId, id, isCleared ? undefined : accepted);
    if (!chat?.role || seq === null || isCleared || isPrivateMessage(accepted)) return;
    writeHistoryCache(chatId, [accepted]).catch(logStorageFailure);
    // Marks the message read only if nothing unread lies before it. With `last_read_seq` 41, `seq`
    // 42 is marked, but 44 isn't, as 42 and 43 may be unread.
    if (seq === chat.last_read_seq + 1) markRead(chatId, seq);
    // An answer can come after newer messages: with `last_seq` 50 and `seq` 48, it stays 50.
    patchChat(chatId, { last_seq: Math.max(chat.last_seq, seq) });
  } catch (error) {
    if (shownMessage(chatId, id)?.seq) return; // it arrived, only the answer was lost
    if (isCurrent()) settleOutgoing(chatId, id);
    throw error;
  } finally {
    // Runs on the early returns as well, so the place in the line is given up however the sending
    // ends.
    leaveLine(place);
  }
}

/** The server posts the text later. A repeat with the same `id` doesn't schedule it twice. */
export async function scheduleText(
  chatId: string,
  {
    text,
    sendAt,
    replyTo,
    id,
  }: { text: string; sendAt: number; replyTo?: ReplyTarget; id?: string },
): Promise<unknown> {
  refusePrivacy(chatId, replyTo);
  return carryOut('POST /chats/:id/scheduled', {
    id: chatId,
    body: {
      kind: 'text',
      text,
      send_at: sendAt,
      reply_to: replyTo?.seq ?? null,
      ...(id !== undefined && { id }),
    },
  });
}
