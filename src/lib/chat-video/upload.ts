import { deleteFile, type OpenFile, openFile } from '@/platform/files';
import { getToken, path } from '../api';
import { ApiError, isRefusal } from '../api-error';
import { ask } from '../ask';
import { sendBytes } from '../media';
import type { ChatVideoUploadRecord, MessageMediaRecord } from '../records';
import { withRetries } from '../retries';
import { synced } from '../store/events';
import { sessionSet } from '../store/session/session-memory';

/** The types that the server accepts as large videos. */
export type ChatVideoMime = 'video/mp4' | 'video/quicktime' | 'video/webm';

const MIMES: Record<string, ChatVideoMime> = {
  mp4: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
};

/** The file's video type, by MIME type or name; undefined if the chat doesn't accept it. */
export function chatVideoMime(type?: string | null, name?: string): ChatVideoMime | undefined {
  const known = Object.values(MIMES).find((mime) => mime === type);
  return known ?? MIMES[/\.(mp4|mov|webm)$/i.exec(name ?? '')?.[1]?.toLowerCase() ?? ''];
}

/** The id of an upload and of its message. It stays the same when the upload is resumed. */
export const newVideoUploadId = (): string =>
  'cv_' +
  Array.from({ length: 4 }, () =>
    Math.floor(Math.random() * 2 ** 32)
      .toString(16)
      .padStart(8, '0'),
  ).join('');

export interface ChatVideoSource {
  uri: string;
  size: number;
  mime: ChatVideoMime;
  name?: string;
  /** 0 if unknown; the same for height and duration. */
  w: number;
  h: number;
  /** Whole seconds. */
  duration: number;
}

export interface ChatVideoUpload {
  id: string;
  chatId: string;
  source: ChatVideoSource;
  isPrivate: boolean;
}

export interface UploadWatch {
  signal: AbortSignal;
  /** Called with the uploaded part of the file, from 0 to 1. */
  onProgress: (part: number) => void;
  /** Everything is uploaded, and the server is joining the parts. */
  onFinishing: () => void;
}

type UnfinishedUpload = Extract<ChatVideoUploadRecord, { state: 'uploading' }>;

/** A response that is no object comes from a captive portal or the like: counts as offline. */
function readUpload(answer: unknown): ChatVideoUploadRecord {
  if (typeof answer !== 'object' || answer === null) throw new ApiError(0, 'offline');
  return answer as ChatVideoUploadRecord;
}

/** The file can't be read any more, or has changed since it was picked. */
const unreadable = () => new ApiError(400, 'bad_part_size');

/** Whether a retry won't help. "upload_completing": the server is still joining the parts. */
export const isUploadRefused = (error: unknown): boolean =>
  isRefusal(error) && error.code !== 'upload_completing';

/**
 * Uploads a large video in parts, and returns the media for its message. Parts that the server has
 * from an earlier attempt aren't sent again.
 */
export async function uploadChatVideo(
  { id, chatId, source, isPrivate }: ChatVideoUpload,
  { signal, onProgress, onFinishing }: UploadWatch,
): Promise<MessageMediaRecord> {
  const token = getToken();
  const checkWanted = () => {
    if (signal.aborted || token === null || getToken() !== token) {
      throw new ApiError(0, 'cancelled');
    }
  };

  const repeatedly = <Answer>(call: () => Promise<Answer>) =>
    withRetries(call, { most: 4, pauseMs: 1_200, checkWanted, isFinal: isUploadRefused, signal });

  async function sendParts(
    file: OpenFile,
    { uploaded_parts: held, part_size: partSize, parts }: UnfinishedUpload,
  ): Promise<void> {
    const { size } = source;
    const lengthOf = (n: number) => Math.min(partSize, size - (n - 1) * partSize);
    let done = held.reduce((sum, n) => sum + lengthOf(n), 0);
    onProgress(done / size);
    for (let n = 1; n <= parts; n += 1) {
      if (held.includes(n)) continue;
      checkWanted();
      const length = lengthOf(n);
      const part = await file.cut((n - 1) * partSize, length, `${id}_${n}.upload`);
      try {
        checkWanted();
        if (length <= 0 || part.size !== length) throw unreadable();
        const before = done;
        await repeatedly(() =>
          sendBytes(
            'PUT',
            path`/media/uploads/${id}/parts/${n}`,
            part.uri,
            'application/octet-stream',
            {
              signal,
              onProgress: (sent) => {
                if (!signal.aborted) onProgress((before + length * Math.min(1, sent)) / size);
              },
            },
          ),
        );
      } finally {
        await deleteFile(part.uri).catch(() => undefined);
      }
      done += length;
      onProgress(done / size);
    }
  }

  const { uri, size, mime: type, name, w, h, duration } = source;
  const request = { id, chat: chatId, size, type, ...(name && { name }), private: isPrivate };
  let upload = await repeatedly(async () =>
    readUpload(await ask('POST /media/uploads', { body: request })),
  );
  checkWanted();
  if (upload.state === 'uploading') {
    const file = await openFile(uri).catch(() => {
      throw unreadable();
    });
    try {
      await sendParts(file, upload);
    } finally {
      file.close();
    }
  }
  if (upload.state !== 'complete') {
    onFinishing();
    upload = await repeatedly(async () =>
      readUpload(await ask('POST /media/uploads/:id/complete', { id })),
    );
  }
  checkWanted();
  if (!('key' in upload && upload.key && upload.video_state)) {
    throw new ApiError(500, 'upload_failed');
  }
  return { key: upload.key, size: upload.size, video_state: upload.video_state, w, h, duration };
}

/** Cancelled uploads that the server may not know to be cancelled. */
const abandoned = sessionSet<string>();

async function tellAbandoned(id: string): Promise<void> {
  try {
    await ask('DELETE /media/uploads/:id', { id });
  } catch (error) {
    if (!isRefusal(error)) return;
  }
  abandoned.delete(id);
}

/** Has the server delete an upload, as soon as it can be reached. */
export function abandonVideoUpload(id: string): void {
  abandoned.add(id);
  void tellAbandoned(id);
}

synced.on(() => abandoned.forEach((id) => void tellAbandoned(id)));
