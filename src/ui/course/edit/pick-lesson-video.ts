/*
 * Takes a video from the gallery through permission, size check and removal of its location, and
 * returns what the upload needs. A null result means that there is nothing to send.
 */
import { t } from '@/i18n';
import { galleryPermission } from '@/lib/share';
import { toast } from '@/lib/toast';
import { eraseLocation } from '@/lib/video-location';
import { fileSize } from '@/platform/files';
import { pickVideo } from '@/platform/photo-picker';
import type { PickedLessonVideo } from '../manage/lesson-upload';

/**
 * In bytes: 8,589,934,592. A file of exactly this size is still accepted.
 */
const LARGEST = 8 * 1024 ** 3;

const refuse = (text: string) => {
  toast(text, 'err');
  return null;
};

/** Lets the user choose a video for a lesson. Returns null without one, and shows the reason. */
export async function pickLessonVideo(): Promise<PickedLessonVideo | null> {
  const { granted } = await galleryPermission();
  if (!granted) return refuse(t('course.edit.allowAccessToVideosLid'));
  const picked = await pickVideo();
  if (!picked) return null;
  const { uri, width, height, duration = 0, mimeType, fileName = '' } = picked;
  // The file is measured only if the picker gave no size. A size of 0 is refused below.
  const size = picked.fileSize ?? (await fileSize(uri));
  if (!size) return refuse(t('course.edit.couldntDetermineTheVideoSizeLid'));
  if (size > LARGEST) return refuse(t('course.edit.theVideoExceeds8GbLid'));
  await eraseLocation(uri);
  // Decides the type only when the picker named none.
  const isMov = /\.mov$/i.test(uri) || /\.mov$/i.test(fileName);
  return {
    uri,
    size,
    mime: mimeType || (isMov ? 'video/quicktime' : 'video/mp4'),
    duration: Math.round(duration / 1000),
    w: width || undefined,
    h: height || undefined,
  };
}
