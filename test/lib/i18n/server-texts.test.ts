/*
 * Pins how Arabic texts written by the server are shown in an English app. The functions recognise
 * known wordings and return the English ones, while unknown texts pass through unchanged, since
 * people may have written them. The later tests cover what builds on this: titles and searches of
 * communities, rules about companies, verification and report reasons. The Arabic text table is
 * loaded alongside, so a change there that breaks the recognition shows up here.
 */
import { inLanguage } from '../../in-language';

const { server, community, arabic } = inLanguage('en', () => ({
  server: require('@/i18n/server') as typeof import('@/i18n/server'),
  community: require('@/i18n/community') as typeof import('@/i18n/community'),
  arabic: require('@/i18n/texts/ar').ar as typeof import('@/i18n/texts/ar').ar,
}));

// Minutes come in several shapes: Arabic or Latin digits, or no digit at all where the word itself
// means one or two minutes. The last text is unknown, so even its digit stays Arabic.
test.each([
  ['دخل الجروب', 'joined the group'],
  [
    'فتح غرفة صوتية. انضم واسمع وارفع إيدك إذا بدك تحكي',
    'started a voice room. Join to listen and raise your hand to speak.',
  ],
  ['مكالمة صوتية · ٣:٠٥', 'Voice call · 3:05'],
  ['أنهى الغرفة بعد دقيقتين', 'ended the voice room after 2 minutes'],
  ['سكّر الغرفة بعد ١١ دقيقة', 'ended the voice room after 11 minutes'],
  ['أنهى الغرفة الصوتية بعد دقيقة واحدة', 'ended the voice room after 1 minute'],
  ['أنهى الغرفة الصوتية بعد 0 دقائق', 'ended the voice room after 0 minutes'],
  ['غيّر الاسم ٣ مرات', 'غيّر الاسم ٣ مرات'],
])('the system message "%s" is shown as "%s"', (written, shown) => {
  expect(server.systemMessageText(written, 'Ann')).toBe(`Ann ${shown}`);
});

test('system messages about a support chat name nobody; a deleted account is named as such', () => {
  // The two spellings differ by a single vowel mark, and both have to be recognised. The given
  // name is dropped.
  for (const accepted of ['قبل طلب المحادثة الخاصة', 'قُبل طلب المحادثة الخاصة']) {
    expect(server.systemMessageText(accepted, 'Ann')).toBe('Private chat request accepted');
    expect(server.isSupportSystemText(accepted)).toBe(true);
  }
  expect(server.systemMessageText('دخل الجروب', 'حساب محذوف')).toBe(
    'Deleted account joined the group',
  );
  // Without a name there is no space at the front.
  expect(server.systemMessageText('دخل الجروب')).toBe('joined the group');
});

// A signal is recognised only with a plausible symbol: lower-case "btc" and a symbol of 21 letters
// leave the whole text as it was. The older microphone is replaced along with the words.
test.each([
  ['📎 مستند', '📎 File'],
  ['🎙️ تسجيل صوتي', '🎤 Voice message'],
  ['📈 توصية بيع XAUUSD', '📈 Sell signal · XAUUSD'],
  ['📈 توصية شراء BTC/USDT', '📈 Buy signal · BTC/USDT'],
  ['📈 توصية شراء btc', '📈 توصية شراء btc'],
  [`📈 توصية بيع ${'X'.repeat(21)}`, `📈 توصية بيع ${'X'.repeat(21)}`],
  ['غادر الجروب', 'left the group'],
  ['Hello', 'Hello'],
])('the preview "%s" is shown as "%s"', (written, shown) => {
  expect(server.localizePreview(written)).toBe(shown);
});

test('the app’s own previews match the server’s', () => {
  expect(server.storedMediaPreview('voice')).toBe('🎤 رسالة صوتية');
  expect(server.storedMediaPreview('text')).toBeUndefined();
  for (const kind of ['image', 'video', 'voice', 'sticker', 'file', 'lesson', 'poll', 'signal']) {
    // The pattern wants an English word up to the very end, so an untranslated Arabic preview
    // fails.
    expect(server.localizePreview(server.storedMediaPreview(kind)!)).toMatch(/[A-Z][a-z ]+$/);
  }
});

test('the Arabic texts match those that the server writes', () => {
  const fixed = (key: string) => (arabic as Record<string, string>)[key]!;
  for (const key of [
    'joinedGroup',
    'leftGroup',
    'addedToGroup',
    'voiceRoomStarted',
    'missedCall',
    'photo',
    'video',
    'voiceMessage',
    'sticker',
    'file',
    'lesson',
    'poll',
    'signal',
    'hiddenMessage',
  ]) {
    // The range holds the Arabic letters. If a text in the table were reworded without its
    // recognition, it would come back unchanged and its letters would match.
    expect(server.localizePreview(fixed(`server.${key}`))).not.toMatch(/[\u0621-\u064a]/);
  }
  expect(server.localizeDisplayName(fixed('server.deletedAccount'))).toBe('Deleted account');
  // The placeholder's position matters: titles such as "تحديثات Gold" below are recognised by this
  // wording.
  expect(fixed('privateSettings.defaultChannelName')).toBe('تحديثات {title}');
});

describe('titles', () => {
  const brand = { id: 'b1', name: 'Sun Café', handle: 'sun', avatar: null, verified: true };

  // The Arabic word for updates is translated only if the rest equals the parent's title; under
  // "Silver" it counts as a name that someone chose. A company's name is cut off at the first bar,
  // ignoring case and accents, so "News | Spain" keeps its own bar. If nothing would remain, the
  // title stays whole.
  test.each([
    [{ kind: 'saved', title: '' }, 'Saved messages'],
    [
      { kind: 'community', title: 'تحديثات Gold', parent: { id: 'g', title: 'Gold' } },
      'Gold updates',
    ],
    [
      { kind: 'community', title: 'تحديثات Gold', parent: { id: 'g', title: 'Silver' } },
      'تحديثات Gold',
    ],
    [{ kind: 'group', title: 'SUN CAFE | News | Spain', brand }, 'News | Spain'],
    [{ kind: 'group', title: 'Moon | News', brand }, 'Moon | News'],
    [{ kind: 'group', title: 'Sun Café | ', brand }, 'Sun Café | '],
    [{ kind: 'group', title: 'Sun Café | News' }, 'Sun Café | News'],
  ] as const)('%j is shown as %s', (chat, title) => {
    expect(server.chatTitle(chat)).toBe(title);
  });

  test('a title that doesn’t name the company gets it as a prefix', () => {
    expect(community.groupLabel('News', brand)).toBe('Sun Café · News');
    // The name is found despite the missing accent and capitals, so it isn't written twice.
    expect(community.groupLabel('sun cafe news', brand)).toBe('sun cafe news');
    expect(community.groupLabel('News', null)).toBe('News');
  });

  test('a search finds a community by its own and its company’s names', () => {
    // The query has to be normalized by the caller, as the match takes it in that form.
    const found = (query: string) =>
      community.matchesCommunity(
        { title: 'أخبار', handle: 'news_1', brand },
        community.normalizeCommunitySearch(query),
      );
    // The first query lacks the hamza of the title, the second matches part of the handle in
    // another case, and the next two are found through the company.
    expect(['اخبار', 'NEWS_', 'cafe', 'SUN', 'moon'].map(found)).toEqual([
      true,
      true,
      true,
      true,
      false,
    ]);
  });
});

test('exploring leaves out a listed company’s communities, a search shows them', () => {
  const chats = [
    { id: 'own' },
    { id: 'company', brand: { id: 'b1' } },
    { id: 'hidden', visibility: 'private', brand: { id: 'b2' } },
    { id: 'other', brand: { id: 'b2' } },
  ];
  // Company b1 is listed, so its community is left out unless someone searches. Company b2 isn't
  // listed, so "other" shows in both cases, but the private community stays out even of a search.
  const shown = (searching: boolean) =>
    community.visibleExploreChats(chats, [{ id: 'b1' }], searching).map((chat) => chat.id);
  expect(shown(false)).toEqual(['own', 'other']);
  expect(shown(true)).toEqual(['own', 'company', 'other']);
});

// Each row changes one fact about an owner's group. A parent rules it out whether it comes as an
// id or as an object. A group that already belongs to b1 passes for b1, but one of b2 can't be
// taken over.
test.each([
  [{}, true],
  [{ role: 'admin' }, false],
  [{ kind: 'support' }, false],
  [{ parent_chat_id: 'g' }, false],
  [{ parent: { id: 'g', title: '' } }, false],
  [{ brand: { id: 'b1' } }, true],
  [{ brand: { id: 'b2' } }, false],
])('an owner’s group with %j can join the company: %s', (facts, allowed) => {
  const chat = { role: 'owner', kind: 'group', ...facts } as Parameters<
    typeof community.canLinkBrandChat
  >[0];
  expect(community.canLinkBrandChat(chat, 'b1')).toBe(allowed);
});

describe('verification', () => {
  // A name sent by the server wins unless it is a known Arabic one, which is translated. An
  // unknown id stands for itself, even "constructor", which a plain object would resolve to an
  // inherited function.
  test.each([
    ['facebook_group', undefined, 'Facebook group'],
    ['facebook_group', 'جروب Facebook', 'Facebook group'],
    ['facebook_page', 'صفحة Facebook', 'Facebook page'],
    ['youtube', 'قناتنا', 'قناتنا'],
    ['forum', undefined, 'forum'],
    ['constructor', undefined, 'constructor'],
  ])('the provider %s, sent as %s, is named %s', (id, sent, name) => {
    expect(server.verificationProviderName(id, sent)).toBe(name);
  });

  test('a provider’s known instructions are translated', () => {
    // A translation depends on provider, field and exact wording together: the same Arabic word
    // stays as it is for the forum's steps.
    expect(server.verificationProviderCopy('youtube', 'metric_label', 'مشترك')).toBe('subscribers');
    expect(server.verificationProviderCopy('youtube', 'metric_label', 'متابع')).toBe('متابع');
    expect(server.verificationProviderCopy('forum', 'steps', 'مشترك')).toBe('مشترك');
    const line =
      'حط هذا السطر داخل head بالصفحة الرئيسية: <meta name="kelvor-verify" content="الكود">';
    // The placeholder within the tag is translated too, so that no Arabic is left in what the user
    // copies.
    expect(server.verificationProviderCopy('website', 'steps', line)).toContain('content="CODE"');
  });

  test('known places for a code are translated', () => {
    const label = arabic['server.verifyLocation.youtubeVideoTitle'];
    expect(server.verificationLocationCopy('yt_video_title', 'label', label)).toBe('Video title');
    // The label is a known one but belongs to another place, so it stays.
    expect(server.verificationLocationCopy('yt_channel', 'label', label)).toBe(label);
    const guide = arabic['server.verifyLocationGuide.instagramPost'];
    expect(server.verificationLocationCopy('ig_post', 'instruction', guide)).toContain('caption');
  });
});

test('a report reason has a short name, and a longer one for the reporter', () => {
  expect(server.reportReasonLabel('abuse')).toBe('Abuse');
  expect(server.reportReasonLabel('new_reason')).toBe('new_reason');
  const options = server.reportReasonOptions();
  // The options are pairs of id and long text in the order of display, which is why the first one
  // is checked by position and the others through a map.
  expect(options).toHaveLength(13);
  expect(options[0]).toEqual(['child_safety', 'Child safety or exploitation of a minor']);
  expect(new Map(options).get('abuse')).toBe('Abuse or insults');
  expect(new Map(options).get('spam')).toBe('Spam or advertising');
});
