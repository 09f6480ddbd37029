import { addChat, type World } from '../../world';
import { avatar, HOUR, leaveUnread, people, talk, tell } from '../scenery';

/** An academy's course with its community, and a group for subscribers. */
export function lessons(world: World, longAgo: number) {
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
  const place = { key: '', lesson_id: 'ls_candles', t: 312, title: 'قراءة الشموع', question: true };
  tell(world, course, [
    [50, 'u_huda', 'لماذا نستخدم الإغلاق وليس أعلى سعر؟', { kind: 'lesson', media: place }],
  ]);
  leaveUnread(course, { u_sam: 4 });

  const studio = addChat(world, {
    id: 'c_studio',
    title: 'Studio Pro',
    about: 'Lighting and retouching, for subscribers.',
    avatar: avatar(world, 31),
    paid: true,
    accessMode: 'subscribers',
    noScreenshots: true,
    slowMode: 30,
    createdBy: 'u_grace',
    createdAt: longAgo,
  });
  people(studio, { u_grace: { role: 'owner' } }, ['u_sam', 'u_omar', 'u_ada', 'u_mei'], longAgo);
  talk(world, studio, 'en', 75, { quietFor: 9 * HOUR });
  leaveUnread(studio, {});
}
