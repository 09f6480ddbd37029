/*
 * Loads what an academy's owner manages and carries out the changes to it. The team is put
 * together from the academy's page and its staff list. Additions go through once, together with a
 * way to recognise in a freshly loaded list what an earlier attempt has made; edits and removals
 * name their target by id and go through carryOut. saveCoach chooses between adding and editing by
 * the draft's id.
 */
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { addition, sameText } from '@/lib/deeds';
import { doneBefore, once } from '@/lib/doubt';
import type { AcademyCourseRecord, AcademyStaffRecord, SupportGroupRecord } from '@/lib/records';
import { refreshMe, useStore } from '@/lib/store';
import { loadAcademy } from '../load-academy';

export interface Teacher extends AcademyStaffRecord {
  email: string;
  course_ids: string[];
}

/** What an academy's owner manages. */
export interface AcademyTeam {
  courses: AcademyCourseRecord[];
  groups: SupportGroupRecord[];
  staff: Teacher[];
}

/**
 * Fills a missing email with '' and missing course ids with [], so that code using a Teacher can
 * call trim or includes without checking first.
 */
async function staffOf(academy: string): Promise<Teacher[]> {
  const { staff } = await ask('GET /academies/:id/staff', { id: academy });
  return staff.map((one) => ({
    ...one,
    email: one.email ?? '',
    course_ids: one.course_ids ?? [],
  }));
}

/**
 * The staff is requested after the academy has arrived, and a failure of either rejects the whole
 * load, so a team is never returned in part.
 */
export async function loadTeam(id: string): Promise<AcademyTeam> {
  const { courses, chats: groups } = await loadAcademy(id);
  const staff = await staffOf(id);
  const isKnown = useStore.getState().myAcademies.some((academy) => academy.id === id);
  // Not awaited, and a failure is dropped, because the team can be shown without it.
  if (!isKnown) refreshMe().catch(() => undefined); // a new academy, missing on other screens
  return { courses, groups, staff };
}

/**
 * Asks the server again on each call, so the search for an already added course doesn't work on an
 * old list.
 */
const coursesOf = async (academy: string) => (await loadAcademy(academy)).courses;

/** Adds a course with its group. */
export const addCourse = (academy: string, title: string) =>
  once(
    'POST /academies/:id/courses',
    { id: academy, body: { title, visibility: 'request' } },
    addition(
      `course of ${academy}`,
      () => coursesOf(academy),
      (course, { body }) => sameText(course.title, body.title),
    ),
  );

/** An instructor as edited by the owner. New ones have no id. */
export type CoachDraft = Pick<Teacher, 'nickname' | 'email' | 'course_ids'> & {
  id?: string;
};

/**
 * A function and not a constant, because InstructorSheet tells one opening from the next by object
 * identity.
 */
export const newCoach = (): CoachDraft => ({ email: '', nickname: '', course_ids: [] });

/**
 * The email isn't sent, so it stays as it is. The course ids are the full new choice and not just
 * the difference.
 */
const editCoach = (academy: string, staff: string, { nickname, course_ids }: CoachDraft) =>
  carryOut('PATCH /academies/:id/staff/:staff', {
    id: academy,
    staff,
    body: { nickname, course_ids },
  });

/**
 * Addresses are compared trimmed and in lower case, so ' A@B ' and 'a@b' count as the same
 * instructor.
 */
function addCoach(academy: string, draft: CoachDraft) {
  const { email, nickname, course_ids } = draft;
  const addressOf = (one: { email: string }) => one.email.trim().toLowerCase();
  return once(
    'POST /academies/:id/staff',
    { id: academy, body: { email, nickname, course_ids } },
    {
      about: `instructor of ${academy}`,
      corrects: true,
      duplicates: true,
      // Remembers who was on the staff beforehand, so that someone who was already there isn't
      // taken for the result of this request.
      before: async () => (await staffOf(academy)).map(({ id }) => id),
      // Looks for a person who is new since before and has one of the sent addresses. With s1
      // before and s1 and s2 now, s2 is found if its address was sent. Nobody found gives null. A
      // match with an address other than the draft's gives doneBefore, and a match with the
      // draft's is brought up to date and returned.
      made: async (before, sent) => {
        const addresses = sent.map(({ body }) => addressOf(body));
        const found = (await staffOf(academy)).find(
          (one) => !before.includes(one.id) && addresses.includes(addressOf(one)),
        );
        if (!found) return null;
        if (addressOf(found) !== addressOf(draft)) return doneBefore();
        await editCoach(academy, found.id, draft); // the draft may have a new name or courses
        return found;
      },
    },
  );
}

/**
 * Tests for undefined, as that is how a draft from newCoach differs from one made of an existing
 * person.
 */
export const saveCoach = (academy: string, draft: CoachDraft) =>
  draft.id === undefined ? addCoach(academy, draft) : editCoach(academy, draft.id, draft);

export const removeCoach = (academy: string, id: string) =>
  carryOut('DELETE /academies/:id/staff/:staff', { id: academy, staff: id });
