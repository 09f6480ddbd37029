/*
 * Takes a lesson's video in numbered parts and then moves it through a timed conversion. Starting
 * an upload puts an `uploading` video on the lesson and opens an entry under the video's id; the
 * parts add receipts to it, and completing or aborting removes it, so each upload ends only once.
 * Completing, or retrying a failed video, starts the clock that `convertVideos` reads to set
 * progress and status.
 */
import { createHash } from 'node:crypto';
import { list, number, one, record, text, whole } from '../checks';
import { refuse, route } from '../router';
import { inWorld, type World } from '../world';
import { courseOf, type Lesson } from './course';
import { managedLesson } from './course-management';
import { storeFile } from './media';

const PART_SIZE = 1024 * 1024;
/**
 * Makes 8192 parts at most, which fits the 10,000 that completing accepts.
 */
const LARGEST = 8 * 1024 ** 3;

interface Upload {
  lesson: Lesson;
  /** The lesson's previous video, shown again if the upload is cancelled. */
  before: Lesson['video'];
  size: number;
  /** Number -> receipt. The bytes aren't kept. */
  parts: Map<number, string>;
}

const uploadsOf = inWorld(() => new Map<string, Upload>());
/** Lesson -> when its conversion began. */
const conversionsOf = inWorld(() => new Map<Lesson, number>());

/** Updates the progress of conversions. Called by `tick`. */
export function convertVideos(world: World) {
  const { videoMs } = world.options;
  for (const [lesson, since] of conversionsOf(world)) {
    // With `videoMs` at 0 a conversion is done at the first call. Otherwise 5000 of 20,000 ms give
    // 0.25, shown as 25.
    const passed = videoMs > 0 ? (world.now() - since) / videoMs : 1;
    const isReady = passed >= 1;
    Object.assign(lesson.video!, {
      status: isReady ? 'ready' : 'processing',
      progress: Math.floor(Math.min(1, passed) * 100),
    });
    // Deleting the current entry while looping over a `Map` is allowed and skips no other.
    if (isReady) conversionsOf(world).delete(lesson);
  }
}

function convert(world: World, lesson: Lesson) {
  Object.assign(lesson.video!, { status: 'processing', progress: 0, error: null });
  // Starting again for the same lesson overwrites the time, so progress begins anew.
  conversionsOf(world).set(lesson, world.now());
}

const lessonWithVideo = (world: World, id: string): Lesson =>
  [...world.chats.values()]
    .flatMap((chat) => courseOf(world, chat).lessons)
    .find(({ video }) => video?.id === id) ?? refuse(404, 'lesson_not_found');

function uploadAt(world: World, id: string, me: string): Upload {
  const upload = uploadsOf(world).get(id) ?? refuse(404, 'upload_not_found');
  // Called only for its check of the account, repeated for each request of an upload; the result
  // isn't needed.
  managedLesson(world, upload.lesson.id, me);
  return upload;
}

export const lessonUploadRoutes = [
  route(
    'POST',
    '/lessons/:id/upload',
    {
      body: {
        size: whole(1, LARGEST),
        type: text(1, 100, /^video\//),
        renditions: list(one('1080', '720', '480', '360'), 1, 4),
        duration: number(0),
      },
    },
    ({ world, me, at, body }) => {
      const { lesson } = managedLesson(world, at.id, me);
      const id = world.newId('v_');
      const { size, duration, renditions } = body;
      // Must come before the next line, which replaces the video that `before` keeps for an abort.
      uploadsOf(world).set(id, { lesson, before: lesson.video, size, parts: new Map() });
      lesson.video = { id, status: 'uploading', progress: 0, size, duration, renditions };
      return { video_id: id, part_size: PART_SIZE, parts: Math.ceil(size / PART_SIZE) };
    },
  ),

  route('PUT', '/videos/:id/parts/:n', { raw: true, plain: true }, ({ world, me, at, bytes }) => {
    const { size, parts } = uploadAt(world, at.id, me);
    const n = Number(at.n);
    // All parts are full except perhaps the last: a size of 2,500,000 makes three, the third with
    // 402,848 bytes. Zero or less means that the number lies past the end.
    const length = Math.min(PART_SIZE, size - (n - 1) * PART_SIZE);
    // Also catches a number that couldn't be parsed, for which `length` is NaN.
    if (!Number.isSafeInteger(n) || n < 1 || length <= 0) refuse(400, 'bad_part');
    if (bytes.length !== length) refuse(400, 'bad_part_size');
    const etag = createHash('md5').update(bytes).digest('hex');
    // Sending a part again replaces its receipt, so completing needs the latest one.
    parts.set(n, etag);
    return { etag };
  }),

  route(
    'POST',
    '/videos/:id/complete',
    { body: { parts: list(record({ n: whole(1), etag: text(1, 100) }), 1, 10_000) } },
    ({ world, me, at, body }) => {
      const { lesson, size, parts } = uploadAt(world, at.id, me);
      // The list must name each part once, in order from 1, with the receipt given for it.
      const isWhole =
        body.parts.length === Math.ceil(size / PART_SIZE) &&
        body.parts.every(({ n, etag }, i) => n === i + 1 && parts.get(n) === etag);
      if (!isWhole) refuse(400, 'bad_part');
      uploadsOf(world).delete(at.id);
      convert(world, lesson);
    },
  ),

  route('POST', '/videos/:id/abort', { body: {} }, ({ world, me, at }) => {
    const { lesson, before } = uploadAt(world, at.id, me);
    uploadsOf(world).delete(at.id);
    // Brings back the earlier video, or none if the lesson had none.
    lesson.video = before;
  }),

  route('POST', '/videos/:id/retry', { body: {} }, ({ world, me, at }) => {
    // The upload's entry is gone after completing, so the lesson is found through its video's id.
    const lesson = lessonWithVideo(world, at.id);
    managedLesson(world, lesson.id, me);
    if (lesson.video?.status !== 'failed') refuse(409, 'not_failed');
    convert(world, lesson);
  }),

  route('PUT', '/lessons/:id/poster', { raw: true }, ({ world, me, at, bytes }) => {
    const { chat, lesson } = managedLesson(world, at.id, me);
    const file = { type: 'image/jpeg', bytes, chat: chat.id, owner: me };
    // The lesson keeps only the key of the stored file.
    lesson.poster = storeFile(world, file).key;
  }),

  route('DELETE', '/lessons/:id/poster', {}, ({ world, me, at }) => {
    managedLesson(world, at.id, me).lesson.poster = null;
  }),
];
