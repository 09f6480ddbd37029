/*
 * Covers how the file library pages and how it hints at a file's lifetime. The paging functions
 * pick the cursor for the next request, join a further page to the list and merge a fresh first
 * page into what is shown. The retention functions first settle one policy from several sources,
 * then derive a file's hint from its dates, its kind and the current time.
 */
import type { FileItemRecord, FilesPageRecord } from '@/lib/records';
import { appendChatFiles, chatFilesCursor, type FilesPage, refreshed } from '@/ui/files/pages';
import { fileRetentionCue, fileRetentionPolicy } from '@/ui/files/retention';
import { aMessage } from '../../records';

const DAY = 86_400_000;
/**
 * One number gives the id, the time and the sequence, so a higher number is a newer file.
 */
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

// Only a positive whole number continues the list. A cursor equal to the one just used ends it, as
// 40 after 40 would load the same page again.
test.each([
  [40, null, 40],
  [40, 40, null],
  [0, null, null],
  [-3, null, null],
  [1.5, null, null],
  ['7', null, null],
  [undefined, null, null],
])('a page with the next cursor %j, loaded from %j, continues from %j', (next, before, cursor) => {
  expect(chatFilesCursor('media', { next } as FilesPageRecord, before)).toBe(cursor);
});

test('the links tab loads its next page from the last message of a full page', () => {
  // The 40 messages run from 90 down to 51, so 51 is the next cursor. With 39 the page isn't full,
  // which means that nothing older follows.
  const messages = Array.from({ length: 40 }, (_, i) => aMessage({ seq: 90 - i }));
  expect(chatFilesCursor('links', { messages })).toBe(51);
  expect(chatFilesCursor('links', { messages: messages.slice(1) })).toBe(null);
});

test('a file that is loaded again keeps its place and takes the newest data', () => {
  const newer = aFile(2, { archived: true });
  expect(appendChatFiles([aFile(1), aFile(2)], [newer, aFile(3)])).toEqual([
    aFile(1),
    newer,
    aFile(3),
  ]);
});

describe('refreshing the file library', () => {
  const files = (...ids: number[]) => ids.map((id) => aFile(id));
  const page = (ids: number[], next: number | null): FilesPage => ({ files: files(...ids), next });
  const shown = page([6, 5, 4, 3, 2], 2);
  // The fresh page is complete down to its cursor. In the first case 5 is absent although it lies
  // above 4, so it was deleted, while 3 and 2 lie below and stay with their old cursor 2. In the
  // second, files between 10 and 6 may be unknown, so keeping the old ones could hide a gap. In
  // the third, null says that nothing older exists.
  test.each<[string, FilesPage, FilesPage]>([
    ['keeps further pages, without deleted files', page([7, 6, 4], 4), page([7, 6, 4, 3, 2], 2)],
    ['starts again after too many new files', page([12, 11, 10], 9), page([12, 11, 10], 9)],
    ['drops the rest if it was deleted', page([6, 5], null), page([6, 5], null)],
  ])('%s', (_, fresh, expected) => {
    const { files: now, next } = refreshed(shown, fresh);
    expect({ files: now, next }).toEqual(expected);
  });
});

test('the retention time comes from the page of files, else from the storage', () => {
  // The order of the sources differs by field: the third argument wins for `ttl_days`, the second
  // for `storage_v2`. Without a given `ttl_days` it is 90.
  expect(fileRetentionPolicy(null, { ttl_days: 30 }, { ttl_days: 60 }).ttlDays).toBe(60);
  const sizes = fileRetentionPolicy(null, { storage_v2: false }, { storage_v2: true });
  expect(sizes).toEqual({ storageV2: false, ttlDays: 90, retentionDays: undefined });
  // An explicit null means no limit and must not fall through to the 9, as a missing value would.
  const forEver = fileRetentionPolicy({ retention_days: null }, { retention_days: 9 });
  expect(forEver.retentionDays).toBe(null);
});

// The current time is 10 days. Remaining time is rounded up, so one millisecond more gives 1 day
// and one less gives 0. An original kept until day 12 has 2 days left; once that time has passed
// there is no hint.
test.each<[string, Partial<FileItemRecord>, boolean, unknown]>([
  ['that has just expired', { expires_at: 10 * DAY - 1 }, false, { kind: 'expiry', days: 0 }],
  ['that expires within a day', { expires_at: 10 * DAY + 1 }, false, { kind: 'expiry', days: 1 }],
  ['in the archive', { archived: true }, true, { kind: 'permanent' }],
  ['that is a document', { kind: 'file' }, true, { kind: 'permanent' }],
  ['in its original size', { original_until: 12 * DAY }, true, { kind: 'original', days: 2 }],
  ['that was already reduced', { original_until: 9 * DAY }, true, null],
])('the retention hint of a file %s', (_, fields, storageV2, cue) => {
  expect(fileRetentionCue(aFile(1, fields), storageV2, 10 * DAY)).toEqual(cue);
});
