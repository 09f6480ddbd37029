/*
 * Builds sample message records and draws them as chat bubbles, so that a bubble's many forms can
 * be seen without a server. A table maps a group name to a function that makes that group's
 * samples, and each group calls its function once, keeps the result in state and hands it to a
 * timeline. The timeline spreads a sample over default bubble props, so a sample states just what
 * differs. Ids, sequence numbers and times come from one module-wide counter, which makes the
 * order of creation matter. Taps and swipes end in notices, not in changes to the data.
 */
import { type ReactNode, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { isRTL } from '@/i18n';
import { triggerJumpFlash } from '@/lib/jump-flash';
import { PRIVATE_SEQUENCE_START } from '@/lib/private-messages';
import type { MessageRecord, PollRecord, SenderRecord, SignalRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { dateNow } from '@/platform/time';
import { Button } from '../kit';
import { Bubble, type BubbleProps, type QuickReactionsHandle } from '../message/Bubble';
import { Wallpaper } from '../message/Wallpaper';
import { hard, say } from './samples';

/**
 * The id is derived from the name, so two people with the same name share an id unless more gives
 * another one, as the anonymous sample does with anon_1.
 */
const person = (name: string, more: Partial<SenderRecord> = {}): SenderRecord => ({
  id: `u_${name}`,
  name,
  title: '',
  role: 'member',
  ...more,
});
const layla = person(say.typed);
const owner = person(isRTL ? 'سامي' : 'Sam', { role: 'owner' });
const longName = person(isRTL ? hard.englishTitle : hard.arabicTitle, { role: 'admin' });
const titled = person(say.longTitle, { title: say.title });

/**
 * Months count from zero, so 5 is June. The parts are read as local time, which makes the clock
 * say 9:41 in whichever time zone the device is.
 */
const NOON = new Date(2025, 5, 12, 9, 41).getTime();
/**
 * Shared by the groups, so an id made in one group does not come up again in another.
 */
let made = 0;

/**
 * Fields are spread last and can replace any default. The id still comes from the counter when a
 * sample sets seq to null, so unsent messages keep distinct React keys. Times are a minute apart:
 * the first message gets m1, seq 1 and 9:42.
 */
const message = (fields: Partial<MessageRecord>): MessageRecord => {
  made += 1;
  return {
    id: `m${made}`,
    seq: made,
    kind: 'text',
    text: '',
    sender: layla,
    media: null,
    reply_to: null,
    reply_preview: null,
    reactions: {},
    created_at: NOON + made * 60_000,
    edited_at: null,
    ...fields,
  };
};

/**
 * Draws a landscape as an SVG inside a data address, so no network is needed. The encoding is
 * required because the # of a colour would otherwise begin a URL fragment. Positions are shares of
 * the size: at 1600 by 1000 the sun is centred near 1120, 300 with a radius of 120.
 */
const picture = (w: number, h: number, sky: string) =>
  `data:image/svg+xml,${encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" width="${w}" height="${h}" viewBox="0 0 ${w} ${h}">` +
      `<rect width="${w}" height="${h}" fill="${sky}"/><circle cx="${w * 0.7}" cy="${h * 0.3}" r="${h * 0.12}" fill="#ffe9a8"/>` +
      `<path d="M0 ${h}L${w * 0.35} ${h * 0.45}L${w * 0.6} ${h * 0.8}L${w * 0.8} ${h * 0.6}L${w} ${h}z" fill="#2d4a3e"/></svg>`,
  )}`;
const wide = picture(1600, 1000, '#7fb2d9');
const tall = picture(900, 1600, '#d9967f');

/**
 * Forty bar heights between 0 and 1. They come from a formula and not from random numbers, so the
 * bars look the same on each load.
 */
const WAVES = Array.from({ length: 40 }, (_, index) =>
  Math.abs(Math.sin(index / 3) * Math.cos(index)),
);
/**
 * Maps a reaction key to the ids of those who chose it. The id me equals the myId that Timeline
 * passes, so 👍 is the one reaction here that includes the user.
 */
const everybody = {
  '👍': ['me', 'a', 'b'],
  '❤️': ['a'],
  ':s_fire:': ['a', 'b'],
  '😂': ['a', 'b', 'c', 'd'],
};
/**
 * The preview brings its own name, text and kind, so a sample can quote a message that is not
 * among the samples. An empty text leaves just the kind to describe the quoted message.
 */
const reply = (kind: MessageRecord['kind'], text: string, name = say.typed) => ({
  reply_to: 1,
  reply_preview: { name, text, kind },
});
const word = isRTL ? 'تمام' : 'Okay';

/**
 * The record is required and the other bubble props are optional, since Timeline has defaults for
 * what a sample leaves out.
 */
type Sample = Partial<Omit<BubbleProps, 'm'>> & { m: MessageRecord };

/**
 * Fills in say.hint when no text is given, so a sample without words has to pass an empty text
 * itself, as the pictures and files do.
 */
const text = (fields: Partial<MessageRecord>, more: Omit<Sample, 'm'> = {}): Sample => ({
  m: message({ text: say.hint, ...fields }),
  ...more,
});
/**
 * Ownership is set through the bubble's prop alone: the record's sender is still layla unless the
 * fields name somebody else.
 */
const mine = (fields: Partial<MessageRecord>, more: Omit<Sample, 'm'> = {}): Sample =>
  text(fields, { mine: true, ...more });

/** Each kind as another person's message and as the user's own. */
const both = (fields: Partial<MessageRecord>, more: Omit<Sample, 'm'> = {}): Sample[] => [
  text(fields, more),
  mine(fields, more),
];

/**
 * These two mark a message's place in a run from one sender. The first of three takes goesOn, the
 * middle one takes both, and the last takes run, so the name is asked for at the top and the
 * avatar is dropped until the end.
 */
const run = { showName: false };
const goesOn = { showAvatar: false };

/**
 * The values are functions because ballot and signal are constants declared further down: calling
 * them while this object is being built would throw. The order of the keys is the order of the
 * groups on the page.
 */
const SAMPLES: Record<string, () => Sample[]> = {
  runs: () => [
    text({ kind: 'system', text: 'انضم إلى المجموعة' }),
    text({ text: word }, goesOn),
    text({}, { ...run, ...goesOn }),
    text({ text: word, reactions: { '👍': ['a', 'b'] } }, run),
    mine({ text: word }, goesOn),
    mine({ text: say.message }, { ...run, ...goesOn }),
    mine({ text: word, reactions: everybody }, run),
    text({ sender: owner, text: say.question, reactions: everybody }),
    text({ sender: longName }),
    text({ sender: titled, text: word }),
    text({ sender: person('', { id: 'anon_1', anon: true }), text: word }),
  ],
  // Offsets and lengths in ents count UTF-16 units, and 📈 takes two of them. In 'A📈 B' it starts
  // at 1 with length 2; in '📈 📈 📈' two units and a space put the starts at 0, 3 and 6.
  texts: () => [
    ...both({ text: `${hard.withAddress} https://example.org/rules @layla_h` }),
    ...both({ text: hard.mixedTitle, edited_at: NOON }),
    ...both({ text: isRTL ? hard.englishTitle : hard.arabicTitle }),
    ...both({ text: 'https://example.org/a-very-long-address-without-any-break/'.repeat(3) }),
    ...both({ text: 'A📈 B', ents: [{ o: 1, l: 2, e: 's_bull' }] }),
    ...both({ text: '📈', ents: [{ o: 0, l: 2, e: 's_bull' }] }),
    ...both({
      text: '📈 📈 📈',
      ents: [0, 3, 6].map((o) => ({ o, l: 2, e: 's_rocket' })),
    }),
  ],
  // The private pair passes its own seq, so both bubbles share one number just above
  // PRIVATE_SEQUENCE_START, while their ids still differ.
  headers: () => [
    ...both({ ...reply('text', say.message), text: word }),
    ...both({ ...reply('image', ''), text: word }),
    ...both({ ...reply('voice', ''), text: say.hint }),
    text({ ...reply('system', 'أُغلقت المحادثة الخاصة'), text: word }),
    ...both({ fwd: { name: say.typed, chat: say.longTitle }, text: word }),
    ...both({ fwd: { name: say.typed }, ...reply('text', say.message), text: say.hint }),
    text({}, { mentionsMe: true }),
    ...both({ private: true, seq: PRIVATE_SEQUENCE_START + 1 }),
  ],
  // Pending and failed messages have a null seq, which replaces the counter's number; the pictures
  // among them come from local_uri.
  states: () => [
    mine({ seq: null, status: 'pending' }),
    mine({ seq: null, status: 'failed' }),
    mine({ seq: null, status: 'pending', kind: 'image', text: '', local_uri: wide }),
    mine({ seq: null, status: 'failed', kind: 'image', text: '', local_uri: wide }),
    ...both({ kind: 'deleted', text: '' }),
    ...both({ hidden: true }),
    ...both({ hidden: true, text: '' }),
  ],
  // The sizes in media match those the pictures were drawn with, so the proportions agree. The
  // last sample has a size but unreadable image data, which shows a picture that fails to load.
  pictures: () => [
    ...both({ kind: 'image', text: '', local_uri: wide, media: { w: 1600, h: 1000 } }),
    ...both({ kind: 'image', local_uri: wide, media: { w: 1600, h: 1000 } }),
    text({
      kind: 'image',
      text: word,
      local_uri: tall,
      media: { w: 900, h: 1600 },
      fwd: { name: say.typed },
      reactions: everybody,
    }),
    ...both({ kind: 'video', text: '', local_uri: wide, media: { duration: 75 } }),
    text({ kind: 'video', local_uri: wide, media: { duration: 3700 } }),
    text({ kind: 'video', text: '', local_uri: wide, media: { video_state: 'processing' } }),
    ...both({ kind: 'gif', text: '', media: { url: wide, w: 1600, h: 1000 } }),
    ...both({ kind: 'sticker', text: '', media: { url: tall } }),
    text({ kind: 'image', text: '', local_uri: 'data:image/png,broken', media: { w: 3, h: 2 } }),
  ],
  files: () => [
    ...both({
      kind: 'voice',
      text: '',
      local_uri: 'data:audio/wav,',
      media: { duration: 12, waveform: WAVES },
    }),
    ...both({
      kind: 'file',
      text: '',
      media: { key: 'c/1/a.pdf', name: `${say.longTitle}.pdf`, size: 5_400_000 },
    }),
    ...both({ kind: 'file', text: '', media: { name: 'notes.txt', expired: true } }),
    text({ kind: 'voice', text: '', media: { expired: true } }),
  ],
  cards: () => [
    ...both({
      kind: 'promo',
      text: '📣',
      media: {
        chat_id: 'c1',
        title: say.longTitle,
        member_count: 12_400,
        handle: 'summer_club',
        about: say.hint,
        format: 'channel',
        paid: true,
      },
    }),
    ...both({ kind: 'lesson', text: word, media: { lesson_id: 'l1', title: say.title, t: 75 } }),
  ],
  // The second pair closes 9e7 milliseconds, or 25 hours, after the moment the group is built, so
  // it is still open when first shown. The two quiz pairs differ in the vote: 'a' matches correct
  // and 'b' does not.
  polls: () => [
    ...both(ballot()),
    ...both(ballot({ multiple: true, closes_at: dateNow() + 9e7 })),
    ...both(ballot({ my_votes: ['b'] })),
    ...both(ballot({ my_votes: ['b'], anonymous: false, closed: true })),
    ...both(ballot({ quiz: true, my_votes: ['a'], correct: 'a', explanation: say.hint })),
    ...both(ballot({ quiz: true, my_votes: ['b'], correct: 'a', explanation: say.hint })),
  ],
  signals: () => [
    ...both(signal()),
    ...both(signal({ side: 'sell', status: 'tp2', order: 'limit', status_note: say.hint })),
    ...both(signal({ status: 'sl', rr: null, note: '' })),
    ...both(signal({ status: 'closed', be: true, sl: 2310.5 })),
  ],
};

/**
 * The total is written by hand and has to equal the sum of the votes: 30 + 10 + 0 = 40, which
 * makes shares of 75, 25 and 0 percent. Replacing options means replacing total too.
 */
const ballot = (poll: Partial<PollRecord> = {}): Partial<MessageRecord> => ({
  kind: 'poll',
  text: say.question,
  poll: {
    options: [
      { id: 'a', text: say.save, votes: 30 },
      { id: 'b', text: say.longTitle, votes: 10 },
      { id: 'c', text: hard.mixedTitle, votes: 0 },
    ],
    total: 40,
    multiple: false,
    quiz: false,
    anonymous: true,
    closes_at: null,
    closed: false,
    my_votes: [],
    correct: null,
    explanation: '',
    revealed: true,
    can_close: false,
    ...poll,
  },
});

/**
 * The ratios are stored, not computed, so changing a price does not update them. Here 2310.5 -
 * 2301 = 9.5, which is 0.41 percent of entry; 2331.2 - 2310.5 = 20.7, which is 0.9 percent; and
 * 20.7 / 9.5 rounds to 2.2.
 */
const signal = (fields: Partial<SignalRecord> = {}): Partial<MessageRecord> => ({
  kind: 'signal',
  text: 'XAUUSD',
  signal: {
    symbol: 'XAUUSD',
    side: 'buy',
    entry: 2310.5,
    sl: 2301,
    tps: [2320, 2331.2],
    rr: 2.2,
    sl_pct: 0.41,
    tp_pcts: [0.41, 0.9],
    digits: 2,
    order: 'market',
    note: say.sub,
    status: 'open',
    status_at: null,
    status_note: '',
    be: false,
    can_update: false,
    ...fields,
  },
});

/** Taps, swipes and long presses show a notice with what they would do. */
function Timeline({ children }: { children: readonly Sample[] }): ReactNode {
  // The ref starts with a complete handle, so bubbles can call it although no quick reaction
  // overlay is mounted here. Its react answers with a fixed heart and shows no notice.
  const bar = useRef<QuickReactionsHandle>({
    show: (_, { width, height }) =>
      toast(`quick reactions at ${Math.round(width)} × ${Math.round(height)}`),
    react: () => '❤️',
    burst: (key) => toast(`burst of ${key}`),
  });
  // The sample is spread after the defaults, which lets it turn mine on or showName off. Moving
  // the spread up would make the defaults win.
  return children.map((sample) => (
    <Bubble
      key={sample.m.id}
      chatId="showroom"
      mine={false}
      showName
      isGroup
      myId="me"
      canReact
      jumpFlash
      quickReactions={bar}
      onLongPress={menu}
      onReply={answer}
      onReact={react}
      onRetry={retry}
      onJumpTo={jump}
      onName={openSender}
      {...sample}
    />
  ));
}

/**
 * These handlers live outside the component, so bubbles get the same functions on each render. The
 * reaction key may be null, in which case the notice reads "reaction null".
 */
const menu = (_: MessageRecord, y: number) => toast(`menu at ${Math.round(y)}`);
const answer = ({ id }: MessageRecord) => toast(`reply to ${id}`);
const react = (_: MessageRecord, key: string | null) => toast(`reaction ${key}`);
const retry = ({ id }: MessageRecord) => toast(`retry ${id}`);
const jump = (seq: number) => toast(`jump to ${seq}`);
const openSender = ({ sender }: MessageRecord) => toast(sender.name);

function Group({ name }: { name: string }) {
  // The samples are built once, in the state initialiser. Building them during render would
  // advance the counter, give the bubbles new keys and mount them afresh each time. An unknown
  // name gives an empty list.
  const [samples] = useState(() => SAMPLES[name]?.() ?? []);
  // The chat id must be the one Timeline gives its bubbles. The target is the group's second
  // sample; 0 stands in when there is none or when its seq is null, as in the states group.
  const flash = () => triggerJumpFlash('showroom', samples[1]?.m.seq ?? 0);
  return (
    <View testID={`bubbles ${name}`} style={styles.group}>
      <Wallpaper />
      <Timeline>{samples}</Timeline>
      <Button small kind="secondary" title="jump" onPress={flash} style={styles.button} />
    </View>
  );
}

/** Every kind of message in every state. */
export const Bubbles = () => Object.keys(SAMPLES).map((name) => <Group key={name} name={name} />);

const styles = StyleSheet.create({
  group: { paddingVertical: 8 },
  button: { alignSelf: 'center', margin: 8 },
});
