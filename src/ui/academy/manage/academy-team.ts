import { path } from '@/lib/api';
import { ask } from '@/lib/ask';
import type {
  AcademyCourseRecord,
  AcademyStaffAnswer,
  AcademyStaffRecord,
  Done,
  SupportGroupRecord,
} from '@/lib/records';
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
  const answer = await ask<Partial<AcademyStaffAnswer> | null>('GET', path`/academies/${id}/staff`);
  const isKnown = useStore.getState().myAcademies.some((academy) => academy.id === id);
  if (!isKnown) refreshMe().catch(() => undefined); // a new one, which the account's other screens lack
  return { courses, groups, staff: answer?.staff ?? [] };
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
      ask<Done>('POST', path`/academies/${academy}/courses`, { title, visibility: 'request' }),
  });

/** An instructor as the owner writes them down; without an id they are new. */
export type CoachDraft = Pick<AcademyStaffRecord, 'nickname' | 'email' | 'course_ids'> & {
  id?: string;
};

export const newCoach = (): CoachDraft => ({ email: '', nickname: '', course_ids: [] });

export const saveCoach = (academy: string, { id, email, nickname, course_ids }: CoachDraft) =>
  id === undefined
    ? ask<Done>('POST', path`/academies/${academy}/staff`, { email, nickname, course_ids })
    : ask<Done>('PATCH', path`/academies/${academy}/staff/${id}`, { nickname, course_ids });

export const removeCoach = (academy: string, id: string) =>
  ask<Done>('DELETE', path`/academies/${academy}/staff/${id}`);
