import type { SecurityOverviewRecord } from '@/lib/records';

/** Adds another page. A student on both keeps their place, with the newer data. */
export function withMoreStudents(
  shown: SecurityOverviewRecord,
  page: SecurityOverviewRecord,
): SecurityOverviewRecord {
  const students = new Map(
    [...shown.students, ...page.students].map((student) => [student.user.id, student]),
  );
  return { ...page, students: [...students.values()] };
}
