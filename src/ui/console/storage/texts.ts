/*
 * Turns storage figures, modes and group names into the texts that the storage screens show.
 * Formatting is kept apart from the requests: a missing figure becomes a dash here, and a title is
 * simplified for display while the record keeps the exact one. `METRICS` pairs each figure with
 * its label and its reader, so a screen can go through the list without knowing the record's
 * fields.
 */
import { formatNumber, t, type TextKey } from '@/i18n';
import { countLabel, fileSize } from '@/i18n/format';
import { inOneLine, withoutDirectionMarks } from '@/i18n/text';
import type { StorageGroupRecord, StorageMode } from '@/lib/records';

const MODES: Record<StorageMode, TextKey> = {
  off: 'storage.modeOff',
  dry: 'storage.modeDry',
  on: 'storage.modeOn',
};
export const modeText = (mode: StorageMode): string => t(MODES[mode]);

/**
 * 1023 is still written as a plain number of bytes; from 1024 on, `fileSize` picks the form.
 */
export const bytesText = (bytes: number): string =>
  bytes < 1024 ? t('storage.bytes', { size: formatNumber(bytes) }) : fileSize(bytes);

/** How long a group's attachments are kept. */
export const retentionText = (days: number | null | undefined): string =>
  t('storage.retentionCurrent', {
    duration: typeof days === 'number' ? countLabel(days, 'day') : t('storage.retentionForever'),
  });

/** A group's name as shown. Requests need its exact title, with direction marks. */
export const nameOf = ({ title }: StorageGroupRecord): string =>
  inOneLine(withoutDirectionMarks(title));

export type SortKey = 'title' | 'media' | 'messages' | 'files' | 'original' | 'small';

interface Metric {
  key: Exclude<SortKey, 'title'>;
  label: TextKey;
  read: (group: StorageGroupRecord) => string;
}

/** Returns a dash for a figure that the server doesn't send. */
const written = (count: number | null | undefined, write: (count: number) => string): string =>
  count == null ? '–' : write(count);

export const METRICS: readonly Metric[] = [
  {
    key: 'media',
    label: 'storage.messageMedia',
    // Prefers the total that the server sends. Otherwise it adds the two parts, but only if both
    // are known: 3000 and 500 give 3500, while 3000 and null give a dash instead of a total that
    // is too low. A part of 0 counts as known.
    read: ({ media_bytes: all, original_bytes: original, small_bytes: small }) =>
      written(all ?? (original == null || small == null ? undefined : original + small), bytesText),
  },
  {
    key: 'messages',
    label: 'storage.messages',
    read: ({ message_count: count }) => written(count, formatNumber),
  },
  {
    key: 'files',
    label: 'storage.files',
    read: ({ file_count: count }) => written(count, formatNumber),
  },
  {
    key: 'original',
    label: 'storage.original',
    read: ({ original_bytes: bytes }) => written(bytes, bytesText),
  },
  {
    key: 'small',
    label: 'storage.small',
    read: ({ small_bytes: bytes }) => written(bytes, bytesText),
  },
];
