import type { CourseRecord } from '@/lib/records';

/** The sections that a course has already, in its order. */
export const sectionsOf = ({ lessons }: CourseRecord): string[] => [
  ...new Set(lessons.map(({ section }) => section).filter((section) => section !== '')),
];
