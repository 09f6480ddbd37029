/*
 * Follows a picked video through prepareChatVideo, which either keeps the file or has it
 * compressed, and then through staging and removal. The compressor is mocked, while its outputs
 * are real small files, so the tests can check sizes and deletions. What matters throughout is
 * ownership: compressed copies are deleted when refused, cancelled or moved, but the user's picked
 * file must survive.
 */
import fs from 'node:fs';
import {
  localVideoSize,
  prepareChatVideo,
  releasePreparedVideo,
  removeStagedVideo,
  stageOutgoingVideo,
} from '@/lib/chat-video';
import type { PickedVideo } from '@/platform/photo-picker';
import { eventually } from '../eventually';
import { contentOf, keptFiles, picked } from '../store/writing-phone';

const MIB = 1024 * 1024;

/** Stands in for the device's video compressor. */
const mockCompress = jest.fn<
  Promise<string>,
  [string, { bitrate: number }, (part: number) => void]
>();
const mockCancel = jest.fn();
const mockShape = jest.fn();
// Jest moves this call above the imports and lets its factory use outer variables only if their
// names start with mock.
jest.mock('react-native-compressor', () => ({
  Video: { compress: mockCompress, cancelCompression: mockCancel },
  getVideoMetaData: mockShape,
}));

const video = (fields: Partial<PickedVideo> = {}): PickedVideo => ({
  uri: picked('holiday.MOV', 'film'),
  width: 1920,
  height: 1080,
  ...fields,
});
const prepare = (fields: Partial<PickedVideo>, options = {}) =>
  prepareChatVideo(video(fields), { signal: new AbortController().signal, ...options });

beforeEach(() => {
  // The text is 10 bytes long, which is the size expected of a compressed video below.
  mockCompress.mockImplementation(async () => picked('smaller.mp4', 'small film'));
  mockShape.mockResolvedValue({ width: 1280, height: 720, duration: 119.6 });
});

// The second video has 90 MiB over 300 s, about 2.5 million bits a second, and is no larger than
// 1280 by 720. The picked duration is in milliseconds.
test.each<[string, Partial<PickedVideo>]>([
  ['small', { fileSize: 6 * MIB, width: 0, height: 0 }],
  [
    'low in resolution and bitrate',
    { fileSize: 90 * MIB, duration: 300_000, width: 1280, height: 720 },
  ],
])('a video that is %s isn’t compressed', async (_what, fields) => {
  const prepared = await prepare(fields);
  expect(prepared).toMatchObject({ mime: 'video/quicktime', compressed: false });
  expect(mockCompress).not.toHaveBeenCalled();
});

// The device's 119.6 seconds are rounded to 120. If it can't read the file, zeros stand for
// unknown and preparation still succeeds.
test('a video picked as a document gets its size and length from the device, if it can read them', async () => {
  const document = { fileSize: MIB, width: 0, height: 0 };
  expect(await prepare(document)).toMatchObject({ w: 1280, h: 720, duration: 120 });
  mockShape.mockRejectedValue(new Error('unknown format'));
  expect(await prepare(document)).toMatchObject({ w: 0, h: 0, duration: 0 });
});

// The bitrate falls as the video gets longer: 1,172,234 bits a second over 600 s make about 84
// MiB. An unknown length of 0 gets the same rate as a short video.
test.each([
  [40, 120, 2_500_000],
  [90, 600, 1_172_234],
  [90, 4_000, 250_000],
  [20, 0, 2_500_000],
])(
  'a video of %i MiB and %i seconds is compressed to %i bits a second',
  async (size, seconds, bitrate) => {
    const progress: number[] = [];
    mockCompress.mockImplementation(async (_uri, _how, report) => {
      report(0.5);
      // A part above 1 is reported as 1, so progress never passes the end.
      report(1.2);
      return picked('smaller.mp4', 'small film');
    });
    const prepared = await prepare(
      { fileSize: size * MIB, duration: seconds * 1000 },
      { onProgress: (part: number) => progress.push(part) },
    );
    expect(mockCompress.mock.lastCall![1]).toMatchObject({ bitrate, maxSize: 1280 });
    expect(prepared).toMatchObject({ mime: 'video/mp4', size: 10, w: 1280, h: 720, duration: 120 });
    expect(progress).toEqual([0, 0.5, 1]);
  },
);

// A width of 1920 is over the limit of 1280 even with a height of 1. When the compressor returns
// the picked file itself, deleting the refused output would destroy the user's video, hence the
// check that its 4 bytes remain.
test.each([
  [
    'too large a picture',
    () => mockShape.mockResolvedValue({ width: 1920, height: 1, duration: 1 }),
  ],
  ['an empty file', () => mockCompress.mockResolvedValue(picked('smaller.mp4', ''))],
  ['the picked file itself', () => mockCompress.mockImplementation(async (uri) => uri)],
])('preparing a video fails when the compressor returns %s', async (_what, spoil) => {
  spoil();
  const uri = picked('holiday.mov', 'film');
  await expect(prepare({ uri, fileSize: 40 * MIB })).rejects.toThrow('video_not_compressed');
  expect(await localVideoSize(uri)).toBe(4);
  expect(fs.existsSync(new URL('smaller.mp4', uri))).toBe(false);
});

test('cancelling ends the compression and deletes its output', async () => {
  const control = new AbortController();
  const output = picked('smaller.mp4', 'half a film');
  mockCompress.mockImplementation(async (_uri, how) => {
    // The compressor hands out its id through a callback in the options. Aborting after that must
    // cancel by this id, and the output that still arrives must be deleted.
    (how as unknown as { getCancellationId(id: string): void }).getCancellationId('c1');
    control.abort();
    return output;
  });
  expect(await prepare({ fileSize: 40 * MIB }, { signal: control.signal })).toBeUndefined();
  expect(mockCancel).toHaveBeenCalledWith('c1');
  expect(await localVideoSize(output)).toBe(0);
});

test('a prepared video moves to the folder for outgoing videos until it is removed', async () => {
  const prepared = (await prepare({ fileSize: 40 * MIB }))!;
  const staged = (await stageOutgoingVideo(prepared))!;
  expect(staged).toMatch(/\/documents\/outgoing-video-v1\/[a-z0-9]+-[a-z0-9]+\.mp4$/);
  expect(contentOf(staged)).toBe('small film');
  // The prepared file may disappear slightly after staging resolves, so this waits.
  await eventually(async () => expect(await localVideoSize(prepared.uri)).toBe(0));

  removeStagedVideo(prepared.uri);
  // Takes the hyphen out of the name. Neither this name nor a uri outside the folder may remove
  // the staged file.
  removeStagedVideo(staged.replace(/-(?=\w+\.mp4$)/, ''));
  expect(keptFiles()).toHaveLength(1);
  removeStagedVideo(staged);
  await eventually(() => expect(keptFiles()).toEqual([]));

  const control = new AbortController();
  control.abort();
  // At 1 MiB this video isn't compressed, so its uri is the picked file; an aborted staging and
  // the release must both leave it alone.
  const own = (await prepare({ fileSize: MIB }))!;
  expect(await stageOutgoingVideo(own, control.signal)).toBeUndefined();
  releasePreparedVideo(own);
  expect(keptFiles()).toEqual([]);
  expect(await localVideoSize(own.uri)).toBe(4);
});
