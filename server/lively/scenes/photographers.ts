/*
 * Builds a photo community whose long talk is mixed with media by a callback, then adds
 * hand-written messages to be replied to, removed, edited, pinned or shown as still processing.
 * These are addressed relative to the end of the generated talk, so the number of the first one is
 * taken between the two steps. Removing, editing and marking must wait until the messages have
 * been added.
 */
import { gifs } from '../../api/emoji';
import { keepingOf } from '../../api/file';
import { type Draft, remove } from '../../posting';
import { addChat, type World } from '../../world';
import { speakers } from '../cast';
import {
  avatar,
  DAY,
  filesOf,
  HOUR,
  leaveUnread,
  MINUTE,
  people,
  plan,
  talk,
  tell,
} from '../scenery';

/** Pictures, a video in processing, stickers, forwards, an edited and a deleted message. */
export function photographers(world: World, longAgo: number) {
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
  const files = filesOf(world, chat);
  // `library` is asked message by message whether to replace the generated text; the three quiet
  // hours leave room for the first message below, sent 170 minutes ago.
  talk(world, chat, 'en', 620, { quietFor: 3 * HOUR, slower: 8, holds: library(files) });
  // Numbers start at 1 and array positions at 0, so after 620 messages this is 621, the number of
  // the next message. The row at offset k has number `first + k` but sits at `chat.messages[first
  // + k - 1]`.
  const first = chat.messages.length + 1;
  const faces = { sticker: gifs(world, 'stickers')[3]!, gif: gifs(world, 'gifs')[2]! };
  const face = (kind: 'sticker' | 'gif') => {
    // The list's `id` becomes `gid` in a message's media, and other fields are left behind.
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
      { kind: 'video', media: { ...files.video(), video_state: 'processing' } },
    ],
    [80, 'u_ada', 'And the short cut, for slow phones', { kind: 'video', media: files.video() }],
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
  // Position `first + 8` is the tenth row, "Wrong chat, sorry". The next line counts on its entry
  // staying in the array: if it were cut out, the edit would land on the forwarded message.
  remove(world, chat, chat.messages[first + 8]!);
  // Sent 52 minutes ago and edited two minutes later.
  chat.messages[first + 9]!.editedAt = world.now() - 50 * MINUTE;
  // Pins hold message numbers, not array positions, so this is the first harbour picture.
  chat.pins = [first];
  keepingOf(world).set(chat.id, { originalDays: 30 });
  // The key is the message object itself, the roof video sent as `processing`, and the value is a
  // time 90 seconds ahead.
  chat.preparing.set(chat.messages[first + 3]!, world.now() + 90_000);
  // The delay counts forward from now, unlike the ages in `tell`.
  plan(world, chat, 'u_sam', 20 * MINUTE, 'Leaving now, see you at the harbour!');
  plan(world, chat, 'u_sam', 3 * DAY, 'Who has the spare batteries?');
  plan(world, chat, 'u_grace', 9 * DAY, 'New month, new theme: windows.');
  leaveUnread(chat, { u_sam: 2, u_layla: 30 });
}

const PAPERS = [
  'Harbour walk: permit and map.pdf',
  'دليل الإضاءة للمبتدئين.pdf',
  'Critique notes, the second and longer version with everybody’s remarks (final) (2).pdf',
];

/** A year of pictures, videos, voice notes, papers and links among the talks. */
function library(files: ReturnType<typeof filesOf>) {
  // Functions rather than ready objects, so the files are made only when a message uses them, and
  // anew each time.
  const others: (() => Partial<Draft>)[] = [
    () => ({ kind: 'video', text: '', media: files.video() }),
    () => ({ text: 'Worth a read: https://example.com/essays/how-to-print-at-home' }),
    () => ({
      kind: 'file',
      text: '',
      media: files.large('raw-files-of-the-week.zip', 'application/zip', 64 * 1024 ** 2),
    }),
    () => ({ text: 'https://www.example.org/exhibitions/northern-light' }),
    () => ({
      kind: 'file',
      text: 'Sizes and prices, as promised',
      media: files.file('Print sizes.csv', 'text/csv', 'size,price\n10x15,1\n20x30,4\n'),
    }),
  ];
  return (n: number): Partial<Draft> | undefined => {
    // Tested first, so it wins at 33, where the voice rule also fits. As `n % 4` is 1, `n % 12`
    // can only be 1, 5 or 9, and just three pictures take turns.
    if (n % 4 === 1) return { kind: 'image', text: '', media: files.picture(n % 12) };
    if (n % 30 === 3) return { kind: 'voice', text: '', media: files.voice(n % 9) };
    if (n % 30 === 14) {
      // The papers rotate every 30 messages: 14 takes the first name, 44 the second, 74 the third
      // and 104 the first again.
      const name = PAPERS[Math.floor(n / 30) % PAPERS.length]!;
      return { kind: 'file', text: '', media: files.document(name, ['Weekend Photographers']) };
    }
    // 8 gives a video and 30 the first link, but 74 has already become a paper above. For other
    // numbers nothing is returned, and the message is left to `talk`.
    return n % 22 === 8 ? others[Math.floor(n / 22) % others.length]!() : undefined;
  };
}
