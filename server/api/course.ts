/*
 * Keeps one course per community chat in memory and serves its lesson list, what the player needs
 * for a lesson, a student's progress and the questions asked about lessons. Calls that name a
 * lesson go through lessonAt, which finds the course holding it and the caller's membership.
 * Stored lessons and questions do not go out as they are: lessonFor and questionFor turn them into
 * records for a reader. The right edit_info decides who sees a course that is switched off and
 * lessons that are not playable.
 */
import type {
  CourseRecord,
  LessonPlayRecord,
  LessonProgressRecord,
  LessonQuestionRecord,
  LessonRecord,
} from '../../src/lib/records';
import { isPlayable } from '../../src/lib/records/course';
import { entered, may } from '../access';
import { flag, maybe, number, one, text } from '../checks';
import { landscape } from '../lively/drawing';
import { post } from '../posting';
import { admit, protectionOf } from '../protection';
import { refuse, route } from '../router';
import { type Chat, inWorld, type Member, type World } from '../world';
import { FILM_HEIGHTS, openStream } from './lesson-stream';
import { storeFile } from './media';

/** A lesson as stored. Each reader gets it with their own progress. */
export interface Lesson extends Omit<LessonRecord, 'progress' | 'ready' | 'poster_url'> {
  /** The key of a picture that a manager has chosen. */
  poster: string | null;
  /** By account. */
  watched: Map<string, LessonProgressRecord & { seconds: number }>;
}

/**
 * Stored with the account alone. The user's name and the lesson's title are looked up by
 * questionFor on each read, so a later rename shows up in old questions.
 */
interface Question extends Omit<LessonQuestionRecord, 'user' | 'lesson_title'> {
  account: string;
}

export interface Course {
  /** '' means the community's own title. */
  title: string;
  about: string;
  /**
   * The array order is the order of the list, and also what prev and next follow in the player.
   */
  lessons: Lesson[];
  /**
   * The latest addition comes first, because askAboutLesson puts new ones at the front.
   */
  questions: Question[];
}

const coursesOf = inWorld(() => new Map<string, Course>());

/** A community's course. `chat.course` tells whether members see it. */
export function courseOf(world: World, chat: Chat): Course {
  // The first call for a chat creates an empty course. It has to be put in the map, since callers
  // such as addLesson change the returned object in place and would otherwise lose their change.
  const course = coursesOf(world).get(chat.id) ?? {
    title: '',
    about: '',
    lessons: [],
    questions: [],
  };
  coursesOf(world).set(chat.id, course);
  return course;
}

/** Adds a lesson, uploaded and converted unless `given` says otherwise. */
export function addLesson(
  world: World,
  chat: Chat,
  given: Partial<Lesson> & Pick<Lesson, 'title'>,
): Lesson {
  const id = given.id ?? world.newId('ls_');
  // `given` is spread last, so its fields replace the defaults before it.
  const lesson = { id, section: '', about: '', poster: null, watched: new Map(), ...given };
  courseOf(world, chat).lessons.push(lesson);
  return lesson;
}

export const mayManageCourse = (member: Member): boolean => may(member, 'edit_info');

/** The lesson, its course and the account's membership. Refuses the call without access. */
export function lessonAt(world: World, id: string, me: string) {
  // A lesson id does not tell its chat, so the courses are searched one after another. Access is
  // then checked for the chat that owns the lesson, not for one the caller names.
  for (const [chatId, course] of coursesOf(world)) {
    const lesson = course.lessons.find((one) => one.id === id);
    if (lesson) return { ...entered(world, chatId, me), course, lesson };
  }
  return refuse(404, 'lesson_not_found');
}

/**
 * From lesson id to the key of its drawn picture, so that later reads reuse the stored file
 * instead of storing another.
 */
const picturesOf = inWorld(() => new Map<string, string>());

/** The URL of the chosen picture, or of one that is drawn on the first request. */
export function posterOf(world: World, chat: Chat, lesson: string, chosen: string | null = null) {
  const known = picturesOf(world);
  // A function, so that nothing is drawn while a course is merely listed. The sum of the id's
  // bytes picks the drawing, which keeps it the same for a lesson: 'ls_1' gives 108 + 115 + 95 +
  // 49 = 367.
  const bytes = () =>
    landscape(
      Buffer.from(lesson).reduce((sum, letter) => sum + letter, 0),
      640,
      360,
    );
  const file = { type: 'image/png', bytes, chat: chat.id, owner: '' };
  // A chosen picture wins, then the one already stored for the lesson; storeFile runs just when
  // there is neither.
  const key = chosen ?? known.get(lesson) ?? storeFile(world, file).key;
  // A chosen key is not remembered here, or it would go on being used after the manager's choice
  // is taken back.
  if (chosen === null) known.set(lesson, key);
  return world.picture(key);
}

function lessonFor(world: World, chat: Chat, lesson: Lesson, me: string): LessonRecord {
  // `watched` holds the progress of all students and has to be taken out before the rest is spread
  // into the reader's record.
  const { poster, watched, ...record } = lesson;
  const mine = watched.get(me);
  const progress = mine && { done: mine.done, pos: mine.pos, duration: mine.duration };
  // An uploaded film must have finished converting. A lesson without a video counts as ready once
  // it has a non-empty source_url.
  const ready = lesson.video ? lesson.video.status === 'ready' : !!lesson.source_url;
  // A lesson that is not ready gets no drawn picture, but one chosen by a manager shows at once.
  const hasPicture = poster !== null || ready;
  return {
    ...record,
    ready,
    poster_url: hasPicture ? posterOf(world, chat, lesson.id, poster) : null,
    has_custom_poster: poster !== null,
    ...(progress && { progress }),
  };
}

function courseFor(world: World, chat: Chat, member: Member): CourseRecord {
  const { title, about, lessons, questions } = courseOf(world, chat);
  const manages = mayManageCourse(member);
  // To members without the right, a course that is switched off looks as if there were none.
  // Managers still get it, along with lessons that are not playable and the number of open
  // questions, which is 0 for the others.
  if (!chat.course && !manages) refuse(404, 'no_course');
  const all = lessons.map((lesson) => lessonFor(world, chat, lesson, member.account));
  return {
    title: title || chat.title,
    about,
    enabled: chat.course,
    can_manage: manages,
    open_questions: manages ? questions.filter(({ answered }) => !answered).length : 0,
    lessons: manages ? all : all.filter(isPlayable),
  };
}

/** The provider's id in a link, as the app's own player takes it. */
function embedOf({ source, source_url = '' }: Lesson): Partial<LessonPlayRecord> {
  // Takes the last 11 characters, which must be letters, digits, '_' or '-' and end the link:
  // 'watch?v=abc-DEF_123' gives 'abc-DEF_123'.
  if (source === 'youtube') return { embed_id: /[\w-]{11}$/.exec(source_url)?.[0] };
  // The digits at the end are the id, and a part after a further slash is the hash: '123456/ab12'
  // gives '123456' and 'ab12', while '123456' leaves the hash undefined. Without a match both are
  // undefined.
  const [, embed_id, embed_hash] = /(\d+)(?:\/(\w+))?$/.exec(source_url) ?? [];
  return { embed_id, embed_hash };
}

function sourceOf(world: World, lesson: Lesson, me: string): Partial<LessonPlayRecord> {
  const { id, source, source_url } = lesson;
  if (source === 'youtube' || source === 'vimeo') return embedOf(lesson);
  // The order of the cases matters: embedded videos have a source_url too and must be dealt with
  // before this. What is left after it is an uploaded film.
  if (source_url !== undefined)
    return { url: source_url, content_type: source_url.endsWith('.m3u8') ? 'hls' : 'progressive' };
  const renditions = FILM_HEIGHTS.map(Number);
  // With a single height, the film is one file.
  const isFile = lesson.video?.renditions.length === 1;
  // Asks for the single file by name, or with undefined for the stream that offers several
  // heights. The expiry goes to the player with the URL.
  const { url, expiresAt } = openStream(world, id, me, isFile ? '360.mp4' : undefined);
  const place = isFile ? { url, content_type: 'progressive' } : { hls: url, renditions };
  return { ...place, session_required: true, expires_at: expiresAt };
}

/** What a student has watched of a lesson so far. */
const progressOf = (lesson: Lesson, account: string) =>
  lesson.watched.get(account) ?? { done: false, pos: 0, duration: 0, seconds: 0 };

const questionFor = (world: World, course: Course, question: Question): LessonQuestionRecord => {
  const { account, ...record } = question;
  const { name = '', username = '' } = world.accounts.get(account) ?? {};
  // A question can outlast its lesson or account; the title and names are then ''.
  const lesson_title = course.lessons.find(({ id }) => id === record.lesson_id)?.title ?? '';
  return { ...record, user: { name, username }, lesson_title };
};

interface AskedQuestion {
  account: string;
  t: number;
  body: string;
  askBot?: boolean;
  /** When it was asked, if not now. */
  at?: number;
}

/** Stores a question and posts it in the community's chat. */
export function askAboutLesson(
  world: World,
  chat: Chat,
  lesson: Lesson,
  { account, t, body, askBot, at }: AskedQuestion,
) {
  // The chat message gets whole units of `t`, while the stored question keeps the fraction: 12.7
  // is posted as 12 and stored as 12.7.
  const place = { key: '', lesson_id: lesson.id, t: Math.floor(t), title: lesson.title };
  // Posting comes first because the question stores the message's seq and creation time, which
  // link the two.
  const { seq, createdAt } = post(world, chat, {
    kind: 'lesson',
    sender: account,
    text: body,
    media: { ...place, question: true },
    ...(askBot && { askBot }),
    ...(at !== undefined && { createdAt: at }),
  });
  const id = world.newId('q_');
  const asked = { lesson_id: lesson.id, text: body, t, seq, created_at: createdAt };
  courseOf(world, chat).questions.unshift({ id, account, answered: false, ...asked });
}

export const courseRoutes = [
  route('GET', '/chats/:id/course', {}, (call) => {
    const { world, me, at } = call;
    const { chat, member } = entered(world, at.id, me);
    admit(call, chat, member);
    return { course: courseFor(world, chat, member) };
  }),

  route('GET', '/lessons/:id/play', {}, (call) => {
    const { world, me, at } = call;
    const { chat, member, course, lesson } = lessonAt(world, at.id, me);
    admit(call, chat, member, 'video');
    if (!chat.course && !mayManageCourse(member)) refuse(403, 'course_paused');
    // The filter tests the reader's record but keeps the stored lesson, so indexOf can find the
    // very object that lessonAt returned. Mapping to records first would make it give -1.
    const playable = course.lessons.filter((one) => isPlayable(lessonFor(world, chat, one, me)));
    const place = playable.indexOf(lesson);
    // Holds for managers too: they may play while the course is off, but not a lesson that is not
    // playable.
    if (place < 0) refuse(409, 'video_not_ready');
    const { id, title, section, about, source, duration } = lesson;
    // Neighbours that cannot be played are skipped. At place 0 the index -1 gives undefined, which
    // becomes null below, as it does past the last lesson.
    const [prev, next] = [playable[place - 1], playable[place + 1]];
    const { name, username } = world.accounts.get(me)!;
    return {
      lesson: { id, chat_id: chat.id, title, section, about },
      position: progressOf(lesson, me).pos,
      duration: duration ?? lesson.video?.duration ?? 0,
      source: source ?? 'upload',
      ...sourceOf(world, lesson, me),
      watermark: { text: '', username, name, code: me.slice(-4).toUpperCase() },
      prev: prev ? { id: prev.id } : null,
      next: next ? { id: next.id, title: next.title } : null,
      protect_download: protectionOf(world, chat).policy.protect_download,
    };
  }),

  route('PUT', '/lessons/:id/heartbeat', { body: { playing: flag } }, ({ world, me, at }) => {
    lessonAt(world, at.id, me);
  }),

  route(
    'PUT',
    '/lessons/:id/progress',
    { body: { pos: number(0), duration: number(0), watched: number(0), done: flag } },
    ({ world, me, at, body: { pos, duration, watched, done } }) => {
      const { lesson } = lessonAt(world, at.id, me);
      const before = progressOf(lesson, me);
      // `watched` is the time since the last report and is added up, while pos and duration are
      // replaced. After 40 seconds, a report of 15 makes 55.
      const seconds = before.seconds + watched;
      // Once done, a lesson stays done, even if the student plays it again and reports false.
      lesson.watched.set(me, { pos, duration, done: done || before.done, seconds });
    },
  ),

  route(
    'POST',
    '/lessons/:id/questions',
    { body: { t: number(0), text: text(1, 1500), ask_bot: flag } },
    ({ world, me, at, body }) => {
      const { chat, lesson } = lessonAt(world, at.id, me);
      const { t, text: words, ask_bot: askBot } = body;
      askAboutLesson(world, chat, lesson, { account: me, t, body: words, askBot });
    },
  ),

  route(
    'GET',
    '/chats/:id/questions',
    { query: { status: maybe(one('all')) } },
    ({ world, me, at, query }) => {
      const { chat, member } = entered(world, at.id, me);
      if (!mayManageCourse(member)) refuse(403, 'no_permission_edit_info');
      const course = courseOf(world, chat);
      // Without a status just the open questions are returned; 'all' is the one value the route
      // accepts.
      const wanted = course.questions.filter(({ answered }) => query.status || !answered);
      return { questions: wanted.map((question) => questionFor(world, course, question)) };
    },
  ),

  route('POST', '/questions/:id/answered', { body: { answered: flag } }, (call) => {
    const { world, me, at, body } = call;
    for (const [chatId, { questions }] of coursesOf(world)) {
      const question = questions.find(({ id }) => id === at.id);
      if (!question) continue;
      // The right is checked in the chat whose course holds the question, so it can be tested only
      // after the question is found.
      if (!mayManageCourse(entered(world, chatId, me).member))
        refuse(403, 'no_permission_edit_info');
      question.answered = body.answered;
      return;
    }
    return refuse(404, 'not_found');
  }),
];
