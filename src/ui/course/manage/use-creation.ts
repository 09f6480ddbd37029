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

/**
 * Creates lessons once. Where an answer got lost, the next attempt looks for what the server made of the one before,
 * and sends nothing again that has arrived. `send` gives the ids that the server names.
 */
export function useCreation(chatId: string, course: CourseRecord | null) {
  /** The lessons that were there before the answer got lost. */
  const before = useRef<ReadonlySet<string> | null>(null);
  return async (
    drafts: readonly Draft[],
    send: () => Promise<readonly string[]>,
  ): Promise<readonly string[]> => {
    const old = before.current;
    if (old) {
      const { lessons } = await loadCourse(chatId);
      const made = madeOf(
        drafts,
        lessons.filter(({ id }) => !old.has(id)),
      );
      if (made) return made;
    }
    try {
      return await send();
    } catch (error) {
      if (course && !isRefusal(error)) {
        before.current ??= new Set(course.lessons.map(({ id }) => id));
      }
      throw error;
    }
  };
}
