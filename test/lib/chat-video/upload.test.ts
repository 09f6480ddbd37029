/*
 * Uploads a real file in parts to a local server that loses, refuses or holds requests, and checks
 * what is sent again, what is skipped and when the upload gives up. An upload creates its record,
 * puts the missing parts in order and then completes; its id ties a restart to the parts already
 * stored. Pauses between attempts are shortened and recorded, and the server's recorded calls show
 * which parts arrived.
 */
import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import '../../file-system';
import { serverForAll } from '../../local-server';
import { eventually } from '../eventually';
import { shortenPauses, stopAtPause } from '../short-pauses';

const MIB = 1024 * 1024;
const CREATE = 'POST /media/uploads';
const PART = (n: number) => `PUT /media/uploads/:id/parts/${n}`;
const COMPLETE = 'POST /media/uploads/:id/complete';
const FORGET = 'DELETE /media/uploads/:id';

const server = serverForAll();
let api: typeof import('@/lib/api');
let videos: typeof import('@/lib/chat-video');
beforeAll(() => {
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  api = require('@/lib/api');
  videos = require('@/lib/chat-video');
  server.join('lobby', 'bob');
});

/** Three parts, the last of one byte. */
const film = Buffer.alloc(10 * MIB + 1, 'a picture and a sound ');
const folder = path.join(process.env.KELVOR_TEST_FILES!, 'cache');
const file = path.join(folder, 'film.mp4');
/** Between attempts, in milliseconds. */
let pauses: number[];

beforeEach(async () => {
  await api.setToken(server.signIn('bob'));
  fs.writeFileSync(file, film);
  server.calls.length = 0;
  pauses = shortenPauses();
});
afterEach(() => {
  jest.restoreAllMocks();
  // However an upload ends, no temporary .upload file may stay in the cache folder.
  expect(fs.readdirSync(folder).filter((name) => name.endsWith('.upload'))).toEqual([]);
});

/**
 * Returns the upload while it is still running, so that a test can cancel it or change the
 * account. Passing an earlier id resumes that upload; passing another size makes the file seem to
 * have changed.
 */
function start(id = videos.newVideoUploadId(), size = film.length) {
  const control = new AbortController();
  const progress: number[] = [];
  const finishing = jest.fn();
  const upload = videos.uploadChatVideo(
    {
      id,
      chatId: 'lobby',
      source: {
        uri: pathToFileURL(file).href,
        size,
        mime: 'video/mp4',
        name: 'film.mp4',
        w: 640,
        h: 360,
        duration: 90,
      },
      isPrivate: false,
    },
    {
      signal: control.signal,
      onProgress: (part) => progress.push(part),
      onFinishing: finishing,
    },
  );
  return { id, upload, control, progress, finishing };
}

/**
 * Reads only the last digit of the path, which is enough for part numbers up to 9.
 */
const sent = () =>
  server.calls.flatMap(({ method, path: to }) => (method === 'PUT' ? [Number(to.slice(-1))] : []));
const hash = (bytes: Buffer) => createHash('sha256').update(bytes).digest('hex');

test('an upload retries after lost answers and delivers the whole video', async () => {
  server.loseAnswer(CREATE);
  server.loseRequest(PART(1));
  server.loseAnswer(PART(2), 2);
  server.loseAnswer(COMPLETE);
  const { upload, progress, finishing } = start();
  const media = await upload;
  expect(media).toMatchObject({ size: film.length, w: 640, h: 360, duration: 90 });
  expect(hash(server.world.files.get(media.key!)!.bytes as Buffer)).toBe(hash(film));
  // Part 1 appears once because its lost request never reached the server; part 2 arrived three
  // times, as only its answers were lost.
  expect(sent()).toEqual([1, 2, 2, 2, 3]);
  // The pause grows by 1200 with each failure of one request and starts again at 1200 for the
  // next: one for creation, one for part 1, two for part 2, one for completion.
  expect(pauses).toEqual([1200, 1200, 1200, 2400, 1200]);
  expect(progress[0]).toBe(0);
  expect(progress.at(-1)).toBe(1);
  expect(finishing).toHaveBeenCalledTimes(1);
});

test('a restarted upload sends only the missing parts', async () => {
  // Four refusals use up all four attempts, with three pauses between them.
  server.refuse(PART(2), 503, 'server_error', { times: 4 });
  const first = start();
  await expect(first.upload).rejects.toMatchObject({ status: 503 });
  expect(pauses).toEqual([1200, 2400, 3600]);
  server.calls.length = 0;

  const second = start(first.id);
  await second.upload;
  expect(sent()).toEqual([2, 3]);
  // Part 1 is already stored, 5 of about 10 MiB, so progress starts at half.
  expect(second.progress[0]).toBeCloseTo(0.5);
  expect(server.unfinishedUploads()).toEqual([]);

  const third = start(first.id); // e.g. after its message was lost
  await third.upload;
  // Still the second upload's parts: the third found the video complete and sent none.
  expect(sent()).toEqual([2, 3]);
  expect(third.finishing).not.toHaveBeenCalled();
  const [created, again] = server.seen(CREATE);
  expect(again!.body).toEqual(created!.body);
});

test('an upload retries its completion while the server joins the parts', async () => {
  server.refuse(COMPLETE, 409, 'upload_completing', { times: 3 });
  await start().upload;
  // One refusal more than the attempts can absorb. The error still isn't a final refusal, since
  // the server may finish joining the parts later.
  server.refuse(COMPLETE, 409, 'upload_completing', { times: 4 });
  const error = await start().upload.catch((failure: unknown) => failure);
  expect(error).toMatchObject({ code: 'upload_completing' });
  expect(videos.isUploadRefused(error)).toBe(false);
});

test.each([
  ['that is too large for a proxy', 413, 'upload_failed'],
  ['of an expired upload', 404, 'upload_not_found'],
])('a part %s isn’t retried', async (_what, status, code) => {
  // The proxy's page carries no code of the API, so the error gets upload_failed.
  if (code === 'upload_failed') server.answerPage(PART(1), { status });
  else server.refuse(PART(1), status, code);
  const error = await start().upload.catch((failure: unknown) => failure);
  expect(error).toMatchObject({ status, code });
  expect(videos.isUploadRefused(error)).toBe(true);
  expect(sent()).toEqual([1]);
});

test('an upload fails when its file has become shorter', async () => {
  // The third part should have 6 bytes but the file has only 1 left, so the upload fails before a
  // third PUT reaches the server.
  const { upload } = start(undefined, film.length + 5);
  await expect(upload).rejects.toMatchObject({ status: 400, code: 'bad_part_size' });
  expect(sent()).toEqual([1, 2]);
});

test('an upload stops at once when it is cancelled or the account changes', async () => {
  // Removes the shortened pauses of beforeEach, so that the upload can be stopped in the middle of
  // one.
  jest.restoreAllMocks();
  const paused = stopAtPause();
  server.refuse(PART(1), 503, 'server_error', { times: 4 });
  const { upload, control } = start();
  await paused;
  control.abort();
  await expect(upload).rejects.toMatchObject({ status: 0, code: 'cancelled' });
  jest.restoreAllMocks();

  // Only one of the four refusals was used; the rest would hit the next upload.
  server.liftFaults();
  const held = server.hold(PART(1));
  const other = start();
  await held.arrived;
  // The account changes while part 1 is held, so the upload must notice it once the answer comes
  // and send no further part.
  await api.setToken(server.signIn('ann'));
  held.release();
  await expect(other.upload).rejects.toMatchObject({ code: 'cancelled' });
  expect(sent().filter((n) => n > 1)).toEqual([]);
});

// A known type needs no name, and a missing or general type falls back to the name's ending. A
// bare mp4 without a dot is no ending.
test.each([
  ['video/webm', undefined, 'video/webm'],
  [undefined, 'HOLIDAY.MOV', 'video/quicktime'],
  ['application/octet-stream', 'a.mp4', 'video/mp4'],
  ['video/x-matroska', 'a.mkv', undefined],
  [null, 'mp4', undefined],
])('a file of type %s named %s is sent as %s', (type, name, mime) => {
  expect(videos.chatVideoMime(type, name)).toBe(mime);
});

test('an upload cancelled offline is deleted from the server after reconnecting', async () => {
  const { synced } = require('@/lib/store/events') as typeof import('@/lib/store/events');
  const held = server.hold(PART(1));
  const { id, upload, control } = start();
  await held.arrived;
  control.abort();
  held.release();
  await expect(upload).rejects.toMatchObject({ code: 'cancelled' });
  // Cancelling alone leaves the upload on the server; abandoning it is a separate step.
  expect(server.unfinishedUploads()).toContain(id);

  server.refuse(FORGET, 503, 'server_error');
  videos.abandonVideoUpload(id);
  await eventually(() => expect(server.seen(FORGET)).toHaveLength(1));
  expect(server.unfinishedUploads()).toContain(id);
  // The refused deletion is remembered and sent again at the next sync.
  synced.emit();
  await eventually(() => expect(server.unfinishedUploads()).not.toContain(id));
  // After a successful deletion nothing is left to send, so the count stays at 2.
  synced.emit();
  expect(server.seen(FORGET)).toHaveLength(2);
});
