/*
 * Builds one large community step by step: the chat, its members, a long run of generated talk,
 * then hand-written messages that replies, pins and the activity log refer to by fixed numbers.
 * The members must be in place before the log is written, because it looks them up by id. A
 * separate updates channel is made last and linked back through its id.
 */
import { computeSignal } from '../../../src/lib/signal/compute';
import { addInvite } from '../../api/joining';
import { logged } from '../../api/log';
import { makeUpdatesChannel } from '../../api/settings';
import { addChat, type Chat, type Member, type World } from '../../world';
import { speakers } from '../cast';
import {
  avatar,
  DAY,
  filesOf,
  HOUR,
  leaveUnread,
  MINUTE,
  people,
  poll,
  talk,
  tell,
} from '../scenery';

/** The large Arabic community: ten thousand messages, signals, polls, private messages. */
export function markets(world: World, longAgo: number) {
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
  // The count is tied to the numbers below: 9985 messages here plus the 15 later ones without a
  // thread make 10,000. The five quiet hours (300 minutes) leave room for the first of those, sent
  // 290 minutes ago.
  talk(world, chat, 'ar', 9985, { quietFor: 5 * HOUR });

  // One link for each condition: limited in uses and time, needing approval, expired a day ago,
  // used up by its one guest, and revoked.
  for (const link of [
    { label: 'ورشة الربيع', uses: 18, maxUses: 100, expiresAt: world.now() + 5 * DAY },
    { label: 'Analysts', uses: 2, expiresAt: null, needsApproval: true },
    { label: 'معرض دبي', uses: 41, expiresAt: world.now() - DAY },
    { uses: 1, maxUses: 1, email: 'guest@kelvor.test' },
    { label: 'Old flyer', uses: 7, revoked: true },
  ])
    addInvite(world, chat.id, link);

  const files = filesOf(world, chat);
  // No stop is passed here, only a ratio of 2; the status is laid over the computed result when
  // the message is sent.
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
  // Votes map an account to the index of its option, so with `correct: 0` u_salma is right and
  // u_faisal is wrong.
  const quiz = poll(
    ['أمر يحد من الخسارة', 'ضمان للربح', 'رسوم الوسيط'],
    { u_salma: 0, u_faisal: 1 },
    {
      quiz: true,
      correct: 0,
      explanation: 'يُغلق الصفقة عند سعر تحدده مسبقًا.',
      closesAt: world.now() + 2 * DAY,
    },
  );
  // Each row starts with its age in minutes, oldest first. The one row marked hidden is the
  // message that `teamwork` later searches for and reports.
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
  // Counting on from 9985 and passing over the two rows with a thread, 9988 is the poll about
  // Thursday and 9998 the reminder of the rules. A row added above them would shift both.
  chat.pins = [9998, 9988];
  leaveUnread(chat, { u_sam: 9, u_omar: 3 });
  recentChanges(world, chat);

  const updates = makeUpdatesChannel(world, chat);
  chat.updatesChannel = updates.id;
  tell(world, updates, [
    [3 * 1440, 'u_layla', 'أهلًا بكم في قناة التحديثات. ننشر هنا المواعيد والملخصات فقط.'],
    [26 * 60, 'u_layla', 'لقاء الخميس: الساعة 8:00 مساءً بتوقيت الرياض.'],
  ]);
  leaveUnread(updates, { u_sam: 1 });
}

/** Fills the statistics of the last month, and the activity log. */
function recentChanges(world: World, chat: Chat) {
  const ago = (time: number) => ({ at: world.now() - time });
  // The lookups rely on `people` having added all four; a missing one would make the assignments
  // to `joinedAt` throw.
  const [layla, omar, sam, ingrid] = ['u_layla', 'u_omar', 'u_sam', 'u_ingrid'].map((id) =>
    chat.members.get(id)!,
  );
  // Replaces the old joining date given by `people`, so that these two count as recent arrivals.
  sam!.joinedAt = ago(3 * DAY).at;
  ingrid!.joinedAt = ago(12 * DAY).at;
  logged(world, chat, { account: 'u_peter', anonymous: false }, 'leave', ago(16 * DAY));
  logged(world, chat, layla!, 'settings', { ...ago(9 * DAY), detail: { slow_mode: 0 } });
  logged(world, chat, omar!, 'room_start', ago(4 * DAY));
  // Must name the same message as the first pin; it was sent 11 minutes ago and is pinned a minute
  // later.
  logged(world, chat, layla!, 'pin', { ...ago(10 * MINUTE), detail: { seq: 9998 } });
}
