import { deleteFile, type OpenFile, openFile } from '@/platform/files';
import { getToken, path } from '../api';
import { ApiError, isRefusal } from '../api-error';
import { ask } from '../ask';
import { inAttempts } from '../attempts';
import { sendBytes } from '../media';
import type { ChatVideoUploadRecord, MessageMediaRecord } from '../records';
import { synced } from '../store/notices';
import { sessionSet } from '../store/session/session-memory';

/** What the chat takes as a large video. */
export type ChatVideoMime = 'video/mp4' | 'video/quicktime' | 'video/webm';

const MIMES: Record<string, ChatVideoMime> = {
  mp4: 'video/mp4',
  mov: 'video/quicktime',
  webm: 'video/webm',
};

/** The type of a file that the chat takes as a video, told by its type or its name. */
export function chatVideoMime(type?: string | null, name?: string): ChatVideoMime | undefined {
  const known = Object.values(MIMES).find((mime) => mime === type);
  return known ?? MIMES[/\.(mp4|mov|webm)$/i.exec(name ?? '')?.[1]?.toLowerCase() ?? ''];
}

/** Names the upload from its first call on, however often it is resumed, and then the message with the video. */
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
  /** 0 when unknown, like the height and the duration. */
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
  /** Called with the part of the file that the server has, from 0 to 1. */
  onProgress: (part: number) => void;
  /** Everything is sent; the server puts it together. */
  onFinishing: () => void;
}

type UnfinishedUpload = Extract<ChatVideoUploadRecord, { state: 'uploading' }>;

/** An answer that isn't the server's, such as the sign-in page of a hotel's network, is none. */
function readUpload(answer: unknown): ChatVideoUploadRecord {
  if (typeof answer !== 'object' || answer === null) throw new ApiError(0, 'offline');
  return answer as ChatVideoUploadRecord;
}

/** The file can't be read any more, or has changed since it was chosen. */
const unreadable = () => new ApiError(400, 'bad_part_size');

/** Trying again won't help. The server says "upload_completing" while it still puts the parts together. */
export const isUploadRefused = (error: unknown): boolean =>
  isRefusal(error) && error.code !== 'upload_completing';

/**
 * Sends a large video in parts, and gives the media of the message that will show it. What the server has from an
 * earlier attempt isn't sent again.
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
    inAttempts(call, { most: 4, pauseMs: 1_200, checkWanted, isFinal: isUploadRefused, signal });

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

/** Cancelled uploads of which the server may not know that yet. */
const abandoned = sessionSet<string>();

async function tellAbandoned(id: string): Promise<void> {
  try {
    await ask('DELETE /media/uploads/:id', { id });
  } catch (error) {
    if (!isRefusal(error)) return;
  }
  abandoned.delete(id);
}

/** Has the server forget an upload, which it would keep; as soon as it can be reached. */
export function abandonVideoUpload(id: string): void {
  abandoned.add(id);
  void tellAbandoned(id);
}

synced.hear(() => abandoned.forEach((id) => void tellAbandoned(id)));
