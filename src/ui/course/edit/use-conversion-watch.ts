import { useEffect } from 'react';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import type { Load } from '../../kit';

const PAUSE_MS = 5_000;

/** Asks again how far a lesson's video is, until it is ready; a load that fails doesn't end that. */
export function useConversionWatch(
  lesson: LessonRecord | undefined,
  { loaded, reload }: Load<CourseRecord>,
): boolean {
  const isConverting = lesson?.video?.status === 'processing';
  useEffect(() => {
    if (!isConverting) return undefined;
    const timer = setTimeout(reload, PAUSE_MS);
    return () => clearTimeout(timer);
  }, [isConverting, loaded, reload]); // `loaded` is another one after each answer and each failure
  return isConverting;
}
