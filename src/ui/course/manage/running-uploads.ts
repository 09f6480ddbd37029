import { useEffect, useEffectEvent } from 'react';
import { create } from 'zustand';
import { t } from '@/i18n';
import { inOnePiece, labelled } from '@/i18n/format';
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { atSignOut } from '@/lib/store/session/session-memory';
import { toast } from '@/lib/toast';
import { askBeforeClosing } from '@/platform/sqlite-tabs';
import {
  isCancelled,
  type LessonPlace,
  type PickedLessonVideo,
  type UploadCancel,
  uploadLessonVideo,
} from './lesson-upload';

interface RunningUpload {
  /** The part sent, from 0 to 1. */
  progress: number;
  /** Another lesson's video is being sent. */
  isWaiting: boolean;
  /** It has been cancelled; the part that is on its way arrives first. */
  isEnding: boolean;
}

/** By lesson: an upload goes on when its screen is left, and whoever comes back finds it. */
const useUploads = create<Readonly<Record<string, RunningUpload>>>(() => ({}));
const cancels = new Map<string, UploadCancel>();

// What is on its way would end with the page.
askBeforeClosing(() => [...cancels.values()].some(({ cancelled }) => !cancelled));

/**
 * One is sent at a time: each keeps a connection to the server busy, and the whole app has six of them in a browser.
 * The others wait here in their order, by lesson.
 */
const waiting = new Map<string, { begin: () => void; giveUp: (reason: Error) => void }>();
let isSending = false;

async function myTurn(lessonId: string): Promise<void> {
  if (isSending)
    await new Promise<void>((begin, giveUp) => waiting.set(lessonId, { begin, giveUp }));
  isSending = true;
}

function nextTurn(): void {
  const [next] = waiting;
  isSending = next !== undefined;
  if (!next) return;
  waiting.delete(next[0]);
  next[1].begin();
}

export const useRunningUpload = (lessonId: string): RunningUpload | undefined =>
  useUploads((uploads) => uploads[lessonId]);

/** What a manager reads of it. */
export const uploadText = ({ progress, isWaiting }: RunningUpload): string =>
  isWaiting
    ? t('course.edit.uploadWaits')
    : t('course.edit.uploadingKeepTheAppOpenLid', { arg1: Math.round(progress * 100) });

/** What the server tells of a lesson is another thing whenever an upload has ended. */
export function useAfterUploads(reload: () => void): void {
  const ended = useEffectEvent(reload);
  useEffect(
    () =>
      useUploads.subscribe((now, before) => {
        if (Object.keys(now).length < Object.keys(before).length) ended();
      }),
    [],
  );
}

const show = (lessonId: string, change: Partial<RunningUpload>) =>
  useUploads.setState(
    ({ [lessonId]: now = { progress: 0, isWaiting: false, isEnding: false } }) => ({
      [lessonId]: { ...now, ...change },
    }),
  );

interface UploadTarget extends LessonPlace {
  title: string;
}

/**
 * Sends a video for a lesson that has none on its way. The user is told what became of it wherever they are by then.
 * Gives whether it has arrived.
 */
export async function sendLessonVideo(
  { chatId, lessonId: id, title }: UploadTarget,
  video: PickedLessonVideo,
  renditions: readonly string[],
): Promise<boolean> {
  const cancel: UploadCancel = { cancelled: false };
  cancels.set(id, cancel);
  show(id, { isWaiting: isSending });
  try {
    await myTurn(id);
    show(id, { isWaiting: false });
    try {
      const onProgress = (progress: number) => show(id, { progress });
      await uploadLessonVideo({ chatId, lessonId: id }, video, renditions, onProgress, cancel);
    } finally {
      nextTurn();
    }
    toast(
      labelled(
        inOnePiece(title),
        t('course.edit.videoUploadedWerePreparingVersionsAtDifferentLid'),
      ),
    );
    return true;
  } catch (error) {
    if (!isCancelled(error) && !cancel.isDeleted)
      toast(labelled(inOnePiece(title), errText(error)), 'err');
    return false;
  } finally {
    cancels.delete(id);
    useUploads.setState(({ [id]: _, ...others }) => others, true);
  }
}

export function cancelUpload(lessonId: string, isDeleted = false): void {
  const cancel = cancels.get(lessonId);
  if (!cancel) return;
  cancel.cancelled = true;
  cancel.isDeleted = isDeleted;
  show(lessonId, { isEnding: true });
  waiting.get(lessonId)?.giveUp(new ApiError(0, 'cancelled'));
  waiting.delete(lessonId);
}

atSignOut(() => [...cancels.keys()].forEach((id) => cancelUpload(id)));
