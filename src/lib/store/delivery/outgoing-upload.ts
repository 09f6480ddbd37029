/*
 * Uploads the file of an outgoing message, then a small picture for it, and returns media that
 * holds the server's keys. The file goes first because the thumbnail names its key as `parent`. A
 * failed file upload rejects the whole call, while a failed thumbnail only leaves `tkey` out.
 * `isWanted` is asked again before each thumbnail step, as the answer can change during the
 * uploads.
 */
import { badAnswer } from '../../api-error';
import { uploadFile } from '../../media';
import { isPrivateMessage } from '../../private-messages';
import type { MessageMediaRecord, MessageRecord, UploadedFileAnswer } from '../../records';
import { posterOf } from './outgoing-files';

/**
 * Applies only without a `local_mime`; kinds missing here fall back to `video/mp4`.
 */
const MIME: Partial<Record<MessageRecord['kind'], string>> = {
  image: 'image/jpeg',
  voice: 'audio/mp4',
};

async function send(
  file: string,
  parameters: Record<string, string>,
  mime: string,
  signal: AbortSignal,
) {
  const stored = await uploadFile<UploadedFileAnswer | null>(file, parameters, mime, { signal });
  // A proxy answered, not the server.
  if (typeof stored?.key !== 'string') throw badAnswer();
  return stored;
}

/**
 * Uploads a message's file and thumbnail, and returns the message's media. If the thumbnail fails,
 * the message goes without it. The server recognises a repeated upload by `upload_id`.
 */
export async function uploadMedia(
  chatId: string,
  message: MessageRecord,
  isWanted: () => boolean,
  signal: AbortSignal,
): Promise<MessageMediaRecord> {
  const { id, kind, local_uri = '', local_thumb, local_mime } = message;
  const media = message.media ?? {};
  const place = { chat: chatId, ...(isPrivateMessage(message) && { private: '1' }) };
  const { key, size } = await send(
    local_uri,
    {
      kind,
      ...place,
      upload_id: `${id}:body`,
      ...(kind === 'file' && media.name && { name: media.name }),
    },
    local_mime || MIME[kind] || 'video/mp4',
    signal,
  );

  const sendThumbnail = (file: string) =>
    send(
      file,
      { kind: 'image', ...place, upload_id: `${id}:thumb`, thumb: '1', parent: key },
      'image/jpeg',
      signal,
    );
  let thumbnail: UploadedFileAnswer | undefined;
  if (kind === 'image' && local_thumb && isWanted()) {
    // A rejection caused by `signal` ends here too, so the call still resolves with the file's
    // key.
    thumbnail = await sendThumbnail(local_thumb).catch(() => undefined);
  } else if (kind === 'video' && !media.tkey && isWanted()) {
    const poster = await posterOf(message);
    if (poster && isWanted()) thumbnail = await sendThumbnail(poster).catch(() => undefined);
  }
  // The new `key` replaces the one in `media`; an earlier `tkey` stays if no thumbnail was sent.
  return { ...media, key, size, ...(thumbnail && { tkey: thumbnail.key }) };
}
