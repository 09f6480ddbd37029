/*
 * Uploads a small film to a local server and checks which calls arrive, in which order, and what
 * is left after a failure, a lost answer or a cancel. `start` adds a fresh lesson and begins the
 * upload; each test first tells the server which calls to refuse, hold or lose, then reads the
 * server's list of calls and the lesson itself. All tests share one server and one film file, so
 * both are put back before each test.
 */
import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import '../../file-system';
import { addLesson, courseOf } from '../../../server/api/course';
import { serverForAll } from '../../local-server';
import { repeatAsBrowsersDo } from '../repeating-browser';
import { shortenPauses } from '../short-pauses';

const MIB = 1024 * 1024;
const COMPLETE = 'POST /videos/:id/complete';
const PART = (n: number) => `PUT /videos/:id/parts/${n}`;

const server = serverForAll();
let uploads: typeof import('@/ui/course/manage/lesson-upload');
beforeAll(async () => {
  // Has to come before the upload module is required, because the app takes the address over as
  // its modules load.
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  uploads = require('@/ui/course/manage/lesson-upload');
  server.join('sailing', 'ann', { role: 'owner' });
  const api = require('@/lib/api') as typeof import('@/lib/api');
  await api.setToken(server.signIn('ann'));
});

const folder = path.join(process.env.KELVOR_TEST_FILES!, 'cache');
const file = path.join(folder, 'film.mp4');
/** Between attempts, in milliseconds. */
let pauses: number[];

beforeEach(() => {
  fs.writeFileSync(file, Buffer.alloc(2 * MIB + 1, 'a picture and a sound ')); // three parts
  // Emptied in place, so that the counts below cover only the calls of the current test.
  server.calls.length = 0;
  pauses = shortenPauses();
});
afterEach(() => {
  jest.restoreAllMocks();
  // The parts are cut into files in the cache folder. None may remain, however the upload ended,
  // or failed uploads would fill the device.
  expect(fs.readdirSync(folder).filter((name) => name.startsWith('part_'))).toEqual([]);
});

/**
 * Part numbers in the order of their arrival; a number that repeats is a further attempt.
 */
const sent = () =>
  server.seen('PUT /videos/:id/parts/:n').map(({ path: to }) => Number(to.split('/').at(-1)));
const aborted = () => server.seen('POST /videos/:id/abort').length;

/**
 * The returned lesson is the server's own object, so tests see the video appear on it. Setting
 * `cancelled` on the returned `cancel` stops the running upload.
 */
function start(onProgress: (part: number) => void = () => {}) {
  const chat = server.chat('sailing');
  const lesson = addLesson(server.world, chat, { title: 'Knots' });
  const place = { chatId: chat.id, lessonId: lesson.id };
  const cancel = { cancelled: false };
  const uri = pathToFileURL(file).href;
  const video = { uri, size: 2 * MIB + 1, mime: 'video/mp4', duration: 90 };
  const upload = uploads.uploadLessonVideo(place, video, ['360'], onProgress, cancel);
  return { lesson, cancel, upload };
}

test('each part gets three attempts; an answer without a receipt counts as a failure', async () => {
  // Part 1 is refused twice and arrives at the third attempt, after pauses of 1500 and 3000 ms.
  // Parts 2 and 3 fail once each, and their pauses start again at 1500, so the count of attempts
  // belongs to the part and not to the upload.
  server.refuse(PART(1), 500, 'server_error', { times: 2 });
  server.answerPage(PART(2));
  server.loseAnswer(PART(3));
  const progress: number[] = [];
  const { lesson, upload } = start((part) => progress.push(part));
  expect(await upload).toBe(lesson.video?.id);
  expect(sent()).toEqual([1, 1, 1, 2, 2, 3, 3]);
  expect(pauses).toEqual([1500, 3000, 1500, 1500]);
  expect(progress).toEqual([1 / 3, 2 / 3, 1]);
  expect(aborted()).toBe(0);
});

test('a part that keeps failing ends the upload, and the lesson keeps its old video', async () => {
  // Three refusals use up all attempts of part 2, so part 3 is never sent and the upload is
  // aborted once.
  server.refuse(PART(2), 413, 'part_too_large', { times: 3 });
  const { lesson, upload } = start();
  await expect(upload).rejects.toMatchObject({ code: 'part_too_large' });
  expect(sent()).toEqual([1, 2, 2, 2]);
  expect(aborted()).toBe(1);
  expect(lesson.video ?? null).toBeNull();
});

test('lost answers at the start or end of an upload don’t send the video again', async () => {
  // The server carries the call out and only its answer is lost. The repeated call must therefore
  // find the same upload; a second one would send parts 1 to 3 again.
  server.loseAnswer('POST /lessons/:id/upload');
  server.loseAnswer(COMPLETE);
  const { lesson, upload } = start();
  expect(await upload).toBe(lesson.video?.id);
  expect(sent()).toEqual([1, 2, 3]);
  expect(lesson.video?.status).not.toBe('uploading');
});

test('an upload succeeds when the browser has repeated its last call', async () => {
  repeatAsBrowsersDo();
  server.loseAnswer(COMPLETE);
  const { lesson, upload } = start();
  expect(await upload).toBe(lesson.video?.id);
  // The server gets the completion twice, and the second one must not be taken for an error.
  expect(server.seen(COMPLETE)).toHaveLength(2);
});

test.each([
  ['at once', () => undefined],
  ['after a lost call', () => server.loseRequest(COMPLETE)],
])('an expired upload fails as such, %s', async (_, prepare) => {
  // Holding the last part leaves time to set up the answers to the completion before the upload
  // asks for it.
  const held = server.hold(PART(3));
  const { upload } = start();
  await held.arrived;
  // Has to come before the refusal: the first completion is then lost on its way, and the second
  // one meets the refusal.
  prepare();
  server.refuse(COMPLETE, 404, 'upload_not_found'); // the lesson still waits for its video
  held.release();
  await expect(upload).rejects.toMatchObject({ code: 'upload_not_found' });
});

test('a notice names all videos that failed together', async () => {
  jest.restoreAllMocks(); // short pauses would end each notice at once
  const { sendLessonVideo } =
    require('@/ui/course/manage/running-uploads') as typeof import('@/ui/course/manage/running-uploads');
  const { useToast } = require('@/lib/toast') as typeof import('@/lib/toast');
  // Refuses a single call, which is the one for Knots. The other two reach the server with lesson
  // ids it doesn't know and get its own "not found".
  server.refuse('POST /lessons/:id/upload', 415, 'bad_type');
  const video = { uri: pathToFileURL(file).href, size: 1, mime: 'video/mp4', duration: 90 };
  const sending = ['Knots', 'Sails', 'Tides'].map((title) =>
    sendLessonVideo({ chatId: 'sailing', lessonId: title, title }, video, ['360']),
  );
  // A failed upload gives false instead of rejecting, since the notice already tells the user.
  expect(await Promise.all(sending)).toEqual([false, false, false]);
  expect(useToast.getState().notice).toEqual({
    text: [
      'Knots: This file type isn’t supported',
      'Sails: Lesson not found',
      'Tides: Lesson not found',
    ].join('\n'),
    kind: 'err',
  });
});

test('restarting a conversion succeeds if it is already running', async () => {
  const { lesson, upload } = start();
  await upload;
  const place = { chatId: 'sailing', lessonId: lesson.id };
  const { id } = lesson.video!;
  // Already restarted by a colleague, or by a browser's repeat.
  await uploads.convertAgain(place, id);
  // Now the conversion really needs a restart, so the server's refusal must reach the caller. It
  // is repeated without end, so that no further attempt can succeed.
  lesson.video!.status = 'failed';
  server.refuse('POST /videos/:id/retry', 503, 'transcoder_not_configured', { times: Infinity });
  await expect(uploads.convertAgain(place, id)).rejects.toMatchObject({ status: 503 });
});

test('after a cancel no part is sent or retried', async () => {
  const held = server.hold(PART(2));
  const { cancel, upload } = start();
  // Part 2 is already on its way when the cancel comes. It may still finish, but part 3 must not
  // follow.
  await held.arrived;
  cancel.cancelled = true;
  held.release();
  await expect(upload).rejects.toMatchObject({ status: 0, code: 'cancelled' });
  expect(sent()).toEqual([1, 2]);
  expect(aborted()).toBe(1);
  expect(courseOf(server.world, server.chat('sailing')).lessons.at(-1)?.video ?? null).toBeNull();
});
