import { useEffect } from 'react';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import type { Load } from '../../kit';

const PAUSE_MS = 5_000;

export const isConverting = ({ video }: LessonRecord): boolean => video?.status === 'processing';

/**
 * Loads the course again and again until the lessons' videos are converted, also after a failed
 * load. If an answer is lost, it doesn't wait for the timeout: the next load replaces it, after
 * twice the time.
 */
export function useConversionWatch(
  lessons: readonly LessonRecord[],
  { loaded, reload }: Load<CourseRecord>,
): void {
  const isAwaited = lessons.some(isConverting);
  useEffect(() => {
    if (!isAwaited) return undefined;
    let timer: ReturnType<typeof setTimeout>;
    const askAfter = (pause: number) => {
      timer = setTimeout(() => {
        reload();
        askAfter(pause * 2);
      }, pause);
    };
    askAfter(PAUSE_MS);
    return () => clearTimeout(timer);
  }, [isAwaited, loaded, reload]); // `loaded` is a new object after each answer and each failure
}
