import { getToken, path, sessionHeaders } from '@/lib/api';
import { ApiError, isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { carryOut, carryPicture, insist } from '@/lib/carry-out';
import { sendBytes, transferred } from '@/lib/media';
import type { LessonPartAnswer, LessonUploadRecord, LessonVideoRecord } from '@/lib/records';
import { withRetries } from '@/lib/retries';
import { deleteFile, type OpenFile, openFile } from '@/platform/files';
import { loadCourse } from '../progress';

/** A video that was chosen for a lesson. */
export interface PickedLessonVideo {
  uri: string;
  size: number;
  mime: string;
  /** In whole seconds; 0 if unknown. */
  duration: number;
  /** Missing if unknown, like the height. */
  w?: number;
  h?: number;
}

/** Its holder can cancel the upload. */
export interface UploadCancel {
  cancelled: boolean;
  /** The lesson was deleted, and with it the uploaded parts. */
  isDeleted?: boolean;
}

/** The server joins the parts, which may be gigabytes. */
const COMPLETION_MS = 5 * 60_000;

export const isCancelled = (error: unknown): boolean =>
  error instanceof ApiError && error.code === 'cancelled';

async function sendPart(videoId: string, n: number, file: string): Promise<string> {
  const { 'x-app-cap': _, ...headers } = sessionHeaders();
  const answer = await transferred(
    sendBytes<LessonPartAnswer | null>(
      'PUT',
      path`/videos/${videoId}/parts/${n}`,
      file,
      'application/octet-stream',
      { headers },
    ),
  );
  if (!answer?.etag) throw new ApiError(200, 'upload_failed');
  return answer.etag;
}

/** Identifies a lesson of a community. */
export interface LessonPlace {
  chatId: string;
  lessonId: string;
}

/** The lesson's current video on the server. */
async function videoOf({ chatId, lessonId }: LessonPlace): Promise<LessonVideoRecord | null> {
  const { lessons } = await insist(() => loadCourse(chatId));
  return lessons.find(({ id }) => id === lessonId)?.video ?? null;
}

/**
 * A change that a video allows only once is refused when it is repeated, also if the first answer
 * was lost: browsers repeat a call by themselves after a broken connection. So after a refusal, the
 * lesson tells whether it was done.
 */
async function unlessDone(
  work: Promise<unknown>,
  place: LessonPlace,
  isDone: (video: LessonVideoRecord) => boolean,
): Promise<void> {
  try {
    await work;
  } catch (error) {
    const video = isRefusal(error) && (await videoOf(place).catch(() => null));
    if (!video || !isDone(video)) throw error;
  }
}

/** Converts a video again after the conversion has failed. */
export const convertAgain = (place: LessonPlace, id: string): Promise<void> =>
  unlessDone(
    carryOut('POST /videos/:id/retry', { id, body: {} }),
    place,
    (video) => video.id === id && video.status !== 'failed',
  );

/**
 * Sends a lesson's new video in parts, one after another. The server converts it afterwards. A
 * cancelled upload still finishes the current part. Returns the video's id.
 */
export async function uploadLessonVideo(
  place: LessonPlace,
  video: PickedLessonVideo,
  renditions: readonly string[],
  onProgress: (part: number) => void,
  cancel: UploadCancel,
): Promise<string> {
  const session = getToken();
  const checkWanted = () => {
    if (cancel.cancelled || getToken() !== session) throw new ApiError(0, 'cancelled');
  };

  async function sendParts(file: OpenFile, upload: LessonUploadRecord) {
    const { video_id: id, part_size: size, parts: count } = upload;
    const sent: { n: number; etag: string }[] = [];
    for (let n = 1; n <= count; n += 1) {
      checkWanted();
      const part = await file.cut((n - 1) * size, size, `part_${id}_${n}.bin`);
      try {
        const send = () => sendPart(id, n, part.uri);
        const etag = await withRetries(send, { most: 3, pauseMs: 1_500, checkWanted });
        sent.push({ n, etag });
      } finally {
        await deleteFile(part.uri).catch(() => undefined);
      }
      onProgress(n / count);
    }
    return sent;
  }

  const { uri, size, mime: type, duration } = video;
  const upload = await carryOut('POST /lessons/:id/upload', {
    id: place.lessonId,
    body: { size, type, renditions, duration },
  });
  const { video_id: id } = upload;
  let parts;
  try {
    const file = await openFile(uri);
    try {
      parts = await sendParts(file, upload);
    } finally {
      file.close();
    }
  } catch (error) {
    if (getToken() === session && !cancel.isDeleted)
      await ask('POST /videos/:id/abort', { id, body: {} }).catch(() => undefined);
    throw error;
  }
  await unlessDone(
    carryOut(
      'POST /videos/:id/complete',
      { id, body: { parts } },
      { longestSilence: COMPLETION_MS },
    ),
    place,
    (now) => now.id === id && now.status !== 'uploading',
  );
  return id;
}

/** The file must be a JPEG. */
export const uploadLessonPoster = async (lessonId: string, file: string): Promise<void> => {
  await carryPicture(() => sendBytes('PUT', path`/lessons/${lessonId}/poster`, file, 'image/jpeg'));
};
