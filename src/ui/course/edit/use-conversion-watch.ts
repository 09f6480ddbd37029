import { useEffect } from 'react';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import type { Load } from '../../kit';

const PAUSE_MS = 5_000;

/**
 * Asks again how far a lesson's video is, until it is ready. A load that fails doesn't end that, and one whose answer
 * got lost on the way isn't waited for to its end: after twice as long each time, another takes its place.
 */
export function useConversionWatch(
  lesson: LessonRecord | undefined,
  { loaded, reload }: Load<CourseRecord>,
): boolean {
  const isConverting = lesson?.video?.status === 'processing';
  useEffect(() => {
    if (!isConverting) return undefined;
    let timer: ReturnType<typeof setTimeout>;
    const askAfter = (pause: number) => {
      timer = setTimeout(() => {
        reload();
        askAfter(pause * 2);
      }, pause);
    };
    askAfter(PAUSE_MS);
    return () => clearTimeout(timer);
  }, [isConverting, loaded, reload]); // `loaded` is another one after each answer and each failure
  return isConverting;
}
