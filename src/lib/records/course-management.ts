import type { Done } from './calls';
import type { Dollars, Micros } from './money';

/** What a course was used for and costs this month. */
export interface CourseReportRecord {
  /** Students who watched. */
  viewers: number;
  /** So many a month cost nothing. */
  free_viewers: number;
  /** Of each further one. */
  viewer_price_usd: Dollars;
  storage: {
    /** All of these are bytes. */
    videos: number;
    used: number;
    free: number;
    monthly_micro: Micros;
    /** Of a gigabyte a month beyond the free ones. */
    price_micro: Micros;
  };
  lessons: LessonReportRecord[];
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

/** What the server makes of a link: an entry with an `error`, whatever its value, can't be played. */
export type LessonLinkRecord =
  | { error: unknown }
  | { source: 'youtube' | 'vimeo' | (string & {}); content_type?: 'hls' | (string & {}) };

export interface LessonLinksAnswer {
  lessons: LessonLinkRecord[];
}

/** How a lesson's new video is to be sent. */
export interface LessonUploadRecord {
  video_id: string;
  /** Bytes of each part; the last one may be shorter. */
  part_size: number;
  parts: number;
}

/** The server's receipt for a part. */
export interface LessonPartAnswer {
  etag: string;
}

export interface CourseManagementCalls {
  'PUT /chats/:id/course': Done;
  'GET /chats/:id/course/report': CourseReportRecord;
  'GET /chats/:id/course/integration': CourseIntegrationRecord;
  'PUT /chats/:id/course/integration': CourseIntegrationRecord;
  'POST /chats/:id/lessons': NewLessonAnswer;
  'POST /chats/:id/lessons/preview': LessonLinksAnswer;
  'POST /chats/:id/lessons/bulk': Done;
  'PUT /chats/:id/lessons/order': Done;
  'PATCH /lessons/:id': Done;
  'DELETE /lessons/:id': Done;
  'PUT /lessons/:id/poster': Done;
  'DELETE /lessons/:id/poster': Done;
  'POST /lessons/:id/upload': LessonUploadRecord;
  'PUT /videos/:id/parts/:n': LessonPartAnswer;
  'POST /videos/:id/complete': Done;
  'POST /videos/:id/abort': Done;
  'POST /videos/:id/retry': Done;
}
