/**
 * Android may close the app while the camera or the gallery is open. The purpose of the photos is
 * stored until they arrive, so that the next start can pick them up.
 */
import { Platform } from 'react-native';
import { pickedPictures } from '@/platform/pictures';
import { flushWrites, kvGet, kvSet } from './db';
import type { MessageRecord } from './records';

interface PhotoPurpose {
  chatId: string;
  replyTo: MessageRecord | null;
  /** Names of the pictures already on the device: they may have been chosen for another chat. */
  before: string[];
}

const KEY = 'photosFor';

/** Set while this run waits for its own photos. */
let isAwaited = false;

/** What an earlier run chose photos for, if the app was closed meanwhile. */
export const lostPhotoPurpose = (): PhotoPurpose | null =>
  isAwaited ? null : kvGet<PhotoPurpose>(KEY);

export const forgetPhotoPurpose = (): void => kvSet(KEY, null);

export async function withPhotoPurpose<Photos>(
  purpose: Omit<PhotoPurpose, 'before'>,
  choose: () => Promise<Photos>,
): Promise<Photos> {
  if (Platform.OS !== 'android') return choose();
  isAwaited = true;
  try {
    kvSet(KEY, { ...purpose, before: pickedPictures() });
    await flushWrites().catch(() => undefined);
    return await choose();
  } finally {
    isAwaited = false;
    forgetPhotoPurpose();
  }
}
