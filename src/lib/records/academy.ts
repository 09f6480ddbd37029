import type { Done } from './calls';
import type { AcademyReference, Visibility } from './chat';

/** Somebody who teaches here, with courses of their own. */
export interface AcademyRecord extends AcademyReference {
  id: string;
  avatar: string | null;
  /** By the platform. */
  verified: boolean;
  about: string;
}

export interface AcademyCourseRecord {
  id: string;
  title: string;
}

/** The community in which the students of a course get help, as somebody sees it who may not be in it. */
export interface SupportGroupRecord {
  id: string;
  title: string;
  about: string;
  member_count: number;
  visibility: Visibility;
  /** Where the user stands. */
  status?: 'member' | 'pending' | 'banned' | null;
  course_id: string | null;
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
  id: string;
  /** What students see. */
  nickname: string;
  /** What they sign in with. */
  email: string;
  role: 'owner' | 'coach';
  /** On which they have signed in. */
  devices: number;
  /** What a coach manages. */
  course_ids: string[];
}

export interface AcademyStaffAnswer {
  staff: AcademyStaffRecord[];
}

export interface NewAcademyAnswer {
  academy: AcademyRecord;
}

export interface AcademyCalls {
  'GET /academies/:ref': AcademyPageAnswer;
  'POST /academies': NewAcademyAnswer;
  'GET /academies/:id/staff': AcademyStaffAnswer;
  'POST /academies/:id/courses': Done;
  'POST /academies/:id/staff': Done;
  'PATCH /academies/:id/staff/:staff': Done;
  'DELETE /academies/:id/staff/:staff': Done;
}
