import { useEffect, useRef, useState } from 'react';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { keepAwake } from '@/platform/keep-awake';
import { toast, useOncePerVisit } from '../../kit';
import {
  isCancelled,
  type PickedLessonVideo,
  type UploadCancel,
  uploadLessonVideo,
} from '../manage/lesson-upload';
import { fittingQualities, toggledQuality } from '../manage/qualities';
import { pickLessonVideo } from './pick-lesson-video';

/** Of a side that isn't known. */
const ANY_SIDE = 9999;

export const shortestSide = (video: PickedLessonVideo | null): number =>
  Math.min(video?.w ?? ANY_SIDE, video?.h ?? ANY_SIDE);

interface UploadOptions {
  /** Gives the lesson's id, of a new one once it is saved; null when that failed. */
  saved: () => Promise<string | null>;
  reload: () => void;
}

/** A video that is chosen and sent. Whoever leaves the screen doesn't end that. */
export function useVideoUpload({ saved, reload }: UploadOptions) {
  const [video, setVideo] = useState<PickedLessonVideo | null>(null);
  const [qualities, setQualities] = useState(['720', '360']);
  /** The part sent, from 0 to 1; null while nothing is being sent. */
  const [progress, setProgress] = useState<number | null>(null);
  const [isEnding, setIsEnding] = useState(false);
  const cancel = useRef<UploadCancel>(undefined);
  const once = useOncePerVisit<'pick' | 'upload'>();

  const isSending = progress !== null;
  useEffect(() => (isSending ? keepAwake('course-upload') : undefined), [isSending]);

  const pick = () =>
    once('pick', async (stays) => {
      try {
        const picked = await pickLessonVideo();
        if (!picked) return;
        setVideo(picked);
        setQualities((chosen) => fittingQualities(chosen, shortestSide(picked)));
      } catch (error) {
        if (stays()) toast(errText(error), 'err');
      }
    });

  const upload = () =>
    once('upload', async (stays) => {
      if (!video) return;
      const lessonId = await saved();
      if (lessonId === null) return;
      const mine = { cancelled: false };
      cancel.current = mine;
      setProgress(0);
      try {
        await uploadLessonVideo(lessonId, video, qualities, setProgress, mine);
        setVideo(null);
        if (stays()) toast(t('course.edit.videoUploadedWerePreparingVersionsAtDifferentLid'));
      } catch (error) {
        if (stays() && !isCancelled(error)) toast(errText(error), 'err');
      } finally {
        setProgress(null);
        setIsEnding(false);
        reload();
      }
    });

  return {
    video,
    qualities,
    toggle: (key: string) => setQualities((chosen) => toggledQuality(chosen, key)),
    progress,
    pick,
    upload,
    /** The part that is on its way arrives first. */
    isEnding,
    end: () => {
      if (!cancel.current) return;
      cancel.current.cancelled = true;
      setIsEnding(true);
    },
  };
}

export type VideoUpload = ReturnType<typeof useVideoUpload>;
