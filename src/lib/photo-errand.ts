/**
 * Android may close the app while the camera or the gallery is in front. What the photos are for is noted until they
 * have come, so that the next start can see to it.
 */
import { Platform } from 'react-native';
import { flushWrites, kvGet, kvSet } from './db';
import type { MessageRecord } from './records';

interface PhotoErrand {
  chatId: string;
  replyTo: MessageRecord | null;
}

const KEY = 'photosFor';

export const photoErrand = (): PhotoErrand | null => kvGet<PhotoErrand>(KEY);

export const endPhotoErrand = (): void => kvSet(KEY, null);

export async function withPhotoErrand<Photos>(
  errand: PhotoErrand,
  choose: () => Promise<Photos>,
): Promise<Photos> {
  if (Platform.OS !== 'android') return choose();
  kvSet(KEY, errand);
  await flushWrites().catch(() => undefined);
  try {
    return await choose();
  } finally {
    endPhotoErrand();
  }
}
