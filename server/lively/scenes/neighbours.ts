/*
 * Turns a table of short rows into populated communities, then gives u_sam a different standing in
 * several of them: invited, banned, waiting or short of a requirement. `teamwork` is a separate
 * step that files join requests and reports in chats built elsewhere, so c_course, c_walks and
 * c_markets must exist before it runs. Chats are found again by ids made from the handles in the
 * table.
 */
import { pay } from '../../api/payment';
import { report } from '../../api/report';
import { addVerified, requireAccounts } from '../../api/verification';
import { addChat, type Chat, type World } from '../../world';
import { speakers } from '../cast';
import type { Language } from '../dialogues';
import { avatar, DAY, HOUR, leaveUnread, people, talk } from '../scenery';

/**
 * The optional last element holds chat fields that override the defaults set for each row.
 */
type Neighbour = [
  handle: string,
  language: Language,
  title: string,
  about: string,
  furtherMembers: number,
  more?: Partial<Chat>,
];

/**
 * The trailing space separates the copies when the text is repeated four times for a very long
 * description; `trim` then drops the last one.
 */
const ARTICLE =
  'Everything about old radios: repairs, valves, schematics, and where to find them. ';

const FEATURED = { official: true };

/**
 * The position of a row decides its avatar and how long it has been quiet, so inserting one in the
 * middle changes those after it.
 */
const NEIGHBOURS: Neighbour[] = [
  ['robot_garage', 'en', 'Robot Garage', 'We build small robots that fail in large ways.', 2140],
  ['riyadh_runners', 'ar', 'عدّاؤو الرياض', 'نركض كل يوم جمعة قبل الشروق.', 870],
  ['jardin_partage', 'fr', 'Le jardin partagé', 'Semis, conseils et récoltes.', 312],
  ['madres_cafe', 'es', 'Café de las madres', 'Charlas sin prisa.', 95, { visibility: 'request' }],
  ['old_radios', 'en', 'The Old Radio Repair Society', ARTICLE.repeat(4).trim(), 18_403],
  ['morning_news', 'ar', 'أخبار الصباح', 'أهم العناوين في دقيقتين.', 92_000, { format: 'channel' }],
  ['chess_daily', 'en', 'Chess, one puzzle a day', 'White to move.', 6_720, { format: 'channel' }],
  [
    'night_school',
    'en',
    'Night School',
    'Quiet study with others.',
    430,
    {
      joinForm: {
        questions: ['What would you like to learn?', 'How did you hear of us?'],
        rules: 'Microphones stay off. Be kind. No advertising.',
        review: true,
      },
    },
  ],
  [
    'studio_light',
    'en',
    'Studio Light Masterclass',
    'For subscribers.',
    58,
    { paid: true, accessMode: 'subscribers' },
  ],
  ['founders', 'en', 'The Founders’ Table', 'Companies begin here, over soup.', 5120, FEATURED],
  ['creators', 'en', 'Creators’ Workshop', 'For those who publish.', 1290, FEATURED],
  [
    'trading',
    'ar',
    'غرفة التداول المفتوحة',
    'نتداول الأفكار لا الأموال.',
    8800,
    { ...FEATURED, visibility: 'request' },
  ],
  ['kiln', 'en', 'Kiln & Clay', 'A course in bowls.', 41, { accessMode: 'subscribers' }],
  ['dawn_choir', 'en', 'Dawn Choir', 'Nobody is a tenor.', 18, { visibility: 'request' }],
  ['quiet_corner', 'en', 'Quiet Corner', 'Shh.', 77],
];

/** Communities that no guest is in, to be found, joined and advertised. */
export function neighbours(world: World, longAgo: number) {
  NEIGHBOURS.forEach(([handle, language, title, about, furtherMembers, more], i) => {
    // Takes the last three speakers of the language: the first of them owns the chat and the rest
    // join as members. With five speakers, the third is the owner.
    const [owner = '', ...others] = speakers(language).slice(-3);
    // Renaming a handle changes this id, which the invitations, `standings` and a staff report
    // spell out in full.
    const id = `c_${handle}`;
    const chat = addChat(world, { id, handle, title, about, furtherMembers, createdBy: owner });
    // `more` comes last so that a row can replace these defaults or add fields such as `format`.
    Object.assign(chat, { kind: 'community', createdAt: longAgo, ...more });
    // Rows 2, 6, 10 and 14 get no picture here, so chats without one are represented too.
    if (i % 4 !== 2) chat.avatar = avatar(world, 80 + i);
    people(chat, { [owner]: { role: 'owner' } }, others, longAgo);
    // The last talk lies one hour back for the first row and fifteen for the last, which spreads
    // the communities out in time.
    talk(world, chat, language, 12, { quietFor: (i + 1) * HOUR });
    leaveUnread(chat, {});
  });
  // The inner map goes from the chat's id to the account that sent the invitation.
  world.invitations.get('u_sam')!.set('c_robot_garage', 'u_ravi');
  world.invitations.get('u_sam')!.set('c_jardin_partage', 'u_mathieu');
  standings(world);
}

/** The status of "member" in some of them. */
function standings(world: World) {
  const chat = (id: string) => world.chats.get(id)!;
  chat('c_quiet_corner').banned.add('u_sam');
  chat('c_dawn_choir').joinRequests.set('u_sam', { at: world.now() - DAY });
  pay(world, chat('c_kiln'), 'member@kelvor.test', { takesMs: 30 * DAY });
  addVerified(world, 'u_sam', { provider_id: 'youtube', handle: '@samwalks', metric: 12 });
  // The YouTube figure of 12 recorded above is below the 1000 asked for here, and no website is
  // added for u_sam, so neither requirement is met by this scene.
  requireAccounts(world, 'c_creators', [
    { provider_id: 'website', min_metric: 0 },
    { provider_id: 'youtube', min_metric: 1000 },
  ]);
}

/** Work for the communities' teams: join requests and reports. */
export function teamwork(world: World) {
  const course = world.chats.get('c_course')!;
  // Shared by the form and both answers, so that each answer repeats the question word for word.
  const q = 'ما خبرتك السابقة في التداول؟';
  course.joinForm = { questions: [q], rules: 'لا تُنشر مواد الدورة خارجها.', review: true };
  const at = world.now() - DAY;
  course.joinRequests.set('u_khalid', {
    answers: [{ q, a: 'سنة واحدة، أغلبها أخطاء.' }],
    registered: true,
    at,
  });
  course.joinRequests.set('u_mariam', {
    answers: [{ q, a: 'لا شيء بعد.' }],
    registered: false,
    at: at + HOUR,
  });
  const walks = world.chats.get('c_walks')!;
  walks.joinRequests.set('u_grace', { note: 'I bring my own lantern.', at });

  const { messages } = world.chats.get('c_markets')!;
  // Takes the first hidden message, which the markets scene provides. Without one, reading
  // `promise.seq` below would throw.
  const promise = messages.find(({ hidden }) => hidden)!;
  // `forTeam` marks this as work for the community's own team; the reports in the staff scene do
  // not set it.
  report(world, {
    id: 'rp_1',
    by: 'u_sam',
    reason: 'scam',
    comment: 'Promises profits',
    target: { kind: 'message', id: String(promise.seq), chat: 'c_markets', seq: promise.seq },
    forTeam: true,
  });
  report(world, {
    id: 'rp_2',
    by: 'u_huda',
    reason: 'spam',
    comment: '',
    target: { kind: 'user', id: 'u_faisal', chat: 'c_markets' },
    forTeam: true,
  });
}
