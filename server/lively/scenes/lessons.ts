/*
 * Builds two chats that carry a course: a community of the academy `ac_bayan`, and a group for
 * subscribers. For each, the chat gets members and conversation, then a helper fills in the course
 * that `courseOf` returns for it. The lessons cover uploaded, linked and YouTube videos,
 * unfinished and failed uploads, and a lesson without any video. Progress is recorded for `u_sam`,
 * who belongs to both chats.
 */
import { addLesson, askAboutLesson, courseOf, type Lesson } from '../../api/course';
import { FILM_HEIGHTS, FILM_SECONDS, filmOf } from '../../api/lesson-stream';
import { storeFile } from '../../api/media';
import { addChat, type Chat, type World } from '../../world';
import { avatar, HOUR, leaveUnread, MINUTE, people, talk } from '../scenery';

type Video = NonNullable<Lesson['video']>;

/** A video that a manager has uploaded. */
const uploaded = (id: string, change: Partial<Video> = {}): Video => ({
  id: `v_${id}`,
  status: 'ready',
  progress: 100,
  duration: FILM_SECONDS,
  size: 48 * 1024 * 1024,
  renditions: FILM_HEIGHTS,
  ...change,
});

/**
 * Counts as done once the position reaches the film's length, so `watchedTo(FILM_SECONDS)` is
 * complete, while 72 is partial only as long as the film runs longer than that.
 */
const watchedTo = (pos: number): Lesson['watched'] => {
  const done = pos >= FILM_SECONDS;
  return new Map([['u_sam', { done, pos, duration: FILM_SECONDS, seconds: pos }]]);
};

/** Stores a film as one file and returns its link. */
function linkedFilm(world: World, chat: Chat): string {
  // The film is given as a function, so creating its bytes is left to whoever reads the file.
  const file = { type: 'video/mp4', bytes: () => filmOf('360'), chat: chat.id, owner: '' };
  return world.picture(storeFile(world, file).key)!;
}

function technicalAnalysis(world: World, chat: Chat) {
  // Changes the course object in place; the lessons and questions below are reached through
  // `courseOf` again.
  Object.assign(courseOf(world, chat), {
    title: 'من الشمعة إلى الخطة',
    about: 'من أول شمعة إلى خطة تداول كاملة، بأمثلة من السوق.',
  });
  const first = 'الأساسيات';
  const second = 'الأنماط';
  const lessons: (Partial<Lesson> & Pick<Lesson, 'id' | 'title'>)[] = [
    {
      id: 'ls_welcome',
      title: 'كيف تستفيد من هذه الدورة',
      section: first,
      about: 'ما ستتعلمه، وكيف تسأل.',
      watched: watchedTo(FILM_SECONDS),
    },
    {
      id: 'ls_candles',
      title: 'قراءة الشموع',
      section: first,
      about: 'الجسم والظل والإغلاق: ماذا تقول كل شمعة عن البائعين والمشترين، ومتى لا تقول شيئًا.',
      watched: watchedTo(72),
    },
    { id: 'ls_trend', title: 'الاتجاه وخطوطه', section: first },
    { id: 'ls_flags', title: 'الأعلام والمثلثات', section: second, about: 'أنماط الاستمرار.' },
    {
      id: 'ls_link',
      title: 'تسجيل البث المباشر: قراءة ساعة الافتتاح في يوم تداول طويل جدًا',
      section: second,
      source: 'link',
      source_url: linkedFilm(world, chat),
      duration: FILM_SECONDS,
    },
    {
      id: 'ls_tube',
      title: 'مقابلة مع متداول',
      section: second,
      source: 'youtube',
      source_url: 'https://www.youtube.com/watch?v=aqz-KE-bpKQ',
      duration: 634,
    },
    {
      id: 'ls_risk',
      title: 'إدارة المخاطر',
      section: '',
      video: uploaded('risk', { renditions: ['360'] }),
    },
  ];
  // Lessons with a `source` keep their own address. The others get an uploaded video, placed
  // before the spread so that a lesson can bring its own: `ls_risk` thereby keeps its single
  // rendition.
  for (const lesson of lessons)
    addLesson(world, chat, lesson.source ? lesson : { video: uploaded(lesson.id), ...lesson });
  // These fields override the ready state that `uploaded` assumes: one video is stuck at 42
  // percent, the other has failed with an error text. The last lesson has neither video nor
  // source.
  const status = { status: 'processing', progress: 42 } as const;
  const broken = { status: 'failed', progress: 0, error: 'no video track' } as const;
  addLesson(world, chat, { title: 'خطة التداول', video: uploaded('plan', status) });
  addLesson(world, chat, { title: 'يوميات التداول', video: uploaded('diary', broken) });
  addLesson(world, chat, { title: 'الاختبار النهائي' });

  const ask = (minutesAgo: number, lesson: string, account: string, t: number, body: string) => {
    // The lesson must have been added already and its id must match, or there is nothing to attach
    // the question to.
    const about = courseOf(world, chat).lessons.find(({ id }) => id === lesson)!;
    const at = world.now() - minutesAgo * MINUTE;
    askAboutLesson(world, chat, about, { account, t, body, at });
  };
  ask(95, 'ls_trend', 'u_noor', 95.9, 'هل يكفي لمسان لرسم الخط؟');
  // Runs while the course has just one question, so index 0 is certainly the one asked above.
  courseOf(world, chat).questions[0]!.answered = true;
  ask(64, 'ls_candles', 'u_sam', 41, 'Does the same hold for weekly candles?');
  ask(50, 'ls_candles', 'u_huda', 75.9, 'لماذا نستخدم الإغلاق وليس أعلى سعر؟');
}

function studioLight(world: World, chat: Chat) {
  const course = courseOf(world, chat);
  Object.assign(course, { title: 'Light, step by step', about: 'One lamp first, then three.' });
  const titles = [
    'One lamp and a white wall',
    'Soft and hard light',
    'Three lamps',
    'Retouching skin',
  ];
  titles.forEach((title, i) => {
    const id = `ls_light_${i + 1}`;
    // The first three lessons share a section, and the fourth begins another.
    const section = i < 3 ? 'In the studio' : 'At the desk';
    addLesson(world, chat, { id, title, section, video: uploaded(id) });
  });
}

/** An academy's course with its community, and a group for subscribers. */
export function lessons(world: World, longAgo: number) {
  // The id is named in the academy's course list, and `ac_bayan` is the id under which `academies`
  // adds the academy later.
  const course = addChat(world, {
    id: 'c_course',
    kind: 'community',
    title: 'دورة التحليل الفني',
    about: 'مجتمع طلاب الدورة: أسئلة، واجبات، ولقاء أسبوعي.',
    avatar: avatar(world, 14),
    academy: 'ac_bayan',
    course: true,
    visibility: 'request',
    createdBy: 'u_layla',
    createdAt: longAgo,
    noSave: true,
    lockedContent: true,
    privateChat: true,
    privateTo: 'coaches',
  });
  const team = {
    u_layla: { role: 'owner', title: 'أ. ليلى' },
    u_omar: { role: 'admin', title: 'مدرّب' },
  } as const;
  people(course, team, ['u_sam', 'u_huda', 'u_noor', 'u_yousef', 'u_salma'], longAgo);
  talk(world, course, 'ar', 180, { quietFor: 2 * HOUR });
  technicalAnalysis(world, course);
  // Must follow `talk`, because the four unread messages are counted from the end of what is
  // stored.
  leaveUnread(course, { u_sam: 4 });

  const studio = addChat(world, {
    id: 'c_studio',
    title: 'Studio Pro',
    about: 'Lighting and retouching, for subscribers.',
    avatar: avatar(world, 31),
    course: true,
    paid: true,
    accessMode: 'subscribers',
    noScreenshots: true,
    slowMode: 30,
    createdBy: 'u_grace',
    createdAt: longAgo,
  });
  // `u_sam` is an ordinary member here, so the group for subscribers can be seen from the inside.
  people(studio, { u_grace: { role: 'owner' } }, ['u_sam', 'u_omar', 'u_ada', 'u_mei'], longAgo);
  talk(world, studio, 'en', 75, { quietFor: 9 * HOUR });
  studioLight(world, studio);
  leaveUnread(studio, {});
}
