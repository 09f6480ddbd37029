import type { FileItemRecord, FilesPageRecord } from '@/lib/records';
import { appendChatFiles, chatFilesCursor, type FilesPage, refreshed } from '@/ui/files/pages';
import { fileRetentionCue, fileRetentionPolicy } from '@/ui/files/retention';
import { aMessage } from '../../records';

const DAY = 86_400_000;
const aFile = (id: number, fields: Partial<FileItemRecord> = {}): FileItemRecord => ({
  id: `f${id}`,
  kind: 'image',
  url: `https://x.test/${id}.jpg`,
  size: 1,
  created_at: id,
  seq: id,
  private: false,
  archived: false,
  ...fields,
});

test.each([
  [40, null, 40],
  [40, 40, null],
  [0, null, null],
  [-3, null, null],
  [1.5, null, null],
  ['7', null, null],
  [undefined, null, null],
])('a page that names %j after %j goes on from %j', (next, before, cursor) => {
  expect(chatFilesCursor('media', { next } as FilesPageRecord, before)).toBe(cursor);
});

test('links go on from the last message of a full page', () => {
  const messages = Array.from({ length: 40 }, (_, i) => aMessage({ seq: 90 - i }));
  expect(chatFilesCursor('links', { messages })).toBe(51);
  expect(chatFilesCursor('links', { messages: messages.slice(1) })).toBe(null);
});

test('a file that comes again keeps its place and takes its latest form', () => {
  const newer = aFile(2, { archived: true });
  expect(appendChatFiles([aFile(1), aFile(2)], [newer, aFile(3)])).toEqual([
    aFile(1),
    newer,
    aFile(3),
  ]);
});

describe('whoever comes back to the library', () => {
  const files = (...ids: number[]) => ids.map((id) => aFile(id));
  const page = (ids: number[], next: number | null): FilesPage => ({ files: files(...ids), next });
  const shown = page([6, 5, 4, 3, 2], 2);
  test.each<[string, FilesPage, FilesPage]>([
    ['finds the further pages, without what is gone', page([7, 6, 4], 4), page([7, 6, 4, 3, 2], 2)],
    ['begins anew after too much news', page([12, 11, 10], 9), page([12, 11, 10], 9)],
    ['sees that the rest was deleted', page([6, 5], null), page([6, 5], null)],
  ])('%s', (_, fresh, expected) => {
    const { files: now, next } = refreshed(shown, fresh);
    expect({ files: now, next }).toEqual(expected);
  });
});

test('how long files are kept: the page of files says it first, then the storage', () => {
  expect(fileRetentionPolicy(null, { ttl_days: 30 }, { ttl_days: 60 }).ttlDays).toBe(60);
  const sizes = fileRetentionPolicy(null, { storage_v2: false }, { storage_v2: true });
  expect(sizes).toEqual({ storageV2: false, ttlDays: 90, retentionDays: undefined });
  const forEver = fileRetentionPolicy({ retention_days: null }, { retention_days: 9 });
  expect(forEver.retentionDays).toBe(null);
});

test.each<[string, Partial<FileItemRecord>, boolean, unknown]>([
  ['that went an hour ago', { expires_at: 10 * DAY - 1 }, false, { kind: 'expiry', days: 0 }],
  ['that goes in an hour', { expires_at: 10 * DAY + 1 }, false, { kind: 'expiry', days: 1 }],
  ['in the archive', { archived: true }, true, { kind: 'permanent' }],
  ['that is a document', { kind: 'file' }, true, { kind: 'permanent' }],
  ['in its first size', { original_until: 12 * DAY }, true, { kind: 'original', days: 2 }],
  ['that has shrunk', { original_until: 9 * DAY }, true, null],
])('a file %s', (_, fields, storageV2, cue) => {
  expect(fileRetentionCue(aFile(1, fields), storageV2, 10 * DAY)).toEqual(cue);
});
