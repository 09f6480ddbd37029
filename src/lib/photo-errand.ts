/**
 * Android may close the app while the camera or the gallery is in front. What the photos are for is noted until they
 * have come, so that the next start can see to it.
 */
import { Platform } from 'react-native';
import { pickedPictures } from '@/platform/pictures';
import { flushWrites, kvGet, kvSet } from './db';
import type { MessageRecord } from './records';

interface PhotoErrand {
  chatId: string;
  replyTo: MessageRecord | null;
  /** The names of the pictures that lay on the device already: they may have been chosen for another chat. */
  before: string[];
}

const KEY = 'photosFor';

/** This run waits for its photos: they come by themselves. */
let isAwaited = false;

/** What an earlier run was choosing photos for. */
export const lostErrand = (): PhotoErrand | null => (isAwaited ? null : kvGet<PhotoErrand>(KEY));

export const endPhotoErrand = (): void => kvSet(KEY, null);

export async function withPhotoErrand<Photos>(
  errand: Omit<PhotoErrand, 'before'>,
  choose: () => Promise<Photos>,
): Promise<Photos> {
  if (Platform.OS !== 'android') return choose();
  isAwaited = true;
  try {
    kvSet(KEY, { ...errand, before: pickedPictures() });
    await flushWrites().catch(() => undefined);
    return await choose();
  } finally {
    isAwaited = false;
    endPhotoErrand();
  }
}
