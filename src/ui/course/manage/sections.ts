import type { CourseRecord } from '@/lib/records';

/** The course's existing sections, in its order. */
export const sectionsOf = ({ lessons }: CourseRecord): string[] => [
  ...new Set(lessons.map(({ section }) => section).filter((section) => section !== '')),
];
