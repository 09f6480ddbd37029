import { create } from 'zustand';
import { atSignOut } from '@/lib/store/session/session-memory';
import { type PickedLessonVideo, type UploadCancel, uploadLessonVideo } from './lesson-upload';

interface RunningUpload {
  /** The part sent, from 0 to 1. */
  progress: number;
  /** It has been cancelled; the part that is on its way arrives first. */
  isEnding: boolean;
}

/** By lesson: an upload goes on when its screen is left, and whoever comes back finds it. */
const useUploads = create<Readonly<Record<string, RunningUpload>>>(() => ({}));
const cancels = new Map<string, UploadCancel>();
atSignOut(() => cancels.forEach((cancel) => (cancel.cancelled = true)));

export const useRunningUpload = (lessonId: string): RunningUpload | undefined =>
  useUploads((uploads) => uploads[lessonId]);

const show = (lessonId: string, change: Partial<RunningUpload>) =>
  useUploads.setState(({ [lessonId]: now = { progress: 0, isEnding: false } }) => ({
    [lessonId]: { ...now, ...change },
  }));

/** Sends a video for a lesson that has none on its way. */
export async function sendLessonVideo(
  lessonId: string,
  video: PickedLessonVideo,
  renditions: readonly string[],
): Promise<void> {
  const cancel = { cancelled: false };
  cancels.set(lessonId, cancel);
  show(lessonId, {});
  try {
    const onProgress = (progress: number) => show(lessonId, { progress });
    await uploadLessonVideo(lessonId, video, renditions, onProgress, cancel);
  } finally {
    cancels.delete(lessonId);
    useUploads.setState(({ [lessonId]: _, ...others }) => others, true);
  }
}

export function cancelUpload(lessonId: string): void {
  const cancel = cancels.get(lessonId);
  if (!cancel) return;
  cancel.cancelled = true;
  show(lessonId, { isEnding: true });
}
