import { computeSignal } from '../../src/lib/signal/compute';
import { savedChat } from '../api/chat';
import { gifs } from '../api/emoji';
import { keepingOf } from '../api/file';
import { newPoll } from '../api/poll';
import { makeUpdatesChannel } from '../api/settings';
import { openSupport } from '../api/support';
import { remove } from '../posting';
import { callText, TEXTS } from '../texts';
import {
  addAccount,
  addChat,
  type Chat,
  type Member,
  type Poll,
  type PrivateRequest,
  type World,
} from '../world';
import { GUESTS, PEOPLE, speakers } from './cast';
import type { Language } from './dialogues';
import { avatar, filesOf, leaveUnread, people, talk, tell } from './scenery';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

const poll = (options: string[], votes: Record<string, number>, more: Partial<Poll> = {}): Poll =>
  newPoll(options, {
    votes: new Map(Object.entries(votes).map(([id, i]) => [id, [`o${i + 1}`]])),
    ...more,
  });

/** Makes the world that `npm start` shows: the same one at every start, its last hours just behind us. */
export function settle(world: World) {
  const longAgo = world.now() - 400 * DAY;
  Object.assign(world.features, { payments: true, ads: true, device_linking: true });
  PEOPLE.forEach(([id, name, username], i) => {
    const account = addAccount(world, { id, name, username });
    account.email = GUESTS.find((guest) => guest.name === name)?.email ?? account.email;
    if (i % 3 !== 1) account.avatar = avatar(world, i + 1);
  });
  addAccount(world, { id: 'u_helper', name: 'مساعد البيان', username: 'albayan_helper' });
  world.accounts.get('u_ingrid')!.platformAdmin = true;
  world.accounts.get('u_sam')!.bio = 'Film cameras, long walks, short messages.';
  const layla = world.accounts.get('u_layla')!;
  layla.bio = 'أكتب عن الأسواق والقهوة، بهذا الترتيب.';

  const academy = { name: 'أكاديمية البيان', handle: 'bayan_academy' };
  world.academies.set('ac_bayan', academy);
  layla.academies.push({ id: 'ac_bayan', ...academy, role: 'owner', nickname: 'أ. ليلى' });
  world.brands.set('br_bayan', {
    id: 'br_bayan',
    name: 'البيان المالي',
    handle: 'albayan_fin',
    avatar: avatar(world, 77),
    verified: true,
    about: 'تعليم وتحليل مالي باللغة العربية',
    managers: ['u_layla'],
  });

  const markets = marketsCommunity(world, longAgo);
  photographers(world, longAgo);
  channels(world, longAgo);
  lessons(world, longAgo);
  smallGroups(world, longAgo);
  requestsTo(world, markets);
  directChats(world, longAgo);
}

/** The large Arabic community: ten thousand messages, signals, polls, private messages. */
function marketsCommunity(world: World, longAgo: number): Chat {
  const chat = addChat(world, {
    id: 'c_markets',
    kind: 'community',
    title: 'مجتمع الأسواق العربية',
    about: 'نقاش يومي عن الأسهم والذهب والعملات. لا نصائح مالية هنا، بل خبرات نتشاركها.',
    avatar: avatar(world, 21),
    handle: 'arab_markets',
    brand: 'br_bayan',
    createdBy: 'u_layla',
    createdAt: longAgo,
    furtherMembers: 12_480,
    signals: true,
    privateChat: true,
    privateMsg: true,
    adsOn: true,
    bot: 'u_helper',
  });
  const team: Record<string, Partial<Member>> = {
    u_layla: { role: 'owner', title: 'المؤسسة' },
    u_omar: { role: 'admin', title: 'محلل أول' },
    u_helper: { role: 'admin', perms: ['post'] },
  };
  people(chat, team, ['u_sam', 'u_ingrid', ...speakers('ar')], longAgo);
  talk(world, chat, 'ar', 9985, 5 * HOUR);

  const files = filesOf(world, chat);
  const gold = computeSignal({
    symbol: 'XAUUSD',
    side: 'buy',
    entry: 2412.5,
    sl: null,
    tps: [2428, 2440].map((value) => ({ mode: 'price', value })),
    rr: 2,
    order: 'market',
    note: 'الدخول على مرحلتين',
  });
  const report = files.document('weekly-report.pdf', [
    'Weekly report',
    'Gold +1.8 %',
    'Oil -0.6 %',
  ]);
  const topics = ['إدارة المخاطر', 'التحليل الأساسي', 'علم نفس المتداول'];
  const quiz = poll(
    ['أمر يحد من الخسارة', 'ضمان للربح', 'رسوم الوسيط'],
    { u_salma: 0, u_faisal: 1 },
    {
      quiz: true,
      correct: 'o1',
      explanation: 'يُغلق الصفقة عند سعر تحدده مسبقًا.',
      closesAt: world.now() + 2 * DAY,
    },
  );
  tell(world, chat, [
    [290, 'u_omar', '', { kind: 'signal', signal: { ...gold, status: 'tp1' } }],
    [250, 'u_huda', 'تحقق الهدف الأول بسرعة 👏'],
    [
      200,
      'u_layla',
      'ما الموضوع الذي تفضلونه للقاء الخميس؟',
      { kind: 'poll', poll: poll(topics, { u_huda: 0, u_noor: 2, u_yousef: 0, u_mariam: 1 }) },
    ],
    [150, 'u_khalid', 'منظر المكتب هذا الصباح', { kind: 'image', media: files.picture(1) }],
    [120, 'u_noor', '', { kind: 'voice', media: files.voice(2) }],
    [95, 'u_omar', 'تقرير الأسبوع', { kind: 'file', media: report }],
    [60, 'u_layla', 'سؤال اليوم: ماذا يعني وقف الخسارة؟', { kind: 'poll', poll: quiz }],
    [40, 'u_sam', 'Hi! Is there a summary of the rules in English?', { thread: 'u_sam' }],
    [35, 'u_omar', 'Not yet, but I can send you one tomorrow.', { thread: 'u_sam' }],
    [31, 'u_mariam', '@sam_rivera أهلًا بك معنا! من أي مدينة أنت؟'],
    [22, 'u_tariq', 'أي أخبار عن النفط؟ https://example.com/news/oil-today'],
    [21, 'u_yousef', 'ارتفع قليلًا بعد البيان', { replyTo: 9994 }],
    [15, 'u_salma', '😂😂😂'],
    [12, 'u_faisal', 'اشتروا الآن واربحوا مليونًا!!!', { hidden: true }],
    [11, 'u_layla', 'نذكّر الجميع بقواعد المجتمع: لا وعود بالأرباح.'],
    [9, 'u_huda', 'شكرًا ليلى 🌷', { replyTo: 9998 }],
    [6, 'u_omar', 'البث يبدأ بعد قليل، جهّزوا أسئلتكم'],
  ]);
  chat.pins = [9998, 9988];
  leaveUnread(chat, { u_sam: 9, u_omar: 3 });

  const updates = makeUpdatesChannel(world, chat);
  chat.updatesChannel = updates.id;
  tell(world, updates, [
    [3 * 1440, 'u_layla', 'أهلًا بكم في قناة التحديثات. ننشر هنا المواعيد والملخصات فقط.'],
    [26 * 60, 'u_layla', 'لقاء الخميس: الساعة 8:00 مساءً بتوقيت الرياض.'],
  ]);
  leaveUnread(updates, { u_sam: 1 });
  return chat;
}

/** Pictures, a video that is still being prepared, stickers, forwards, an edited and a deleted message. */
function photographers(world: World, longAgo: number) {
  const chat = addChat(world, {
    id: 'c_photo',
    kind: 'community',
    title: 'Weekend Photographers',
    about: 'Walks, prints, and friendly critique. New theme every month.',
    avatar: avatar(world, 5),
    handle: 'weekend_photo',
    createdBy: 'u_grace',
    createdAt: longAgo,
    furtherMembers: 342,
    privateChat: true,
  });
  const team = {
    u_grace: { role: 'owner' },
    u_omar: { role: 'admin' },
    u_sam: { pinned: true },
  } as const;
  people(chat, team, ['u_layla', ...speakers('en')], longAgo);
  talk(world, chat, 'en', 620, 3 * HOUR);
  const files = filesOf(world, chat);
  const first = chat.messages.length + 1;
  const faces = { sticker: gifs(world, 'stickers')[3]!, gif: gifs(world, 'gifs')[2]! };
  const face = (kind: 'sticker' | 'gif') => {
    const { id: gid, url, w, h } = faces[kind];
    return { kind, media: { gid, url, w, h } };
  };
  const walks = { title: 'City Night Walks', about: 'Two hours, one lantern.', member_count: 60 };
  tell(world, chat, [
    [
      170,
      'u_mei',
      'First light at the harbour',
      {
        kind: 'image',
        media: files.picture(0),
        reactions: { '❤️': ['u_grace', 'u_ada', 'u_sam'], '🔥': ['u_jonas'] },
      },
    ],
    [169, 'u_mei', '', { kind: 'image', media: files.picture(1) }],
    [168, 'u_mei', '', { kind: 'image', media: files.picture(2) }],
    [140, 'u_jonas', 'The second one belongs on a wall, Mei.', { replyTo: first + 1 }],
    [
      90,
      'u_ada',
      'Timelapse from the roof',
      { kind: 'video', media: { ...files.picture(4), duration: 14, video_state: 'processing' } },
    ],
    [80, 'u_ada', 'And last night’s sunset', { kind: 'video', media: files.video() }],
    [75, 'u_ravi', '', { kind: 'voice', media: files.voice(5) }],
    [74, 'u_peter', '', face('sticker')],
    [73, 'u_ada', '', face('gif')],
    [60, 'u_peter', 'Wrong chat, sorry'],
    [52, 'u_jonas', 'The lab on Mill Street closes at six today, not at seven'],
    [
      48,
      'u_grace',
      'You can now schedule messages up to a year ahead.',
      { fwd: { name: 'Ingrid Solheim', chat: 'Kelvor' } },
    ],
    [
      30,
      'u_grace',
      'For the night owls among us',
      {
        kind: 'promo',
        media: {
          ...walks,
          chat_id: 'c_walks',
          format: 'group',
          paid: false,
          avatar_key: null,
          handle: null,
        },
      },
    ],
    [18, 'u_grace', '@sam_rivera will you bring the big tripod on Saturday?'],
    [17, 'u_jonas', 'And the cinnamon buns, please 🙏'],
  ]);
  remove(world, chat, chat.messages[first + 8]!);
  chat.messages[first + 9]!.editedAt = world.now() - 50 * MINUTE;
  chat.pins = [first];
  keepingOf(world).set(chat.id, { originalDays: 30 });
  leaveUnread(chat, { u_sam: 2, u_layla: 30 });
}

function channels(world: World, longAgo: number) {
  const news = addChat(world, {
    id: 'c_kelvor',
    kind: 'community',
    format: 'channel',
    title: 'Kelvor',
    about: 'What is new in the app.',
    handle: 'kelvor',
    official: true,
    createdBy: 'u_ingrid',
    createdAt: longAgo,
    furtherMembers: 48_210,
  });
  people(news, { u_ingrid: { role: 'owner' } }, ['u_sam', 'u_layla', 'u_omar'], longAgo);
  tell(world, news, [
    [24 * 1440, 'u_ingrid', 'Voice rooms are here: start one from the menu of your group.'],
    [18 * 1440, 'u_ingrid', 'You can now schedule messages up to a year ahead.'],
    [12 * 1440, 'u_ingrid', 'Polls can be quizzes. Try one in your community!'],
    [
      6 * 1440,
      'u_ingrid',
      'Thank you for 40,000 readers 💙',
      { reactions: { '❤️': ['u_sam', 'u_layla'] } },
    ],
  ]);
  leaveUnread(news, {});

  const gold = addChat(world, {
    id: 'c_gold',
    kind: 'community',
    format: 'channel',
    title: 'البيان المالي | نبض الذهب',
    about: 'سعر الذهب في دقيقة، كل صباح.',
    avatar: avatar(world, 9),
    handle: 'gold_pulse',
    brand: 'br_bayan',
    createdBy: 'u_layla',
    createdAt: longAgo,
    furtherMembers: 5210,
  });
  const silent = { muted: true, mute: { mode: 'all' as const, until: null, keep: [] } };
  const team = { u_layla: { role: 'owner' }, u_omar: { role: 'admin' }, u_sam: silent } as const;
  people(gold, team, speakers('ar'), longAgo);
  for (let day = 60; day > 0; day -= 1) {
    const price = 2380 + ((day * 37) % 90);
    const text = `سعر الأونصة صباح اليوم: ${price} دولارًا`;
    tell(world, gold, [[day * 1440 - 420, day % 2 ? 'u_omar' : 'u_layla', text]]);
  }
  leaveUnread(gold, { u_sam: 12 });
}

/** An academy's course with its community, and a group for subscribers. */
function lessons(world: World, longAgo: number) {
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
  talk(world, course, 'ar', 180, 2 * HOUR);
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
  talk(world, studio, 'en', 75, 9 * HOUR);
  leaveUnread(studio, {});
}

const LONG_TITLE =
  'The Society for the Preservation of Very Long Group Names and مجموعات ذات أسماء طويلة';

function smallGroups(world: World, longAgo: number) {
  const groups: [id: string, title: string, language: Language, owner: string, count: number][] = [
    ['g_rando', 'Les randonneurs du dimanche', 'fr', 'u_chloe', 240],
    ['g_cocina', 'Cocina en casa', 'es', 'u_lucia', 130],
    ['g_family', 'العائلة 🏡', 'ar', 'u_layla', 900],
    ['g_long', LONG_TITLE, 'en', 'u_peter', 24],
  ];
  groups.forEach(([id, title, language, owner, count], i) => {
    const chat = addChat(world, { id, title, visibility: 'private', createdBy: owner });
    if (i !== 2) chat.avatar = avatar(world, 40 + i);
    const guests = ['u_sam', 'u_layla', 'u_omar'];
    people(chat, { [owner]: { role: 'owner' } }, [...guests, ...speakers(language)], longAgo);
    talk(world, chat, language, count, (i + 1) * 11 * HOUR);
    leaveUnread(chat, { u_sam: i === 0 ? 5 : 0, u_layla: i === 1 ? 2 : 0 });
  });

  const hikers = world.chats.get('g_rando')!;
  hikers.room = { live: true, mode: 'open', banned: [] };
  hikers.roomStartedAt = world.now() - 12 * MINUTE;
  tell(world, hikers, [[12, 'u_chloe', TEXTS.roomStarted, { kind: 'system' }]]);

  const walks = addChat(world, {
    id: 'c_walks',
    kind: 'community',
    title: 'City Night Walks',
    about: 'Two hours, one lantern.',
    visibility: 'request',
    createdBy: 'u_ada',
    furtherMembers: 57,
  });
  people(walks, { u_ada: { role: 'owner' } }, ['u_jonas', 'u_ravi'], longAgo);
  talk(world, walks, 'en', 40, DAY);
  world.invitations.set('u_sam', new Map([['c_walks', 'u_ada']]));
}

/** Requests to the team: one waits, one is on hold, one has become a private chat. */
function requestsTo(world: World, group: Chat) {
  const ask = (student: string, hoursAgo: number, texts: string[], held = false) => {
    const id = world.newId('pr_');
    const createdAt = world.now() - hoursAgo * HOUR;
    const messages = texts.map((text, i) => ({
      id: i === 0 ? `initial_${id}` : `rq_${id}_${i}`,
      text,
      position: i + 1,
      created_at: createdAt + i * MINUTE,
      hidden: false,
    }));
    const request: PrivateRequest = {
      id,
      student,
      chat: group.id,
      status: 'pending',
      held,
      messages,
      createdAt,
      decidedAt: 0,
      supportChat: null,
    };
    world.requests.set(id, request);
    return request;
  };
  ask('u_salma', 2, ['السلام عليكم، لا أستطيع فتح تقرير الأسبوع.', 'جربت من جهازين مختلفين.']);
  ask('u_tariq', 20, ['هل يمكن نشر إعلان لدورتي هنا؟'], true);
  const accepted = ask('u_sam', 5, ['Hello, I have a question about my membership.']);
  const supportChat = openSupport(world, group, accepted, 'u_layla');
  Object.assign(accepted, {
    status: 'accepted',
    decidedAt: world.now(),
    supportChat: supportChat.id,
  });
  tell(world, supportChat, [[0, 'u_layla', 'Hi Sam! Of course, what is it about?']]);
  leaveUnread(supportChat, { u_sam: 1 });
}

function directChats(world: World, longAgo: number) {
  const pairs: [a: string, b: string, language: Language, count: number][] = [
    ['u_sam', 'u_grace', 'en', 85],
    ['u_layla', 'u_omar', 'ar', 320],
    ['u_sam', 'u_chloe', 'fr', 12],
  ];
  for (const [a, b, language, count] of pairs) {
    const chat = addChat(world, { id: `dm_${a}_${b}`, kind: 'dm', visibility: 'private' });
    people(chat, {}, [a, b], longAgo);
    talk(world, chat, language, count, 30 * HOUR);
    const system = { kind: 'system' } as const;
    tell(world, chat, [
      [29 * 60, a, TEXTS.missedCall, system],
      [28 * 60, b, callText(754), system],
    ]);
    leaveUnread(chat, {});
  }
  for (const id of ['u_sam', 'u_layla']) {
    const chat = savedChat(world, id);
    tell(world, chat, [[5 * 1440, id, 'https://example.com/reading-list']]);
    leaveUnread(chat, {});
  }
}
