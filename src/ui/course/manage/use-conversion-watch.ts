import { useEffect } from 'react';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import type { Load } from '../../kit';

const PAUSE_MS = 5_000;

export const isConverting = ({ video }: LessonRecord): boolean => video?.status === 'processing';

/**
 * Asks again how far the lessons' videos are, until they are ready. A load that fails doesn't end that, and one whose
 * answer got lost on the way isn't waited for to its end: after twice as long each time, another takes its place.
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
  }, [isAwaited, loaded, reload]); // `loaded` is another one after each answer and each failure
}
