import type { AcademyReference, Visibility } from './chat';
import type { Done } from './contract';
import type { AnyId } from './ids';
import type { Need, Needs } from './needs';

/** Somebody who teaches here, with courses of their own. */
export interface AcademyRecord extends AcademyReference {
  id: string;
  avatar: string | null;
  /** By the platform. */
  verified: boolean;
  about?: string | null;
}

export interface AcademyCourseRecord {
  id: string;
  title: string;
}

/** The community in which the students of a course get help, as somebody sees it who may not be in it. */
export interface SupportGroupRecord {
  id: string;
  title: string;
  about?: string | null;
  member_count?: number | null;
  visibility: Visibility;
  /** Where the user stands. */
  status?: 'member' | 'pending' | 'banned' | null;
  course_id?: string | null;
}

export interface AcademyPageAnswer {
  academy: AcademyRecord;
  /** None for those who don't teach there. */
  my_role?: 'owner' | 'coach' | null;
  courses: AcademyCourseRecord[];
  chats: SupportGroupRecord[];
}

/** The owner, or an instructor. */
export interface AcademyStaffRecord {
  id: AnyId;
  /** What students see. */
  nickname: string;
  /** What they sign in with. */
  email?: string | null;
  role: 'owner' | 'coach';
  /** On which they have signed in. */
  devices?: number | null;
  /** What a coach manages. */
  course_ids?: string[] | null;
}

export interface AcademyStaffAnswer {
  staff: AcademyStaffRecord[];
}

export interface NewAcademyAnswer {
  academy: { id: string };
}

export interface AcademyCalls {
  'GET /academies/:ref': { answer: AcademyPageAnswer };
  'POST /academies': {
    body: { name: string; handle: string; about: string; nickname: string };
    answer: NewAcademyAnswer;
    repeat: 'after a look';
  };
  'GET /academies/:id/staff': { answer: AcademyStaffAnswer };
  'POST /academies/:id/courses': {
    body: { title: string; visibility: 'request' };
    answer: Done;
    repeat: 'after a look';
  };
  'POST /academies/:id/staff': {
    body: { email: string; nickname: string; course_ids: string[] };
    answer: Done;
    repeat: 'after a look';
  };
  'PATCH /academies/:id/staff/:staff': {
    body: { nickname: string; course_ids: string[] };
    answer: Done;
    repeat: 'until answered';
  };
  'DELETE /academies/:id/staff/:staff': { answer: Done; repeat: 'until answered' };
}

const academyNeeds = {
  id: 'text',
  name: 'text',
  handle: 'text',
  avatar: ['perhaps', 'text'],
  about: ['perhaps', 'text'],
} satisfies Need<AcademyRecord>;

const academyCourseNeeds = { id: 'text', title: 'text' } satisfies Need<AcademyCourseRecord>;

const supportGroupNeeds = {
  id: 'text',
  title: 'text',
  about: ['perhaps', 'text'],
  member_count: ['perhaps', 'number'],
} satisfies Need<SupportGroupRecord>;

const academyPageNeeds = {
  academy: academyNeeds,
  courses: [academyCourseNeeds],
  chats: [supportGroupNeeds],
} satisfies Need<AcademyPageAnswer>;

const staffNeeds = {
  id: 'id',
  nickname: 'text',
  email: ['perhaps', 'text'],
  devices: ['perhaps', 'number'],
  course_ids: ['perhaps', ['every', 'text']], // saved whole
} satisfies Need<AcademyStaffRecord>;

const newAcademyNeeds = { academy: { id: 'text' } } satisfies Need<NewAcademyAnswer>;

export const academyAnswers = {
  'GET /academies/:ref': academyPageNeeds,
  'POST /academies': newAcademyNeeds,
  'GET /academies/:id/staff': { staff: [staffNeeds] },
} satisfies Needs<AcademyCalls>;
