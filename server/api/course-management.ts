/*
 * Lets those who may edit a chat's info run its course: its settings, its lessons and their order,
 * a report on viewing and storage, and the tie to an outside group. Routes for a chat start with
 * managed(), those for a single lesson with managedLesson(); both check the right and hand back
 * the objects that the handlers then change in place. Lessons sent by a client go through
 * addLessons(), which has readLink() judge their links.
 */
import type { LessonLinkRecord } from '../../src/lib/records';
import { micros } from '../../src/lib/records/money';
import { demand, entered } from '../access';
import { list, maybe, orNull, record, text } from '../checks';
import { chatChanged } from '../posting';
import { refuse, route } from '../router';
import { type Chat, inWorld, type World } from '../world';
import { addLesson, courseOf, lessonAt, mayManageCourse } from './course';

const MOST_LESSONS = 500;
const GB = 1024 ** 3;

/** Chat -> the outside academy's group. */
const integrationsOf = inWorld(() => new Map<string, string>());

/** The community whose course the user runs. */
function managed(world: World, id: string, me: string) {
  const { chat, member } = entered(world, id, me);
  demand(member, 'edit_info');
  return { chat, course: courseOf(world, chat) };
}

/** Like `managed`, for one lesson. */
export function managedLesson(world: World, id: string, me: string) {
  // Routes for a single lesson name no chat, so the member whose right is checked comes from
  // looking up the lesson.
  const found = lessonAt(world, id, me);
  if (!mayManageCourse(found.member)) refuse(403, 'no_permission_edit_info');
  return found;
}

/** Tells by a link's form whether it can be played. Nothing is requested. */
function readLink(link: string): LessonLinkRecord {
  // URL.parse returns null for unreadable text instead of throwing. The empty object then leaves
  // all parts undefined, and the next line answers with the error.
  const { protocol, hostname, pathname } = URL.parse(link) ?? {};
  if (protocol !== 'https:' || !hostname || !pathname) return { error: 'bad_lesson_url' };
  // Matches the domain itself and its subdomains: youtube.com and m.youtube.com pass,
  // notyoutube.com doesn't.
  if (/(^|\.)(youtube\.com|youtu\.be)$/.test(hostname)) return { source: 'youtube' };
  if (/(^|\.)vimeo\.com$/.test(hostname)) return { source: 'vimeo' };
  // Looks at the path only, so a query after the file name does no harm: /a.m3u8?x=1 still counts
  // as hls.
  if (pathname.endsWith('.m3u8')) return { source: 'link', content_type: 'hls' };
  return pathname.endsWith('.mp4')
    ? { source: 'link', content_type: 'mp4' }
    : { error: 'bad_lesson_url' };
}

interface GivenLesson {
  title: string;
  section: string;
  about: string;
  source_url?: string;
}

/**
 * An empty title passes these checks on purpose of the handlers, which refuse it themselves with
 * title_required.
 */
const lessonFields = {
  title: text(0, 120),
  section: text(0, 80),
  about: text(0, 3000),
  source_url: maybe(text()),
};

/** Adds all lessons, or refuses them all if one is invalid. */
function addLessons(world: World, chat: Chat, given: GivenLesson[]) {
  // Counts the lessons already there: with 490, a batch of 10 still fits and one of 11 is refused
  // as a whole.
  if (courseOf(world, chat).lessons.length + given.length > MOST_LESSONS)
    refuse(400, 'too_many_lessons');
  // Checks the whole batch before anything is added. If checking and adding shared one loop, a bad
  // fifth lesson would leave the first four in the course. A lesson without a link yields
  // undefined, and its source key is left out below.
  const sources = given.map(({ title, source_url: link }) => {
    if (title.trim() === '') refuse(400, 'title_required');
    const read = link === undefined ? null : readLink(link);
    return read && 'error' in read ? refuse(400, 'bad_lesson_url') : read?.source;
  });
  return given.map((lesson, i) =>
    addLesson(world, chat, { ...lesson, ...(sources[i] && { source: sources[i] }) }),
  );
}

export const courseManagementRoutes = [
  route(
    'PUT',
    '/chats/:id/course',
    {
      body: {
        enabled: maybe((value) => value === true),
        title: maybe(text(0, 80)),
        about: maybe(text(0, 1500)),
      },
    },
    ({ world, me, at, body: { enabled, ...named } }) => {
      const { chat, course } = managed(world, at.id, me);
      // An empty title is allowed, a single character is not.
      if (named.title?.length === 1) refuse(400, 'bad_title');
      // The enabled flag was split off beforehand because it belongs to the chat, not to the
      // course.
      Object.assign(course, named);
      chat.course = enabled ?? chat.course;
      chatChanged(world, chat);
    },
  ),

  route('GET', '/chats/:id/course/report', {}, ({ world, me, at }) => {
    const { lessons } = managed(world, at.id, me).course;
    const { pricing } = world;
    const used = lessons.reduce((sum, { video }) => sum + (video?.size ?? 0), 0);
    const free = pricing.storage_free_gb * GB;
    const price = pricing.storage_gb_month_usd * 1e6;
    // Someone who watched three lessons counts once among the viewers here, but once for each
    // lesson in the list below. Only storage above the free amount costs: with 7 GB used, 5 free
    // and a price of 0.02 dollars, monthly_micro is 2 × 20 000 = 40 000.
    return {
      viewers: new Set(lessons.flatMap(({ watched }) => [...watched.keys()])).size,
      free_viewers: pricing.viewers_free,
      viewer_price_usd: pricing.viewer_usd,
      storage: {
        videos: used,
        used,
        free,
        monthly_micro: micros(Math.round((Math.max(0, used - free) / GB) * price)),
        price_micro: micros(price),
      },
      lessons: lessons.map(({ id, watched }) => {
        // Seconds are added up before rounding down, so two viewers with 40 seconds each make 1
        // minute and not 0.
        const all = [...watched.values()];
        return {
          id,
          viewers: all.length,
          completed: all.filter(({ done }) => done).length,
          watch_minutes: Math.floor(all.reduce((sum, { seconds }) => sum + seconds, 0) / 60),
        };
      }),
    };
  }),

  route('GET', '/chats/:id/course/integration', {}, ({ world, me, at }) => {
    const { chat } = managed(world, at.id, me);
    return { group: integrationsOf(world).get(chat.id) ?? null };
  }),

  route(
    'PUT',
    '/chats/:id/course/integration',
    { body: { group: orNull(text(1, 120)) } },
    ({ world, me, at, body: { group } }) => {
      const { chat, course } = managed(world, at.id, me);
      if (group !== null && !/^[\w-]+$/.test(group)) refuse(400, 'bad_academy_group');
      // The previous integration lesson goes in either case, so a new group replaces it instead of
      // adding a second one, and null leaves none.
      course.lessons = course.lessons.filter(({ source }) => source !== 'integration');
      if (group === null) integrationsOf(world).delete(chat.id);
      else {
        integrationsOf(world).set(chat.id, group);
        addLesson(world, chat, { title: `Teldra · ${group}`, source: 'integration' });
      }
      return { group };
    },
  ),

  route('POST', '/chats/:id/lessons', { body: lessonFields }, ({ world, me, at, body }) => {
    const { chat } = managed(world, at.id, me);
    const [lesson] = addLessons(world, chat, [body]);
    // The new id is returned only for a lesson without a link. One lesson was given, so
    // addLessons() has returned one.
    return body.source_url === undefined ? { lesson: { id: lesson!.id } } : undefined;
  }),

  route(
    'POST',
    '/chats/:id/lessons/preview',
    { body: { lessons: list(record({ source_url: text() }), 1, 100) } },
    ({ world, me, at, body }) => {
      // Called only for its check; the result isn't needed.
      managed(world, at.id, me);
      // A bad link gets an error in its own place and the others are still read, whereas adding in
      // bulk refuses the whole batch.
      return { lessons: body.lessons.map(({ source_url: link }) => readLink(link)) };
    },
  ),

  route(
    'POST',
    '/chats/:id/lessons/bulk',
    { body: { lessons: list(record({ ...lessonFields, source_url: text() }), 1, 100) } },
    ({ world, me, at, body }) => {
      // The route's body check makes the link mandatory here: its own source_url overrides the
      // optional one in lessonFields.
      addLessons(world, managed(world, at.id, me).chat, body.lessons);
    },
  ),

  route(
    'PUT',
    '/chats/:id/lessons/order',
    { body: { ids: list(text(1, 64)) } },
    ({ world, me, at, body: { ids } }) => {
      const { course } = managed(world, at.id, me);
      // Looks up the lesson objects themselves, so what they hold, such as their viewers, moves
      // with them.
      const sorted = ids.map((id) => course.lessons.find((lesson) => lesson.id === id));
      if (new Set(sorted).size !== course.lessons.length || sorted.includes(undefined))
        refuse(400, 'bad_lesson');
      course.lessons = sorted.map((lesson) => lesson!);
    },
  ),

  route('PATCH', '/lessons/:id', { body: lessonFields }, ({ world, me, at, body }) => {
    const { lesson } = managedLesson(world, at.id, me);
    if (body.title.trim() === '') refuse(400, 'title_required');
    const link = body.source_url === undefined ? null : readLink(body.source_url);
    if (link && 'error' in link) refuse(400, 'bad_lesson_url');
    // Without a new link the last argument is null, which Object.assign skips, so the lesson keeps
    // its source.
    Object.assign(lesson, body, link && 'source' in link && { source: link.source });
  }),

  route('DELETE', '/lessons/:id', {}, ({ world, me, at }) => {
    const { course, lesson } = managedLesson(world, at.id, me);
    course.lessons = course.lessons.filter((one) => one !== lesson);
  }),
];
