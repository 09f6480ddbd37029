import type { Done } from './contract';
import type { AnyId } from './ids';
import type { Incomplete } from './incomplete';
import type { Need, Needs } from './needs';

/** An uploaded lesson video and its conversion. */
export interface LessonVideoRecord {
  id: AnyId;
  status: 'uploading' | 'processing' | 'ready' | 'failed';
  /** Progress of the conversion in percent. */
  progress: number;
  duration: number;
  size: number;
  /** The available heights, such as "720". */
  renditions: string[];
  /** The URL of the picture that the server took from it. */
  poster?: string | null;
  /** Why the conversion failed. */
  error?: string | null;
}

/** How far the signed-in user has watched. */
export interface LessonProgressRecord {
  /** Watched to the end. */
  done: boolean;
  pos: number;
  duration: number;
}

export interface LessonRecord {
  id: string;
  title: string;
  /** '' for none. */
  section: string;
  about: string;
  /** Missing means "upload"; any unknown value means a direct link to a video or stream. */
  source?: 'upload' | 'youtube' | 'vimeo' | 'integration' | (string & {});
  source_url?: string;
  /** Whether it can be played. If missing, `video.status` tells. */
  ready?: boolean;
  duration?: number | null;
  poster_url?: string | null;
  has_custom_poster?: boolean;
  video?: LessonVideoRecord | null;
  progress?: LessonProgressRecord;
}

/** The lessons of a community in their order. Members get only those that are ready. */
export interface CourseRecord {
  title: string;
  about: string;
  /** The community's members see it. */
  enabled: boolean;
  can_manage: boolean;
  /** Questions of students that await a reply. */
  open_questions: number;
  lessons: LessonRecord[];
}

export const isPlayable = ({ ready, video }: LessonRecord): boolean =>
  ready ?? video?.status === 'ready';

export const lessonThumbnail = ({ poster_url, video }: LessonRecord): string | undefined =>
  poster_url || video?.poster || undefined;

/** In seconds; 0 if unknown. */
export const lessonDuration = ({ duration, video, progress }: LessonRecord): number =>
  duration || video?.duration || progress?.duration || 0;

/** Everything needed to play a lesson: the video's URL, its expiry and the watermark. */
export interface LessonPlayRecord {
  lesson: {
    id: string;
    chat_id: string;
    title: string;
    section?: string | null;
    about?: string | null;
  };
  /** Where the user stopped. */
  position?: number | null;
  duration?: number | null;
  /** "youtube" and "vimeo" play in their own player. */
  source?: string | null;
  embed_id?: string | null;
  embed_hash?: string | null;
  url?: string | null;
  /** The stream, where there is no `url`. */
  hls?: string | null;
  /** "hls" when absent. */
  content_type?: string | null;
  /** The stream is only given to the signed-in user. */
  session_required?: boolean;
  /** The token for the stream, instead of the session's. */
  media_authorization?: string | null;
  expires_at?: number | null;
  /** Drawn over the video. */
  watermark?: {
    text?: string | null;
    username?: string | null;
    name?: string | null;
    code?: string | null;
  } | null;
  /** Heights to choose from. */
  renditions?: (number | string)[] | null;
  prev?: { id: string } | null;
  next?: { id: string; title: string } | null;
  protect_download?: boolean;
}

/** What a student asked about a moment of a lesson. */
export interface LessonQuestionRecord {
  id: string;
  user: { name?: string | null; username?: string | null };
  created_at: number;
  text: string;
  lesson_id: string;
  lesson_title?: string | null;
  /** The moment, in seconds. */
  t: number;
  /** Its message in the community's chat. */
  seq?: number | null;
  answered: boolean;
}

export interface CourseAnswer {
  course: Incomplete<CourseRecord> & { lessons: Incomplete<LessonRecord>[] };
}

export interface LessonQuestionsAnswer {
  questions: LessonQuestionRecord[];
}

export interface CourseCalls {
  'GET /chats/:id/course': { answer: CourseAnswer };
  'GET /lessons/:id/play': { answer: LessonPlayRecord };
  'PUT /lessons/:id/heartbeat': { body: { playing: boolean }; answer: Done; repeat: 'freely' };
  'PUT /lessons/:id/progress': {
    body: { pos: number; duration: number; watched: number; done: boolean };
    answer: Done;
    repeat: 'freely';
  };
  'POST /lessons/:id/questions': {
    body: { t: number; text: string; ask_bot: boolean };
    answer: Done;
    repeat: 'after a look';
  };
  'GET /chats/:id/questions': { query: { status?: 'all' }; answer: LessonQuestionsAnswer };
  'POST /questions/:id/answered': {
    body: { answered: boolean };
    answer: Done;
    repeat: 'until answered';
  };
}

const lessonPlayNeeds = {
  lesson: {
    id: 'text',
    chat_id: 'text',
    title: 'text',
    section: ['perhaps', 'text'],
    about: ['perhaps', 'text'],
  },
  position: ['perhaps', 'number'],
  duration: ['perhaps', 'number'],
  source: ['perhaps', 'text'],
  embed_id: ['perhaps', 'text'],
  embed_hash: ['perhaps', 'text'],
  url: ['perhaps', 'text'],
  hls: ['perhaps', 'text'],
  content_type: ['perhaps', 'text'],
  media_authorization: ['perhaps', 'text'],
  expires_at: ['perhaps', 'number'],
  watermark: [
    'perhaps',
    {
      text: ['perhaps', 'text'],
      username: ['perhaps', 'text'],
      name: ['perhaps', 'text'],
      code: ['perhaps', 'text'],
    },
  ],
  renditions: ['perhaps', [null]],
  prev: ['perhaps', { id: 'text' }],
  next: ['perhaps', { id: 'text', title: 'text' }],
} satisfies Need<LessonPlayRecord>;

const lessonQuestionNeeds = {
  id: 'text',
  user: { name: ['perhaps', 'text'], username: ['perhaps', 'text'] },
  created_at: 'number',
  text: 'text',
  lesson_id: 'text',
  lesson_title: ['perhaps', 'text'],
  t: 'number',
  seq: ['perhaps', 'number'],
} satisfies Need<LessonQuestionRecord>;

const lessonQuestionsNeeds = {
  questions: [lessonQuestionNeeds],
} satisfies Need<LessonQuestionsAnswer>;

export const courseAnswers = {
  // The lessons' order is saved whole, so every lesson with an id is kept.
  'GET /chats/:id/course': { course: { lessons: [{ id: 'text' }] } },
  'GET /lessons/:id/play': lessonPlayNeeds,
  'GET /chats/:id/questions': lessonQuestionsNeeds,
} satisfies Needs<CourseCalls>;
