/*
 * Runs the download of originals against a local server, with Ann signed in and one image by Bob
 * in the lobby. The download and the gallery are replaced: the first writes the server's answer to
 * a temporary file, the second keeps the text of what it is given. Between the two, a test can
 * change the server's state through a hook. The later tests ask for permission to download, which
 * depends on the chat and on the source.
 */
import fs from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';
import type { ChatRecord } from '@/lib/records';
import { type LocalServer, startServer } from '../../../server';
import { keepingOf } from '../../../server/api/file';
import { storeFile } from '../../../server/api/media';
import { aChat } from '../../records';
import { signIn, stopClock } from '../store/live-phone';

/** The contents of the files that were saved to the gallery. */
const gallery: string[] = [];
/**
 * The file is read at once, because its temporary folder is gone when the download ends. The name
 * starts with "mock" since Jest moves jest.mock above the other code and lets its factory use
 * outer variables with that prefix.
 */
const mockSave = async (uri: string) => {
  gallery.push(fs.readFileSync(fileURLToPath(uri), 'utf8'));
};
jest.mock('expo-media-library', () => ({
  requestPermissionsAsync: async () => ({ granted: true }),
  Asset: { create: (uri: string) => mockSave(uri) },
}));

/** Runs during the device's download. */
let meanwhile = () => {};
let folder = '';
// Notes the temporary folder for the tests and runs the hook after the file is written but before
// the caller goes on, so a change on the server falls between the download and the saving.
require('../../file-system').default.downloadFileAsync = async (
  url: string,
  { uri }: { uri: string },
) => {
  folder = path.dirname(fileURLToPath(uri));
  fs.writeFileSync(fileURLToPath(uri), await (await fetch(url)).text());
  meanwhile();
  return uri;
};

const ORIGINAL_DAYS = 30;
let server: LocalServer;
let originals: typeof import('@/lib/share/original');
let uri = '';
let store: Awaited<ReturnType<typeof signIn>>;
beforeAll(async () => {
  stopClock();
  server = await startServer();
  server.join('lobby', 'ann');
  const bytes = Buffer.from('every grain of it');
  const { key } = storeFile(server.world, {
    type: 'image/jpeg',
    bytes,
    chat: 'lobby',
    owner: 'u_bob',
  });
  // The first message of the lobby, so its seq is 1, the number that source() and the case that
  // changes the media's size rely on.
  server.write('lobby', 'bob', '', { kind: 'image', media: { key, size: bytes.length } });
  keepingOf(server.world).set('lobby', { originalDays: ORIGINAL_DAYS });
  uri = `${server.api}/m/${key}`;
  store = await signIn(server, 'ann');
  await store.sync(true);
  originals = require('@/lib/share/original');
});
// Logging out comes first, while the server can still answer.
afterAll(async () => {
  await store.logout();
  await server.close();
});
// Without this reset, the change of an earlier case would run again during the next download.
beforeEach(() => {
  meanwhile = () => {};
  gallery.length = 0;
});

/**
 * A function, since uri is not set until beforeAll has run. The file id is the last part of the
 * address up to its first dot.
 */
const source = () => {
  const fileId = uri.split('/').at(-1)!.split('.')[0]!;
  return { chatId: 'lobby', seq: 1, uri, fileId };
};

test('the original is saved to the gallery, and its temporary copy is deleted', async () => {
  expect(await originals.originalDeadline(source(), 'u_ann')).toBeGreaterThan(Date.now());
  await originals.downloadOriginal(source());
  expect(gallery).toEqual(['every grain of it']);
  expect(folder).toContain('original-downloads');
  expect(fs.existsSync(folder)).toBe(false);
});

// Each case makes its change when called and returns the function that undoes it, because the
// tests share one server.
test.each<[string, () => () => void]>([
  [
    'replaced meanwhile',
    () => {
      // The image has 17 bytes. With 3 in the message, the downloaded file no longer matches it.
      const { media } = server.message('lobby', 1);
      const { size } = media!;
      media!.size = 3;
      return () => (media!.size = size);
    },
  ],
  [
    'deleted by the server meanwhile',
    () => {
      keepingOf(server.world).delete('lobby');
      return () => keepingOf(server.world).set('lobby', { originalDays: ORIGINAL_DAYS });
    },
  ],
])('an original that is %s is not saved', async (_, change) => {
  let restore = () => {};
  meanwhile = () => (restore = change());
  // The error is caught as a value so that the server is restored before any expectation can fail.
  // If the download succeeded, failure would be undefined and the text below would not match.
  const failure = await originals.downloadOriginal(source()).catch((error: unknown) => error);
  restore();
  expect(originals.originalDownloadError(failure)).toBe('The original is no longer available.');
  expect(gallery).toEqual([]);
  expect(fs.existsSync(folder)).toBe(false);
});

test('an original is refused for another file of the message, and for another account', async () => {
  const other = { ...source(), fileId: 'f_other' };
  await expect(originals.downloadOriginal(other)).rejects.toMatchObject({ status: 410 });
  // Ann is the one signed in, so asking on behalf of u_bob gives no deadline.
  expect(await originals.originalDeadline(source(), 'u_bob')).toBe(null);
});

// The fields are laid over the defaults of aChat, whose empty case is a plain member. An owner's
// role doesn't lift locked content or the limits of a support chat, whereas an admin may download
// in a paid chat.
test.each<[string, Partial<ChatRecord>, boolean]>([
  ['a member', {}, true],
  ['a former member', { role: null }, false],
  ['a member of a paid chat', { paid: true }, false],
  ['the admin of a paid chat', { paid: true, role: 'admin' }, true],
  ['a member where saving is blocked', { no_save: true }, false],
  ['anybody where the content is locked', { locked_content: true, role: 'owner' }, false],
  ['anybody in a support chat', { parent: { id: 'x', title: 'x' }, role: 'owner' }, false],
])('whether originals can be downloaded by %s', (_, chat, may) => {
  expect(originals.canDownloadOriginal(aChat(chat), source())).toBe(may);
});

test('only the app’s own public files have an original', () => {
  const may = (changes: object) =>
    originals.canDownloadOriginal(aChat(), { ...source(), ...changes });
  expect(may({ uri: `${server.api}/m/c/lobby/p_1.jpg` })).toBe(false);
  expect(may({ uri: `${server.api}/m/c/other/f1.jpg` })).toBe(false);
  expect(may({ uri: `${server.api}/m/c/lobby/../f1.jpg` })).toBe(false);
  expect(may({ uri: 'https://elsewhere.test/f1.jpg' })).toBe(false);
  expect(may({ seq: 2 ** 52 })).toBe(false);
});
