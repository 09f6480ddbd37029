import type { Done, EmptyBody } from './contract';
import type { AnyId } from './ids';
import type { Dollars, Micros } from './money';
import type { Need, Needs } from './needs';

/** A course's use and costs this month. */
export interface CourseReportRecord {
  /** Students who watched. */
  viewers: number;
  /** Viewers per month that cost nothing. */
  free_viewers: number;
  /** The price of each further viewer. */
  viewer_price_usd: Dollars;
  storage: {
    /** `videos`, `used` and `free` are bytes. */
    videos: number;
    used: number;
    free: number;
    monthly_micro: Micros;
    /** The price per month of a gigabyte beyond the free ones. */
    price_micro: Micros;
  };
  lessons?: LessonReportRecord[] | null;
}

export interface LessonReportRecord {
  id: string;
  viewers: number;
  completed: number;
  watch_minutes: number;
}

/** The group of an outside academy from which a course takes lessons. */
export interface CourseIntegrationRecord {
  group: string | null;
}

export interface NewLessonAnswer {
  lesson: { id: string };
}

/** How the server reads a link. An entry with an `error`, whatever its value, can't be played. */
export type LessonLinkRecord =
  | { error: unknown }
  | { source: 'youtube' | 'vimeo' | (string & {}); content_type?: 'hls' | (string & {}) };

export interface LessonLinksAnswer {
  lessons: (LessonLinkRecord | null)[];
}

/** How to upload a lesson's new video. */
export interface LessonUploadRecord {
  video_id: AnyId;
  /** Bytes of each part; the last one may be shorter. */
  part_size: number;
  parts: number;
}

/** The server's receipt for a part. */
export interface LessonPartAnswer {
  etag: string;
}

export interface CourseManagementCalls {
  'PUT /chats/:id/course': {
    body: { enabled?: boolean; title?: string; about?: string };
    answer: Done;
    repeat: 'freely';
  };
  'GET /chats/:id/course/report': { answer: CourseReportRecord };
  'GET /chats/:id/course/integration': { answer: CourseIntegrationRecord };
  'PUT /chats/:id/course/integration': {
    body: { group: null | string };
    answer: CourseIntegrationRecord;
    repeat: 'until answered';
  };
  'POST /chats/:id/lessons': {
    body: { title: string; section: string; about: string; source_url?: string };
    /** The answer is empty for a lesson with a link. */
    answer: NewLessonAnswer | Done;
    repeat: 'after a look';
  };
  'POST /chats/:id/lessons/preview': {
    body: { lessons: { source_url: string }[] };
    answer: LessonLinksAnswer;
    repeat: 'freely';
  };
  'POST /chats/:id/lessons/bulk': {
    body: { lessons: { source_url: string; title: string; section: string; about: string }[] };
    answer: Done;
    repeat: 'after a look';
  };
  'PUT /chats/:id/lessons/order': {
    body: { ids: string[] };
    answer: Done;
    repeat: 'until answered';
  };
  'PATCH /lessons/:id': {
    body: { title: string; section: string; about: string; source_url?: string };
    answer: Done;
    repeat: 'freely';
  };
  'DELETE /lessons/:id': { answer: Done; repeat: 'until answered' };
  'PUT /lessons/:id/poster': { answer: Done; repeat: 'freely' };
  'DELETE /lessons/:id/poster': { answer: Done; repeat: 'until answered' };
  'POST /lessons/:id/upload': {
    body: {
      size: number;
      type: string;
      renditions: readonly string[];
      duration: number;
    };
    answer: LessonUploadRecord;
    repeat: 'until answered';
  };
  'PUT /videos/:id/parts/:n': { answer: LessonPartAnswer; repeat: 'freely' };
  'POST /videos/:id/complete': {
    body: { parts: { n: number; etag: string }[] };
    answer: Done;
    repeat: 'until answered';
  };
  'POST /videos/:id/abort': { body: EmptyBody; answer: Done; repeat: 'freely' };
  'POST /videos/:id/retry': { body: EmptyBody; answer: Done; repeat: 'until answered' };
}

const lessonReportNeeds = {
  id: 'text',
  viewers: 'number',
  completed: 'number',
  watch_minutes: 'number',
} satisfies Need<LessonReportRecord>;

const courseReportNeeds = {
  viewers: 'number',
  free_viewers: 'number',
  viewer_price_usd: 'number',
  storage: {
    used: 'number',
    free: 'number',
    monthly_micro: 'number',
    price_micro: 'number',
  },
  lessons: ['perhaps', [lessonReportNeeds]],
} satisfies Need<CourseReportRecord>;

const newLessonNeeds = { lesson: { id: 'text' } } satisfies Need<NewLessonAnswer>;

const lessonUploadNeeds = {
  video_id: 'id',
  part_size: 'number',
  parts: 'number',
} satisfies Need<LessonUploadRecord>;

export const courseManagementAnswers = {
  'GET /chats/:id/course/report': courseReportNeeds,
  'GET /chats/:id/course/integration': { group: ['or null', 'text'] },
  'PUT /chats/:id/course/integration': { group: ['perhaps', 'text'] },
  'POST /chats/:id/lessons': ['perhaps', newLessonNeeds],
  'POST /chats/:id/lessons/preview': { lessons: ['every', ['perhaps', {}]] }, // matched by position
  'POST /lessons/:id/upload': lessonUploadNeeds,
  'PUT /videos/:id/parts/:n': {},
} satisfies Needs<CourseManagementCalls>;
