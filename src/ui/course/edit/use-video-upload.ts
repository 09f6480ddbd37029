/*
 * Holds the choice of a video and its qualities, and connects the edit form to the uploads that
 * run outside of it. The hook looks up the running upload by lesson id, so a screen that is opened
 * again finds it. The order is `pick`, then `upload`, which saves an unsaved lesson first to get
 * an id.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';
import { keepAwake } from '@/platform/keep-awake';
import { useOncePerVisit } from '../../kit';
import type { PickedLessonVideo } from '../manage/lesson-upload';
import { fittingQualities, toggledQuality } from '../manage/qualities';
import { cancelUpload, sendLessonVideo, useRunningUpload } from '../manage/running-uploads';
import { pickLessonVideo } from './pick-lesson-video';

/** Stands for an unknown side. */
const ANY_SIDE = 9999;

/**
 * 1920 by 1080 gives 1080. Without a video, or with both sides unknown, it gives 9999.
 */
export const shortestSide = (video: PickedLessonVideo | null): number =>
  Math.min(video?.w ?? ANY_SIDE, video?.h ?? ANY_SIDE);

interface UploadOptions {
  chatId: string;
  /** '' before the first save. */
  lessonId: string;
  title: string;
  /** Saves the lesson's details and returns its id. Null if that failed. */
  save: () => Promise<string | null>;
  reload: () => void;
}

/** Chooses and uploads a video. The upload goes on when the user leaves the screen. */
export function useVideoUpload({ chatId, lessonId, title, save, reload }: UploadOptions) {
  const [video, setVideo] = useState<PickedLessonVideo | null>(null);
  const [qualities, setQualities] = useState(['720', '360']);
  const running = useRunningUpload(lessonId);
  const begin = useOncePerVisit<'pick' | 'upload'>();

  const isSending = running !== undefined;
  // Calls the newest `reload` without making it a dependency, which would restart the effect
  // whenever the function changes.
  const ended = useEffectEvent(reload);
  useEffect(() => {
    if (!isSending) return undefined;
    const release = keepAwake('course-upload');
    return () => {
      release();
      ended();
    };
  }, [isSending]);

  const pick = () =>
    begin('pick', async (stays) => {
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
    begin('upload', async () => {
      if (!video || isSending) return;
      // The new id is taken from `save`, as `lessonId` in this closure is still ''.
      const id = lessonId || (await save());
      if (id === null) return;
      const target = { chatId, lessonId: id, title };
      // Without success the video stays chosen for another try.
      if (await sendLessonVideo(target, video, qualities)) setVideo(null);
    });

  return {
    video,
    qualities,
    toggle: (key: string) => setQualities((chosen) => toggledQuality(chosen, key)),
    running,
    pick,
    upload,
    end: () => cancelUpload(lessonId),
  };
}

export type VideoUpload = ReturnType<typeof useVideoUpload>;
