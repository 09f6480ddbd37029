/*
 * Sends videos through one VideoJob to a local server, with compression mocked and real files on
 * the disk. A video up to LIMIT is compressed and uploaded whole, and a larger one goes up in
 * parts. The job publishes its progress, and null once it is over. The tests share the job, the
 * app and the server, so beforeEach clears what an earlier test has left.
 */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { VideoJob, VideoState } from '@/ui/chat/composer/sending/video-job';
import { type LocalServer, startServer } from '../../../server';
import { eventually } from '../eventually';
import { type App, keptFiles, picked, signIn } from '../store/writing-phone';

const LIMIT = 95 * 1024 * 1024;

const mockCompress = jest.fn();
jest.mock('react-native-compressor', () => ({
  Video: { compress: (...of: unknown[]) => mockCompress(...of), cancelCompression: jest.fn() },
  getVideoMetaData: async () => ({ width: 1280, height: 720, duration: 60 }),
}));

let server: LocalServer;
let app: App;
let job: VideoJob;
const states: (VideoState | null)[] = [];
const onSent = jest.fn();

beforeAll(async () => {
  server = await startServer();
  server.join('lobby', 'ann', { role: 'owner' });
  server.join('lobby', 'bob');
  app = await signIn(server, 'bob', 'lobby');
  const { VideoJob: Job } =
    require('@/ui/chat/composer/sending/video-job') as typeof import('@/ui/chat/composer/sending/video-job');
  // Must be set before the pricing is fetched. 0.1 GB is 102.4 MB, shown as 102 in the error; a
  // file of 110,000,000 bytes is about 104.9 MB and too large, while one of LIMIT + 1 bytes still
  // fits.
  server.world.pricing.chat_video_max_gb = 0.1;
  await (require('@/lib/pricing') as typeof import('@/lib/pricing')).getPricing();
  job = new Job('lobby');
  job.state.subscribe(({ video }) => states.push(video));
});
afterAll(async () => {
  app.stopRealtime();
  await server.close();
});
beforeEach(() => {
  // The subscriber pushes into this same array, so it is emptied in place.
  states.length = 0;
  onSent.mockClear();
  app.useToast.setState({ notice: null });
  server.chat('lobby').messages.length = 0;
});

/** A sparse file of that size, which takes no space on the disk. */
function film(name: string, size: number): string {
  const uri = picked(name, '');
  fs.truncateSync(fileURLToPath(uri), size);
  return uri;
}

const send = (uri: string, more: Partial<Parameters<VideoJob['send']>[0]> = {}) => {
  const options = { text: 'look', replyTo: null, isPrivate: false };
  const video = { uri, width: 1920, height: 1080, duration: 60_000, ...more };
  return job.send(video, { options, onSent });
};
const notice = () => app.useToast.getState().notice?.text;
const exists = (uri: string) => fs.existsSync(fileURLToPath(uri));

test.each([
  ['of 95 MiB is compressed and uploaded whole', LIMIT, 0],
  ['that is one byte larger is uploaded in parts', LIMIT + 1, 20],
])('a video %s', async (_what, size, parts) => {
  mockCompress.mockImplementation(async (_uri, _how, report) => {
    report(0.5);
    return picked('smaller.mp4', 'small film');
  });
  server.calls.length = 0;
  const uri = film('long.mp4', size);
  await send(uri);
  expect(onSent).toHaveBeenCalledTimes(1);
  expect(states.at(-1)).toBeNull();
  // The mock reports half of the compression as done, which must appear as preparing at 0.5; an
  // upload in parts must get as far as 1.
  expect(states).toContainEqual(
    parts === 0 ? { kind: 'preparing', part: 0.5 } : { kind: 'uploading', part: 1 },
  );
  await eventually(() => expect(server.textsIn('lobby')).toEqual(['look']));
  expect(server.seen('PUT /media/uploads/:id/parts/:n')).toHaveLength(parts);
  await eventually(() => expect([exists(uri), keptFiles()]).toEqual([false, []]));
});

test.each([
  ['larger than the chat allows', 'a.mp4', 110_000_000, 'This video exceeds the 102 MB limit.'],
  ['large and of an unknown kind', 'a.mkv', LIMIT + 1, 'This file type isn’t supported'],
])('a video that is %s is not sent', async (_what, name, size, text) => {
  await send(film(name, size));
  expect(notice()).toBe(text);
  // A last state of null, and not undefined, shows that the job has published something since the
  // array was emptied.
  expect([onSent.mock.calls, server.unfinishedUploads(), states.at(-1)]).toEqual([[], [], null]);
});

test('cancelling a video shows no error and deletes its files', async () => {
  const output = picked('half.mp4', 'half a film');
  mockCompress.mockImplementation(async () => {
    // Compression still returns its file after the cancel, so the job has to notice by itself and
    // delete that output along with the original.
    job.cancel();
    return output;
  });
  const uri = film('long.mp4', 50_000_000);
  await send(uri);
  expect([notice(), onSent.mock.calls, states.at(-1)]).toEqual([undefined, [], null]);
  await eventually(() => expect([exists(output), exists(uri)]).toEqual([false, false]));
  expect(server.textsIn('lobby')).toEqual([]);
});

test('a refused upload is given up, and its reason is shown', async () => {
  // The upload has already begun when its second part is refused, so it must also be dropped on
  // the server, which unfinishedUploads shows.
  server.refuse('PUT /media/uploads/:id/parts/2', 402, 'storage_needs_balance');
  await send(film('long.mp4', LIMIT + 1));
  expect(notice()).toMatch(/^This upload exceeds the group’s free storage allowance/);
  expect([onSent.mock.calls, states.at(-1)]).toEqual([[], null]);
  await eventually(() => expect(server.unfinishedUploads()).toEqual([]));
});
