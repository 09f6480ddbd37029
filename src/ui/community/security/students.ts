import type { SecurityOverviewRecord } from '@/lib/records';

/** The further page's news count; who is in both stays in place. */
export function withMoreStudents(
  shown: SecurityOverviewRecord,
  page: SecurityOverviewRecord,
): SecurityOverviewRecord {
  const students = new Map(
    [...shown.students, ...page.students].map((student) => [student.user.id, student]),
  );
  return { ...page, students: [...students.values()] };
}
