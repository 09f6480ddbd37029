/*
 * Creates the groups of the academy `ac_bayan` and then the academy itself, with its courses and
 * staff. The groups refer to the academy by id before it exists, and its course list refers back
 * to chats by id. One of those, `c_course`, comes from the `lessons` scene, which `settle` runs
 * earlier. `u_sam` is the outsider here: free to ask, waiting for an answer, or banned, depending
 * on the group.
 */
import { addAcademy } from '../../api/academy';
import { addChat, type World } from '../../world';
import { avatar, DAY, leaveUnread, people, talk } from '../scenery';

/** An academy, its staff, and groups in which "member" has each possible status. */
export function academies(world: World, longAgo: number) {
  // Fields in `change` override the shared ones. `u_sam` is left out of the members, since a
  // request or a ban makes sense only for somebody outside.
  const group = (id: string, title: string, about: string, change: object = {}) => {
    const place = { academy: 'ac_bayan', createdBy: 'u_layla', createdAt: longAgo };
    const chat = addChat(world, { id: `c_${id}`, title, about, ...place, ...change });
    people(chat, { u_layla: { role: 'owner' } }, ['u_huda', 'u_noor'], longAgo);
    talk(world, chat, 'ar', 12, { quietFor: 5 * DAY });
    leaveUnread(chat, {});
    return chat;
  };
  const request = { visibility: 'request' };
  group('open_evening', 'أمسية مفتوحة', 'أسئلة الزوار، كل ثلاثاء.');
  group('risk_class', 'الدعم – إدارة المخاطر', 'لطلاب دورة إدارة المخاطر.', request);
  const [waits, banned] = [
    group('options_class', 'Support – Options for people who have never traded any', '', request),
    group('quiet_traders', 'متداولون هادئون', ''),
  ];
  // The request goes to a group with `request` visibility, while `c_risk_class` has the same
  // visibility and no request, which shows the state before asking.
  waits.joinRequests.set('u_sam', { note: '', answers: [], at: world.now() });
  banned.banned.add('u_sam');
  group('alumni', 'خريجو الأكاديمية', 'لمن أتمّ دورتين.', { visibility: 'private' });

  const email = (id: string) => world.accounts.get(id)!.email;
  // The first coach takes the email of an existing account and has two courses; the second has a
  // written-out address and no courses, so both cases appear.
  addAcademy(
    world,
    world.accounts.get('u_layla')!,
    {
      id: 'ac_bayan',
      name: 'أكاديمية البيان',
      handle: 'bayan_academy',
      avatar: avatar(world, 52),
      verified: true,
      about: 'نعلّم قراءة الأسواق بهدوء: دورات قصيرة، وتمارين، ومجتمع يجيب.',
      courses: [
        { id: 'co_analysis', title: 'التحليل الفني', chat: 'c_course' },
        { id: 'co_risk', title: 'إدارة المخاطر', chat: 'c_risk_class' },
        {
          id: 'co_options',
          title: 'Options for people who have never traded any',
          chat: 'c_options_class',
        },
      ],
      staff: [
        {
          id: 'st_omar',
          nickname: 'Coach Omar',
          email: email('u_omar'),
          role: 'coach',
          courses: ['co_analysis', 'co_risk'],
        },
        {
          id: 'st_new',
          nickname: 'أ. ريم',
          email: 'reem.with.a.very.long.address@academy.example',
          role: 'coach',
          courses: [],
        },
      ],
    },
    'أ. ليلى',
  );
}
