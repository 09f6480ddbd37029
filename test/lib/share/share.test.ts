/*
 * Checks how messages and files leave the app: through the share sheet, the gallery, the browser
 * or a forward. The mocks of sharing and gallery read each file as it is handed over, so the tests
 * compare contents and not just addresses. Downloads go to a local server through a replaced
 * download function that can break halfway. First come the rules for what is allowed and the
 * cleaning of file names, then whole runs of sharing, saving and opening, and last the life of a
 * voice message's temporary file.
 */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import { Linking, Platform, Share } from 'react-native';
import type { MessageRecord } from '@/lib/records';
import { storeFile } from '../../../server/api/media';
import { serverForAll } from '../../local-server';
import { aMessage } from '../../records';

/** The files that were given to other apps or to the gallery. */
const given: { uri: string; text: string; type?: string }[] = [];
/**
 * Reading the text here makes the call throw if the file is missing when it is handed over. Files
 * for the gallery come without a type.
 */
const mockGive = (uri: string, type?: string) =>
  given.push({ uri, type, text: fs.readFileSync(fileURLToPath(uri), 'utf8') });
/**
 * A jest.fn, so that a test can count the questions and deny one of them.
 */
const mockAsk = jest.fn(async (_writeOnly: boolean) => ({ granted: true }));
jest.mock('expo-sharing', () => ({
  isAvailableAsync: async () => true,
  shareAsync: async (uri: string, { mimeType }: { mimeType?: string }) => mockGive(uri, mimeType),
}));
jest.mock('expo-media-library', () => ({
  requestPermissionsAsync: (writeOnly: boolean) => mockAsk(writeOnly),
  Asset: { create: async (uri: string) => mockGive(uri) },
}));
// Stands in for the device's download. Like Android's, it leaves half a file if the connection
// breaks.
require('../../file-system').default.downloadFileAsync = async (
  url: string,
  { uri }: { uri: string },
  { headers }: { headers: HeadersInit },
) => {
  const response = await fetch(url, { headers });
  // A refused request leaves no file at all, unlike the broken connection below, which fails after
  // writing.
  if (!response.ok) throw new Error(`status ${response.status}`);
  fs.writeFileSync(fileURLToPath(uri), await response.text());
  if (url.includes('broken')) throw new Error('connection lost');
  return uri;
};

type Sharing = typeof import('@/lib/share');
const server = serverForAll();
let share: Sharing;

beforeAll(() => {
  // The address is set before the module is loaded, so that the local server is in place from the
  // start.
  require('@/lib/brand').BRAND.api = server.api;
  share = require('@/lib/share');
});
beforeEach(() => void (given.length = 0));
// Undoes the spies on Share, Platform and Linking, so that a faked system version doesn't reach
// the next test.
afterEach(() => jest.restoreAllMocks());

/**
 * Puts a text file that belongs to no chat on the server and returns the key under which it can be
 * downloaded.
 */
const keep = (text: string) =>
  storeFile(server.world, {
    type: 'text/plain',
    bytes: Buffer.from(text),
    chat: null,
    owner: '',
    folder: 'files',
  }).key;

const media = { key: 'c/lobby/f_1.png' };
/**
 * The last column lists the allowed ways in the order save, share, forward. An expired image can't
 * leave the app, but its caption can still be shared. An unsent text can be shared but not
 * forwarded.
 */
const cases: [string, Partial<MessageRecord>, string][] = [
  ['a text', { text: 'hi' }, 'share forward'],
  ['an image', { kind: 'image', text: '', media }, 'save share forward'],
  ['a voice message', { kind: 'voice', text: '', media }, 'share forward'],
  ['an expired image', { kind: 'image', text: '', media: { ...media, expired: true } }, ''],
  [
    'an expired image with a caption',
    { kind: 'image', media: { ...media, expired: true } },
    'share',
  ],
  ['a GIF', { kind: 'gif', text: '', media: { url: 'https://g.test/a.gif' } }, 'share forward'],
  ['a poll', { kind: 'poll' }, 'share'],
  ['a hidden text', { hidden: true }, ''],
  ['a private text', { private: true }, ''],
  ['a reply to a private text', { reply_to: 2 ** 52 }, ''],
  ['protected media', { kind: 'image', media: { key: 'c/lobby/p_1.png' } }, ''],
  ['an unsent text', { seq: null, status: 'pending' }, 'share'],
  [
    'an unsent image',
    { seq: null, kind: 'image', text: '', media: {}, local_uri: 'file:///a' },
    '',
  ],
];
test.each(cases)('the ways for %s to leave the app', (_, fields, ways) => {
  const message = aMessage(fields);
  const allowed = (locked: boolean) =>
    [
      share.canSave(message, locked) && 'save',
      share.canShare(message, locked) && 'share',
      share.canForward(message, locked) && 'forward',
    ]
      .filter(Boolean)
      .join(' ');
  // A locked chat allows none of the ways, whatever the message is.
  expect([allowed(false), allowed(true)]).toEqual([ways, '']);
});

// Slashes and colons become underscores, and a name with nothing usable left becomes "file". In
// the last row the invisible direction mark is dropped and 60 blanks with a line break shrink to
// one blank, so the real ending .exe stays in view.
test.each([
  ['a:b/c', 'a_b_c'],
  [' report.pdf ', 'report.pdf'],
  ['..', 'file'],
  ['  ', 'file'],
  ['../../x', '.._.._x'],
  [`holiday.\u2067gpj${' '.repeat(60)}\n.exe`, 'holiday.gpj .exe'],
])('the file name %j becomes %j', (name, safe) => {
  expect(share.safeName(name)).toBe(safe);
});

test('a file is shared under its own name, and downloaded once', async () => {
  const key = keep('numbers');
  const file = { key, name: 'Q1: 100% #2.txt', mime: 'text/plain' };
  const message = aMessage({ kind: 'file', media: file });
  await share.shareOut(message);
  // With the file gone from the server, the second sharing can succeed only from the copy on the
  // phone.
  server.world.files.delete(key);
  await share.shareOut(message);
  expect(given).toEqual([given[0], given[0]]);
  expect(given[0]).toMatchObject({ text: 'numbers', type: 'text/plain' });
  // The colon is replaced, but % and # stay in the name. They have to be encoded in the address,
  // otherwise fileURLToPath would fail at the percent sign or cut the name at the #.
  expect(fileURLToPath(given[0]!.uri)).toMatch(/\/cache\/shared\/asset-[\w.]+\/Q1_ 100% #2\.txt$/);
});

test('half a download is never shared', async () => {
  // The entry is made by hand because the download function breaks on addresses that contain
  // "broken".
  const key = `${keep('')}-broken.txt`;
  const file = { key, type: 'text/plain', bytes: Buffer.from('x'), chat: null, owner: '', at: 0 };
  server.world.files.set(key, file);
  const message = aMessage({ kind: 'file', media: { key } });
  await expect(share.shareOut(message)).rejects.toThrow('connection lost');
  // The second attempt must fail as well: if the half file of the first were taken for a finished
  // download, it would be shared now.
  await expect(share.shareOut(message)).rejects.toThrow('connection lost');
  expect(given).toEqual([]);
});

test('texts and addresses are shared as text, restricted messages not at all', async () => {
  const sheet = jest.spyOn(Share, 'share').mockResolvedValue({ action: 'sharedAction' });
  await share.shareOut(aMessage({ text: 'hi' }));
  // A sticker known by its address is shared as that address, without a download.
  await share.shareOut(aMessage({ kind: 'sticker', media: { url: 'https://g.test/a.webp' } }));
  await share.shareOut(
    aMessage({ kind: 'image', text: 'gone', media: { ...media, expired: true } }),
  );
  expect(sheet.mock.calls.map(([content]) => content)).toEqual(
    ['hi', 'https://g.test/a.webp', 'gone'].map((message) => ({ message })),
  );
  const secret = aMessage({ kind: 'image', media, private: true });
  await expect(share.shareOut(secret)).rejects.toMatchObject({ status: 403, code: 'forbidden' });
  await expect(share.saveToPhone(secret)).rejects.toMatchObject({ status: 403 });
});

test('saving asks for permission where needed, and downloads nothing if it is denied', async () => {
  const image = aMessage({ kind: 'image', media: { key: keep('picture') } });
  // At version 32 saving asks for permission, at 33 it doesn't. Three attempts therefore ask
  // twice, and since the first is denied, two pictures arrive.
  const version = jest.spyOn(Platform, 'Version', 'get').mockReturnValue(32);
  // Clears the count of earlier calls but keeps the answer that grants; the next line denies a
  // single time.
  mockAsk.mockClear();
  mockAsk.mockResolvedValueOnce({ granted: false });
  await expect(share.saveToPhone(image)).rejects.toThrow('save_denied');
  expect(given).toEqual([]);
  expect(mockAsk).toHaveBeenCalledWith(true);
  await share.saveToPhone(image);
  version.mockReturnValue(33);
  await share.saveToPhone(image);
  expect(mockAsk).toHaveBeenCalledTimes(2);
  expect(given.map(({ text }) => text)).toEqual(['picture', 'picture']);
});

test('an attachment without a local copy opens in the browser, a protected one doesn’t open', async () => {
  const open = jest.spyOn(Linking, 'openURL').mockResolvedValue(true);
  await share.openAttachment(`${server.api}/m/c/lobby/a.pdf`, { name: 'a.pdf' });
  await share.openAttachment(`${server.api}/m/c/lobby/b.pdf`, { browserOnly: true });
  expect(open).toHaveBeenCalledTimes(2);
  const secret = `${server.api}/m/c/lobby/p_a.pdf`;
  await expect(share.openAttachment(secret)).rejects.toMatchObject({ status: 403 });
  // The count is still 2, so the protected file was refused before the browser was asked.
  expect(open).toHaveBeenCalledTimes(2);
});

test('a voice message is downloaded for playing, and its file is deleted afterwards', async () => {
  const voice = require('@/lib/voice-file') as typeof import('@/lib/voice-file');
  const { forgetSession } = require('@/lib/store/session/session-memory');
  const { setToken } = require('@/lib/api');
  server.join('lobby', 'ann');
  await setToken(server.signIn('ann'));
  const { key } = storeFile(server.world, {
    type: 'audio/mp4',
    bytes: Buffer.from('psst'),
    chat: 'lobby',
    owner: 'u_ann',
    secret: true,
  });
  const url = `${server.api}/m/${key}`;
  const exists = (uri: string) => fs.existsSync(fileURLToPath(uri));
  // Two loads of one address at the same time get a file each, so releasing the first can't take
  // the sound away from the second.
  const [one, two] = await Promise.all([1, 2].map(() => voice.loadVoiceFile(url, true)));
  expect(one!.uri).toMatch(/\/voice-play\/[a-z0-9]+-[a-z0-9]+\.m4a$/);
  expect(fs.readFileSync(fileURLToPath(one!.uri), 'utf8')).toBe('psst');
  one!.release();
  // A second release must do no harm.
  one!.release();
  // release() returns before the file is deleted, so the test gives the deletion a turn of the
  // event loop.
  await new Promise(setImmediate);
  expect([exists(one!.uri), exists(two!.uri)]).toEqual([false, true]);

  const left = two!.uri.replace(/[^/]+$/, 'a-left.m4a'); // from an earlier run
  fs.writeFileSync(fileURLToPath(left), 'x');
  // Deletes what nobody holds: the leftover goes, while the second file, not yet released, stays.
  await voice.deleteStrayVoiceFiles();
  expect([exists(left), exists(two!.uri)]).toEqual([false, true]);
  // Forgetting the session deletes even a file that is still held.
  forgetSession();
  await new Promise(setImmediate);
  expect(exists(two!.uri)).toBe(false);

  // With false the address comes back as it is. The file behind it was deleted above, so loading
  // doesn't depend on its contents.
  const own = await voice.loadVoiceFile(left, false);
  own.release();
  expect(own.uri).toBe(left);
});
