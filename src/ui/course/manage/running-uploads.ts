import { useEffect, useEffectEvent } from 'react';
import { create } from 'zustand';
import { t } from '@/i18n';
import { inOnePiece, labelled } from '@/i18n/format';
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { atSignOut } from '@/lib/store/session/session-memory';
import { toastResult } from '@/lib/toast';
import { askBeforeClosing } from '@/platform/page';
import {
  isCancelled,
  type LessonPlace,
  type PickedLessonVideo,
  type UploadCancel,
  uploadLessonVideo,
} from './lesson-upload';

interface RunningUpload {
  /** The part that has been sent, from 0 to 1. */
  progress: number;
  /** It waits for the upload of another lesson's video. */
  isWaiting: boolean;
  /** It was cancelled, but the current part is still being sent. */
  isEnding: boolean;
}

/** The uploads by lesson. They go on when their screen is left, and show when it opens again. */
const useUploads = create<Readonly<Record<string, RunningUpload>>>(() => ({}));
const cancels = new Map<string, UploadCancel>();

// Uploads would end with the page.
askBeforeClosing(() => [...cancels.values()].some(({ cancelled }) => !cancelled));

/**
 * The uploads that wait, by lesson, in order. One is sent at a time: each keeps a connection busy,
 * and in browsers the whole app has six.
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

/** The text for an upload in the course's management. */
export const uploadText = ({ progress, isWaiting }: RunningUpload): string =>
  isWaiting
    ? t('course.edit.uploadWaits')
    : t('course.edit.uploadingKeepTheAppOpenLid', { arg1: Math.round(progress * 100) });

/** Loads again after each upload, since that changes what the server says about the lesson. */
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
 * Uploads a video for a lesson that has no other upload running. Tells the user the result on any
 * screen. Returns whether it has arrived.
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
    toastResult(
      labelled(
        inOnePiece(title),
        t('course.edit.videoUploadedWerePreparingVersionsAtDifferentLid'),
      ),
    );
    return true;
  } catch (error) {
    if (!isCancelled(error) && !cancel.isDeleted)
      toastResult(labelled(inOnePiece(title), errText(error)), 'err');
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
