import { ask } from '@/lib/ask';
import type { AcademyCourseRecord, AcademyStaffRecord, SupportGroupRecord } from '@/lib/records';
import { refreshMe, useStore } from '@/lib/store';
import { sendOnce } from '@/lib/store/delivery/send-once';
import { loadAcademy } from '../load-academy';

/** What the owner of an academy runs. */
export interface AcademyTeam {
  courses: AcademyCourseRecord[];
  groups: SupportGroupRecord[];
  staff: AcademyStaffRecord[];
}

export async function loadTeam(id: string): Promise<AcademyTeam> {
  const { courses, chats: groups } = await loadAcademy(id);
  const answer = await ask('GET /academies/:id/staff', { id });
  const isKnown = useStore.getState().myAcademies.some((academy) => academy.id === id);
  if (!isKnown) refreshMe().catch(() => undefined); // a new one, which the account's other screens lack
  return { courses, groups, staff: answer.staff };
}

/** Adds a course with its group. `courses` are those that the academy has. */
export const addCourse = (
  academy: string,
  title: string,
  courses: readonly AcademyCourseRecord[],
): Promise<void> =>
  sendOnce({
    key: JSON.stringify([academy, title]),
    before: courses.map(({ id }) => id),
    isMade: async (before) =>
      (await loadAcademy(academy)).courses.some(
        (course) => !before.includes(course.id) && course.title.trim() === title.trim(),
      ),
    send: () =>
      ask('POST /academies/:id/courses', { id: academy, body: { title, visibility: 'request' } }),
  });

/** An instructor as the owner writes them down; without an id they are new. */
export type CoachDraft = Pick<AcademyStaffRecord, 'nickname' | 'email' | 'course_ids'> & {
  id?: string;
};

export const newCoach = (): CoachDraft => ({ email: '', nickname: '', course_ids: [] });

export const saveCoach = (academy: string, { id, email, nickname, course_ids }: CoachDraft) =>
  id === undefined
    ? ask('POST /academies/:id/staff', { id: academy, body: { email, nickname, course_ids } })
    : ask('PATCH /academies/:id/staff/:staff', {
        id: academy,
        staff: id,
        body: { nickname, course_ids },
      });

export const removeCoach = (academy: string, id: string) =>
  ask('DELETE /academies/:id/staff/:staff', { id: academy, staff: id });
