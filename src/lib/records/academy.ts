import type { AcademyReference, Visibility } from './chat';
import type { Done } from './contract';
import type { AnyId } from './ids';
import type { Need, Needs } from './needs';

/** A teacher or school that offers courses here. */
export interface AcademyRecord extends AcademyReference {
  id: string;
  avatar: string | null;
  /** The platform has verified it. */
  verified: boolean;
  about?: string | null;
}

export interface AcademyCourseRecord {
  id: string;
  title: string;
}

/** The community where a course's students get help, as shown to non-members. */
export interface SupportGroupRecord {
  id: string;
  title: string;
  about?: string | null;
  member_count?: number | null;
  visibility: Visibility;
  /** The user's own status in it. */
  status?: 'member' | 'pending' | 'banned' | null;
  course_id?: string | null;
}

export interface AcademyPageAnswer {
  academy: AcademyRecord;
  /** Null for users who don't teach there. */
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
  /** Number of devices they have signed in on. */
  devices?: number | null;
  /** The courses that a coach manages. */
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
