import { useRef } from 'react';
import { isRefusal } from '@/lib/api-error';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import { loadCourse } from '../progress';

type Draft = Pick<LessonRecord, 'title' | 'section' | 'about'>;

/** The ids of the lessons that were made of these drafts; null when one is missing. */
function madeOf(drafts: readonly Draft[], lessons: readonly LessonRecord[]): string[] | null {
  const ids = drafts.map(
    ({ title, section, about }) =>
      lessons.find((one) => one.title === title && one.section === section && one.about === about)
        ?.id,
  );
  return ids.every((id) => id !== undefined) ? ids : null;
}

const isNotIn =
  ({ lessons }: CourseRecord) =>
  ({ id }: LessonRecord) =>
    lessons.every((one) => one.id !== id);

/**
 * Creates lessons once. Where an answer got lost, the next attempt looks for what the server made of the one before,
 * and sends nothing again that has arrived. `send` gives the ids that the server names.
 */
export function useCreation(chatId: string, course: CourseRecord | null) {
  /** The course as it was before an answer got lost. */
  const lost = useRef<CourseRecord>(undefined);
  return async (
    drafts: readonly Draft[],
    send: () => Promise<readonly string[]>,
  ): Promise<readonly string[]> => {
    if (lost.current) {
      const { lessons } = await loadCourse(chatId);
      const made = madeOf(drafts, lessons.filter(isNotIn(lost.current)));
      if (made) return made;
    }
    const before = course ?? (await loadCourse(chatId));
    try {
      return await send();
    } catch (error) {
      if (!isRefusal(error)) lost.current ??= before;
      throw error;
    }
  };
}
