/*
 * Builds the demo world: accounts, a brand, an academy, chats with long histories, polls, files
 * and requests to a team. `settle` is the way in, and the order of its calls matters: accounts
 * come first, since later steps look them up, and the markets community is made before the
 * requests that point at it. Most chats follow one path: `addChat`, then `people` for the members,
 * `talk` for a generated history, a few handwritten messages through `store`, and `leaveUnread`
 * last, because it counts the messages already there. Times are set back from `world.now()`, and
 * the histories draw from a seeded generator, so chance plays no part between starts.
 */
import { savedChat } from './account';
import { DIALOGUES, type Language } from './dialogues';
import { badge, landscape, pdf, sticker, voiceNote, waveform } from './drawing';
import { storeFile } from './media';
import { type Draft, store } from './posting';
import { makeUpdatesChannel } from './settings';
import { buildSignal } from './signals';
import { openSupport } from './support';
import { TEXTS } from './texts';
import {
  type Account,
  addAccount,
  addChat,
  type Chat,
  type Member,
  newMember,
  type Poll,
  type PrivateRequest,
  type World,
} from './world';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

/** Who can sign in for a look around; every address has the same fixed code. */
export const GUESTS = [
  { role: 'owner', email: 'owner@kelvor.test', name: 'ليلى حداد' },
  { role: 'admin', email: 'admin@kelvor.test', name: 'Omar Farouk' },
  { role: 'member', email: 'member@kelvor.test', name: 'Sam Rivera' },
  { role: 'platform staff', email: 'staff@kelvor.test', name: 'Ingrid Solheim' },
  { role: 'a new account', email: 'new@kelvor.test', name: '' },
];

/**
 * The order of the rows matters as well as their content: the position sets the avatar seed in
 * `settle`, and `speakers` returns ids in this order, which decides who says which line in `talk`.
 * A name that should get a guest's address has to match the one in `GUESTS` character for
 * character.
 */
const PEOPLE: [id: string, name: string, username: string, language: Language][] = [
  ['u_layla', 'ليلى حداد', 'layla_haddad', 'ar'],
  ['u_omar', 'Omar Farouk', 'omar_farouk', 'ar'],
  ['u_sam', 'Sam Rivera', 'sam_rivera', 'en'],
  ['u_ingrid', 'Ingrid Solheim', 'ingrid_s', 'en'],
  ['u_khalid', 'خالد بن عبد الرحمن آل منصور الشهراني', 'khalid_sh', 'ar'],
  ['u_noor', 'نور الدين', 'nooreddin', 'ar'],
  ['u_huda', 'هدى العلي', 'huda_alali', 'ar'],
  ['u_yousef', 'يوسف', 'yousef_k', 'ar'],
  ['u_mariam', 'مريم الكعبي', 'mariam_kaabi', 'ar'],
  ['u_tariq', 'طارق زيدان', 'tariq_zidan', 'ar'],
  ['u_salma', 'سلمى', 'salma_93', 'ar'],
  ['u_faisal', 'فيصل القحطاني', 'faisal_q', 'ar'],
  ['u_grace', 'Grace Okonkwo', 'grace_ok', 'en'],
  ['u_peter', 'Peter Featherstonehaugh-Montgomery', 'peter_fm', 'en'],
  ['u_mei', 'Mei Tanaka', 'mei_tanaka', 'en'],
  ['u_jonas', 'Jonas Lindqvist', 'jonas_l', 'en'],
  ['u_ada', 'Ada Brightwater', 'ada_bright', 'en'],
  ['u_ravi', 'Ravi', 'ravi_photo', 'en'],
  ['u_chloe', 'Chloé Beaumont', 'chloe_b', 'fr'],
  ['u_mathieu', 'Mathieu de La Rochefontaine', 'mathieu_lr', 'fr'],
  ['u_elodie', 'Élodie', 'elodie_rando', 'fr'],
  ['u_lucia', 'Lucía Fernández', 'lucia_fdez', 'es'],
  ['u_andres', 'Andrés María Etxeberria Goikoetxea', 'andres_etx', 'es'],
  ['u_pilar', 'Pilar', 'pilar_cocina', 'es'],
];

/**
 * An id that isn't in `PEOPLE`, such as `u_helper`, counts as an Arabic speaker.
 */
export const languageOf = (account: string): Language =>
  PEOPLE.find(([id]) => id === account)?.[3] ?? 'ar';

const speakers = (language: Language) =>
  PEOPLE.filter(([, , , spoken]) => spoken === language).map(([id]) => id);

/** The same world at every start. */
function dice(seed: number) {
  // Each call to `dice` has its own state, so two chats filled one after the other don't disturb
  // each other's sequence.
  let state = seed;
  return () => {
    // The product can pass 2^53 and lose its low digits, but it is rounded the same way at each
    // run, so the sequence still repeats. The remainder keeps the state below 2^31, and so the
    // result is at least 0 and less than 1.
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648;
    return state / 2_147_483_648;
  };
}

/**
 * Returns the key of the stored file, not a URL. It hands over a function in place of finished
 * bytes, so the badge isn't drawn here, unlike the files in `filesOf`, which are passed as
 * buffers.
 */
function avatar(world: World, seed: number): string {
  const bytes = () => badge(seed);
  return storeFile(world, { type: 'image/png', bytes, chat: null, owner: '', folder: 'avatars' })
    .key;
}

/** The files that the histories show, drawn once for each chat. */
function filesOf(world: World, chat: Chat) {
  const secret = false;
  // The size is taken from the buffer itself, so it has to be drawn before it is stored. The
  // returned key and size are the base that each kind of media below spreads into its own fields.
  const keep = (type: string, bytes: Buffer, name?: string) => {
    const file = { type, bytes, chat: chat.id, name, owner: '', secret };
    return { key: storeFile(world, file).key, size: bytes.length };
  };
  // Derived from the lengths of the id and title, so a chat gets the same pictures at each start,
  // but renaming it can change them.
  const seed = chat.id.length + chat.title.length;
  return {
    picture(n: number) {
      // The numbers 2, 5, 8 and so on give an upright picture of 600 by 800, the others one of 900
      // by 600. The thumbnail uses the same seed at a third of each side, so picture 1 has one of
      // 300 by 200 with the same scene.
      const tall = n % 3 === 2;
      const [w, h] = tall ? [600, 800] : [900, 600];
      const thumb = keep('image/png', landscape(seed + n, w / 3, h / 3));
      return { ...keep('image/png', landscape(seed + n, w, h)), tkey: thumb.key, w, h };
    },
    voice(n: number) {
      // Gives 3 to 11 seconds. For `c_photo` the seed is 7 + 21 = 28, so `voice(5)` lasts 3 + 33 %
      // 9 = 9 seconds. The sound and the waveform get the same seed and duration, so they have to
      // change together.
      const duration = 3 + ((seed + n) % 9);
      return {
        ...keep('audio/wav', voiceNote(seed + n, duration)),
        duration,
        waveform: waveform(seed + n, duration),
      };
    },
    document: (name: string, lines: string[]) => ({
      ...keep('application/pdf', pdf(lines), name),
      name,
      mime: 'application/pdf',
    }),
  };
}

/** Fills a chat with talks that end a few minutes ago; the pauses between them are longer than within. */
function talk(world: World, chat: Chat, language: Language, count: number, quietFor = 4 * MINUTE) {
  // The seed depends on the length of the id and on the count: `c_markets` with 9985 messages
  // starts from 9 * 7919 + 9985 = 81256. Each draw below moves the sequence on, so adding,
  // dropping or reordering a call to `random` changes the rest of the history.
  const random = dice(chat.id.length * 7919 + count);
  // Members have to be added before this runs. At least one must speak the language, or there is
  // no id to pick as a sender. Members who speak another language stay silent in the history.
  const ids = speakers(language).filter((id) => chat.members.has(id));
  // Seven pauses in ten are under 3 hours; the others can be up to 14, which spreads a long
  // history over nights and quiet days.
  const pause = () => (random() < 0.7 ? random() * 3 * HOUR : random() * 14 * HOUR);
  const rows: { text: string; sender: string; gap: number; answers: boolean }[] = [];
  let deck: (readonly string[])[] = [];
  while (rows.length < count) {
    // The deck is dealt to its end before it is shuffled again, so no dialogue comes back until
    // the others have had their turn. Sorting works on a copy, since `sort` changes its array and
    // `DIALOGUES` is shared.
    if (deck.length === 0) deck = [...DIALOGUES[language]].sort(() => random() - 0.5);
    const lines = deck.pop()!;
    const first = Math.floor(random() * ids.length);
    lines.forEach((text, i) => {
      // Up to three neighbours in `ids` take turns. With ten speakers and `first` at 9, the lines
      // go to 9, 0, 1, 9 and so on. If just one member speaks the language, all lines are theirs.
      const sender = ids[(first + (i % 3)) % ids.length]!;
      const gap = i === 0 ? pause() : 15_000 + random() * 4 * MINUTE;
      rows.push({ text, sender, gap, answers: i > 0 && random() < 0.12 });
    });
  }
  // Dialogues are added whole, so there can be more rows than asked for. The surplus is cut from
  // the start, which keeps the end of the last dialogue whole and may leave the oldest one without
  // its opening.
  const kept = rows.slice(-count);
  // Works backwards, so that the last message falls `quietFor` before now. With gaps of 1 and 2
  // minutes after the first row and the usual 4 minutes of quiet, the three messages are 7, 6 and
  // 4 minutes old. The first row's own gap doesn't count, as nothing comes before it.
  let at = world.now() - quietFor - kept.slice(1).reduce((sum, { gap }) => sum + gap, 0);
  kept.forEach(({ text, sender, gap, answers }, i) => {
    if (i > 0) at += gap;
    const draft: Draft = { sender, text, createdAt: at };
    // Message numbers start at 1, so before this draft is stored the length is the number of the
    // message just above it. For the first kept row there may be none, hence the test of `i`.
    if (answers && i > 0) draft.replyTo = chat.messages.length;
    if (random() < 0.12) {
      // Each speaker joins in with a chance of 0.4. When nobody does, the draft gets no reactions
      // at all, not an emoji with an empty list.
      const fans = ids.filter(() => random() < 0.4);
      if (fans.length > 0)
        draft.reactions = { [['👍', '❤️', '😂', '🔥'][Math.floor(random() * 4)]!]: fans };
    }
    store(world, chat, draft);
  });
}

/**
 * Sets the members with a role or other settings first, then adds the plain ones. `others` is
 * often everybody who speaks a language, the owner included, so ids already present are skipped;
 * otherwise the owner would be replaced by an ordinary member.
 */
function people(chat: Chat, roles: Record<string, Partial<Member>>, others: string[], at: number) {
  for (const [id, member] of Object.entries(roles))
    chat.members.set(id, { ...newMember(id, member.role ?? 'member', at), ...member });
  for (const id of others)
    if (!chat.members.has(id)) chat.members.set(id, newMember(id, 'member', at));
}

/** Everybody has read everything but these, who left off `unread` messages ago. */
function leaveUnread(chat: Chat, unread: Record<string, number>) {
  // Call this after the last message is stored, since it counts back from the current length. With
  // 10 messages and 2 unread, `lastRead` becomes 8: a mention in message 8 is dropped, and one in
  // message 9 stays. More unread than there are messages gives 0.
  for (const member of chat.members.values()) {
    member.lastRead = Math.max(0, chat.messages.length - (unread[member.account] ?? 0));
    for (const seq of member.mentions) if (seq <= member.lastRead) member.mentions.delete(seq);
  }
}

/**
 * Votes are given as positions from 0 and turned into option ids from 1, so `u_noor: 2` becomes a
 * vote for `o3`. `more` is spread last and replaces the defaults; it isn't converted, so `correct`
 * has to be an id such as `o1`.
 */
const poll = (
  options: string[],
  votes: Record<string, number>,
  more: Partial<Poll> = {},
): Poll => ({
  options: options.map((text, i) => ({ id: `o${i + 1}`, text })),
  votes: new Map(Object.entries(votes).map(([id, i]) => [id, [`o${i + 1}`]])),
  multiple: false,
  quiz: false,
  anonymous: false,
  closesAt: null,
  closed: false,
  correct: null,
  explanation: '',
  ...more,
});

/** Makes the world that `npm start` shows. */
export function settle(world: World) {
  const now = world.now();
  const longAgo = now - 400 * DAY;
  Object.assign(world.features, { payments: true, ads: true, device_linking: true });

  PEOPLE.forEach(([id, name, username], i) => {
    // Guests are tied to people by name. The guest with the empty name matches nobody, so no
    // account is made for that address here.
    const guest = GUESTS.find((candidate) => candidate.name === name);
    const account: Partial<Account> & { id: string } = { id, name, username };
    if (guest) account.email = guest.email;
    // Leaves every third person without a picture, starting with the second, so that the screens
    // also show accounts that have none.
    if (i % 3 !== 1) account.avatar = avatar(world, i + 1);
    addAccount(world, account);
  });
  // The helper isn't in `PEOPLE`, so `speakers` doesn't return it and it never takes a line in a
  // generated talk. It has to exist before the markets community names it as its bot.
  addAccount(world, { id: 'u_helper', name: 'مساعد البيان', username: 'albayan_helper' });
  world.accounts.get('u_ingrid')!.platformAdmin = true;
  world.accounts.get('u_layla')!.bio = 'أكتب عن الأسواق والقهوة، بهذا الترتيب.';
  world.accounts.get('u_sam')!.bio = 'Film cameras, long walks, short messages.';

  const brand = {
    id: 'br_bayan',
    name: 'البيان المالي',
    handle: 'albayan_fin',
    avatar: avatar(world, 77),
    verified: true,
    about: 'تعليم وتحليل مالي باللغة العربية',
    managers: ['u_layla'],
  };
  world.brands.set(brand.id, brand);
  world.academies.set('ac_bayan', { name: 'أكاديمية البيان', handle: 'bayan_academy' });
  // The academy is written in two places: the world's own entry, and the owner's list with her
  // role and nickname. The id, name and handle are repeated by hand, so change both together.
  world.accounts.get('u_layla')!.academies.push({
    id: 'ac_bayan',
    name: 'أكاديمية البيان',
    handle: 'bayan_academy',
    role: 'owner',
    nickname: 'أ. ليلى',
  });

  const markets = marketsCommunity(world, longAgo);
  photographers(world, longAgo);
  channels(world, longAgo);
  course(world, longAgo);
  smallGroups(world, longAgo);
  privateTalks(world, markets);
  directChats(world, longAgo);
}

/** The large Arabic community: ten thousand messages, signals, polls, requests to the team. */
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
  people(
    chat,
    {
      u_layla: { role: 'owner', title: 'المؤسسة' },
      u_omar: { role: 'admin', title: 'محلل أول' },
      u_helper: { role: 'admin', perms: ['post'] },
      u_sam: {},
      u_ingrid: {},
    },
    speakers('ar'),
    longAgo,
  );
  // Ends 300 minutes ago, before the first handwritten row at 290, so the times keep rising. The
  // count is tied to the numbers further down: the rows take 9986 to 10000, and the replies and
  // pins refer to them.
  talk(world, chat, 'ar', 9985, 5 * HOUR);
  const files = filesOf(world, chat);
  const at = (minutes: number) => world.now() - minutes * MINUTE;
  const gold = buildSignal({
    symbol: 'XAUUSD',
    side: 'buy',
    entry: 2412.5,
    sl: null,
    tps: [
      { mode: 'price', value: 2428 },
      { mode: 'price', value: 2440 },
    ],
    rr: 2,
    order: 'market',
    note: 'الدخول على مرحلتين',
  });
  // Oldest first, since messages are numbered in the order they are stored. The ninth row, about
  // oil, is 9985 + 9 = 9994, which the tenth replies to; the thirteenth, about the rules, is 9998.
  // Adding or removing a row shifts the numbers after it, so `replyTo` and `pins` have to follow.
  const rows: (Draft & { createdAt: number })[] = [
    { sender: 'u_omar', kind: 'signal', signal: { ...gold, status: 'tp1' }, createdAt: at(290) },
    { sender: 'u_huda', text: 'تحقق الهدف الأول بسرعة 👏', createdAt: at(250) },
    {
      sender: 'u_layla',
      kind: 'poll',
      text: 'ما الموضوع الذي تفضلونه للقاء الخميس؟',
      poll: poll(['إدارة المخاطر', 'التحليل الأساسي', 'علم نفس المتداول'], {
        u_huda: 0,
        u_noor: 2,
        u_yousef: 0,
        u_mariam: 1,
        u_tariq: 0,
      }),
      createdAt: at(200),
    },
    {
      sender: 'u_khalid',
      kind: 'image',
      media: files.picture(1),
      text: 'منظر المكتب هذا الصباح',
      createdAt: at(150),
    },
    { sender: 'u_noor', kind: 'voice', media: files.voice(2), createdAt: at(120) },
    {
      sender: 'u_omar',
      kind: 'file',
      media: files.document('weekly-report.pdf', ['Weekly report', 'Gold +1.8 %', 'Oil -0.6 %']),
      text: 'تقرير الأسبوع',
      createdAt: at(95),
    },
    {
      sender: 'u_layla',
      kind: 'poll',
      text: 'سؤال اليوم: ماذا يعني وقف الخسارة؟',
      poll: poll(
        ['أمر يحد من الخسارة', 'ضمان للربح', 'رسوم الوسيط'],
        { u_salma: 0, u_faisal: 1 },
        {
          quiz: true,
          correct: 'o1',
          explanation: 'يُغلق الصفقة عند سعر تحدده مسبقًا.',
          closesAt: world.now() + 2 * DAY,
        },
      ),
      createdAt: at(60),
    },
    { sender: 'u_mariam', text: '@sam_rivera أهلًا بك معنا! من أي مدينة أنت؟', createdAt: at(31) },
    { sender: 'u_tariq', text: 'أي أخبار عن النفط؟ https://example.com/oil', createdAt: at(22) },
    { sender: 'u_yousef', text: 'ارتفع قليلًا بعد البيان', replyTo: 9994, createdAt: at(21) },
    { sender: 'u_salma', text: '😂😂😂', createdAt: at(15) },
    { sender: 'u_faisal', text: 'اشتروا الآن واربحوا مليونًا!!!', hidden: true, createdAt: at(12) },
    { sender: 'u_layla', text: 'نذكّر الجميع بقواعد المجتمع: لا وعود بالأرباح.', createdAt: at(11) },
    { sender: 'u_huda', text: 'شكرًا ليلى 🌷', replyTo: 9998, createdAt: at(9) },
    { sender: 'u_omar', text: 'البث يبدأ بعد قليل، جهّزوا أسئلتكم', createdAt: at(6) },
  ];
  for (const row of rows) store(world, chat, row);
  // These two belong to a thread under the id of `u_sam`. They are stored after the rows, though
  // their times are earlier than the last of those, so that they can't shift the numbers used
  // above.
  store(world, chat, {
    sender: 'u_sam',
    thread: 'u_sam',
    text: 'Hi! Is there a summary of the rules in English?',
    createdAt: at(40),
  });
  store(world, chat, {
    sender: 'u_omar',
    thread: 'u_sam',
    text: 'Not yet, but I can send you one tomorrow.',
    createdAt: at(35),
  });
  // The reminder of the rules (9998) and the first poll (9988).
  chat.pins = [9998, 9988];
  leaveUnread(chat, { u_sam: 9, u_omar: 3 });
  makeUpdates(world, chat);
  return chat;
}

function makeUpdates(world: World, group: Chat) {
  const channel = makeUpdatesChannel(world, group);
  // The group has to know its channel by id; the channel is made first because that id comes from
  // it.
  group.updatesChannel = channel.id;
  store(world, channel, {
    sender: 'u_layla',
    text: 'أهلًا بكم في قناة التحديثات. ننشر هنا المواعيد والملخصات فقط.',
    createdAt: world.now() - 3 * DAY,
  });
  store(world, channel, {
    sender: 'u_layla',
    text: 'لقاء الخميس: الساعة 8:00 مساءً بتوقيت الرياض.',
    createdAt: world.now() - 26 * HOUR,
  });
  leaveUnread(channel, { u_sam: 1 });
}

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
  people(
    chat,
    { u_grace: { role: 'owner' }, u_sam: { pinned: true }, u_omar: { role: 'admin' }, u_layla: {} },
    speakers('en'),
    longAgo,
  );
  talk(world, chat, 'en', 620, 3 * HOUR);
  const files = filesOf(world, chat);
  const at = (minutes: number) => world.now() - minutes * MINUTE;
  // Kept because the reply and the pin below need its number. Reading `first.seq` means that the
  // length of the talk above can change without breaking them.
  const first = store(world, chat, {
    sender: 'u_mei',
    kind: 'image',
    media: files.picture(0),
    text: 'First light at the harbour',
    reactions: { '❤️': ['u_grace', 'u_ada', 'u_sam'], '🔥': ['u_jonas'] },
    createdAt: at(170),
  });
  store(world, chat, {
    sender: 'u_mei',
    kind: 'image',
    media: files.picture(1),
    createdAt: at(169),
  });
  store(world, chat, {
    sender: 'u_mei',
    kind: 'image',
    media: files.picture(2),
    createdAt: at(168),
  });
  store(world, chat, {
    sender: 'u_jonas',
    text: 'The second one belongs on a wall, Mei.',
    replyTo: first.seq,
    createdAt: at(140),
  });
  store(world, chat, {
    sender: 'u_ada',
    kind: 'video',
    media: {
      ...files.picture(4),
      duration: 14,
      video_state: 'processing',
    },
    text: 'Timelapse from the roof',
    createdAt: at(90),
  });
  store(world, chat, { sender: 'u_ravi', kind: 'voice', media: files.voice(5), createdAt: at(75) });
  const smile = storeFile(world, {
    type: 'image/png',
    bytes: () => sticker(3),
    chat: null,
    owner: '',
    folder: 'stickers',
  });
  // The sticker carries a ready URL and a fixed size instead of a key, so its file has to be
  // stored before the message is built.
  store(world, chat, {
    sender: 'u_peter',
    kind: 'sticker',
    media: { url: world.picture(smile.key)!, w: 256, h: 256, gid: 'st3' },
    createdAt: at(74),
  });
  store(world, chat, {
    sender: 'u_grace',
    text: '@sam_rivera will you bring the big tripod on Saturday?',
    createdAt: at(18),
  });
  store(world, chat, {
    sender: 'u_jonas',
    text: 'And the cinnamon buns, please 🙏',
    createdAt: at(17),
  });
  chat.pins = [first.seq];
  // Two unread leaves the last two messages, so the mention of `sam_rivera` in the last but one
  // isn't cleared as read.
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
  const posts = [
    'Voice rooms are here: start one from the menu of your group.',
    'You can now schedule messages up to a year ahead.',
    'Polls can be quizzes. Try one in your community!',
    'Thank you for 40,000 readers 💙',
  ];
  posts.forEach((text, i) =>
    store(world, news, {
      sender: 'u_ingrid',
      text,
      reactions: { '👍': ['u_sam', 'u_layla'] },
      createdAt: world.now() - (posts.length - i) * 6 * DAY,
    }),
  );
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
  people(
    gold,
    { u_layla: { role: 'owner' }, u_omar: { role: 'admin' }, u_sam: { muted: true } },
    speakers('ar'),
    longAgo,
  );
  gold.members.get('u_sam')!.mute = { mode: 'all', until: null, keep: [] };
  // Counts down so that the oldest price is stored first. Prices stay between 2380 and 2469: day
  // 60 gives 2380 + 2220 % 90 = 2440, day 1 gives 2417. The seven added hours make the newest post
  // 17 hours old.
  for (let day = 60; day > 0; day -= 1)
    store(world, gold, {
      sender: day % 2 ? 'u_omar' : 'u_layla',
      text: `سعر الأونصة صباح اليوم: ${2380 + ((day * 37) % 90)} دولارًا`,
      createdAt: world.now() - day * DAY + 7 * HOUR,
    });
  leaveUnread(gold, { u_sam: 12 });
}

/** An academy's course and its community; and a group that asks for a subscription. */
function course(world: World, longAgo: number) {
  const chat = addChat(world, {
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
  people(
    chat,
    {
      u_layla: { role: 'owner', title: 'أ. ليلى' },
      u_omar: { role: 'admin', title: 'مدرّب' },
      u_sam: {},
    },
    ['u_huda', 'u_noor', 'u_yousef', 'u_salma'],
    longAgo,
  );
  talk(world, chat, 'ar', 180, 2 * HOUR);
  // Points at a moment in a lesson through `lesson_id` and `t`. There is no file behind it, hence
  // the empty key.
  store(world, chat, {
    sender: 'u_huda',
    kind: 'lesson',
    text: 'لماذا نستخدم الإغلاق وليس أعلى سعر؟',
    media: { key: '', lesson_id: 'ls_candles', t: 312, title: 'قراءة الشموع', question: true },
    createdAt: world.now() - 50 * MINUTE,
  });
  leaveUnread(chat, { u_sam: 4 });

  const studio = addChat(world, {
    id: 'c_studio',
    kind: 'group',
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
  people(
    studio,
    { u_grace: { role: 'owner' }, u_sam: {}, u_omar: {} },
    ['u_ada', 'u_mei'],
    longAgo,
  );
  // `u_omar` is a member but writes nothing here, since `talk` picks from the members who speak
  // English.
  talk(world, studio, 'en', 75, 9 * HOUR);
  leaveUnread(studio, {});
}

function smallGroups(world: World, longAgo: number) {
  const groups: [id: string, title: string, language: Language, owner: string, count: number][] = [
    ['g_rando', 'Les randonneurs du dimanche', 'fr', 'u_chloe', 240],
    ['g_cocina', 'Cocina en casa', 'es', 'u_lucia', 130],
    ['g_family', 'العائلة 🏡', 'ar', 'u_layla', 900],
    [
      'g_long',
      'The Society for the Preservation of Very Long Group Names and مجموعات ذات أسماء طويلة',
      'en',
      'u_peter',
      24,
    ],
  ];
  groups.forEach(([id, title, language, owner, count], i) => {
    const chat = addChat(world, {
      id,
      title,
      visibility: 'private',
      createdBy: owner,
      createdAt: longAgo,
    });
    // The third group stays without a picture. The index also sets how long each group has been
    // quiet: 11, 22, 33 and 44 hours.
    if (i !== 2) chat.avatar = avatar(world, 40 + i);
    people(
      chat,
      { [owner]: { role: 'owner' }, u_sam: {}, u_layla: {}, u_omar: {} },
      speakers(language),
      longAgo,
    );
    // Needed when the owner is also one of the fixed members. For `g_family` the later `u_layla:
    // {}` replaces the computed key for the same id, so `people` makes her an ordinary member, and
    // this gives the role back.
    chat.members.get(owner)!.role = 'owner';
    talk(world, chat, language, count, (i + 1) * 11 * HOUR);
    leaveUnread(chat, { u_sam: i === 0 ? 6 : 0, u_layla: i === 1 ? 2 : 0 });
  });
  const rando = world.chats.get('g_rando')!;
  rando.room = { live: true, mode: 'open', banned: [] };
  rando.roomStartedAt = world.now() - 12 * MINUTE;
  // Stored after `leaveUnread`, so it isn't among the messages counted there.
  store(world, rando, { kind: 'system', sender: 'u_chloe', text: TEXTS.roomStarted });
  // Maps the invited account to chat ids and who sent each invitation. Just the id is kept, so
  // this can come before the chat itself is made.
  world.invitations.set('u_sam', new Map([['c_walks', 'u_ada']]));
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
}

/** Requests to the team: one waits, one is on hold, one has become a private chat. */
function privateTalks(world: World, group: Chat) {
  // Builds a request that is still pending and files it in the world. The first message's id is
  // derived from the request's own and the others get a running number; positions start at 1 and
  // the times are a minute apart. `held` is a flag beside the status, so a request on hold is
  // pending too.
  const ask = (
    student: string,
    texts: string[],
    hoursAgo: number,
    held = false,
  ): PrivateRequest => {
    const id = world.newId('pr_');
    const createdAt = world.now() - hoursAgo * HOUR;
    const request: PrivateRequest = {
      id,
      student,
      chat: group.id,
      status: 'pending',
      held,
      messages: texts.map((text, i) => ({
        id: i === 0 ? `initial_${id}` : `rq_${id}_${i}`,
        text,
        position: i + 1,
        created_at: createdAt + i * MINUTE,
        hidden: false,
      })),
      createdAt,
      decidedAt: 0,
      supportChat: null,
    };
    world.requests.set(id, request);
    return request;
  };
  ask('u_salma', ['السلام عليكم، لا أستطيع فتح تقرير الأسبوع.', 'جربت من جهازين مختلفين.'], 2);
  ask('u_tariq', ['هل يمكن نشر إعلان لدورتي هنا؟'], 20, true);
  const accepted = ask('u_sam', ['Hello, I have a question about my membership.'], 5);
  const talked = openSupport(world, group, accepted, 'u_layla');
  // `openSupport` gets the request while it is still pending; the new status and the link to the
  // chat follow, because the chat's id isn't known before.
  Object.assign(accepted, { status: 'accepted', decidedAt: world.now(), supportChat: talked.id });
  store(world, talked, { sender: 'u_layla', text: 'Hi Sam! Of course, what is it about?' });
  leaveUnread(talked, { u_sam: 1 });
}

function directChats(world: World, longAgo: number) {
  const pairs: [a: string, b: string, language: Language, count: number][] = [
    ['u_sam', 'u_grace', 'en', 85],
    ['u_layla', 'u_omar', 'ar', 320],
    ['u_sam', 'u_chloe', 'fr', 12],
  ];
  for (const [a, b, language, count] of pairs) {
    // The stored title is the name of the second person in the pair.
    const title = world.accounts.get(b)!.name;
    const chat = addChat(world, { id: `dm_${a}_${b}`, kind: 'dm', title, visibility: 'private' });
    // No roles: both are plain members. They have to be in place before `talk`, which in the
    // French pair finds a single speaker, so `u_chloe` writes all twelve lines.
    people(chat, {}, [a, b], longAgo);
    talk(world, chat, language, count, 30 * HOUR);
    leaveUnread(chat, {});
  }
  for (const id of ['u_sam', 'u_layla']) {
    const chat = savedChat(world, id);
    store(world, chat, {
      sender: id,
      text: 'https://example.com/reading-list',
      createdAt: world.now() - 5 * DAY,
    });
    leaveUnread(chat, {});
  }
}
