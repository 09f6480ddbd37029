/*
 * Supplies the building blocks that the scenes share: time units, stored pictures and files,
 * generated conversations, members and read marks. A scene usually creates a chat, adds members
 * with `people`, fills it with `talk` or `tell`, and finishes with `leaveUnread`. That order is
 * needed because `talk` picks its writers from the members, and `leaveUnread` counts the messages
 * present when it runs. Randomness comes from a generator seeded for each call of `talk`, so
 * adding one chat does not change the conversations of another.
 */
import fs from 'node:fs';
import type { MessageMediaRecord } from '../../src/lib/records';
import { canPost } from '../access';
import { storeFile } from '../api/media';
import { newPoll } from '../api/poll';
import { type Draft, store } from '../posting';
import { type Chat, type Member, newMember, type Poll, type World } from '../world';
import { speakers } from './cast';
import { type Language, talksIn } from './dialogues';
import { badge, landscape, pdf, voiceNote, waveform } from './drawing';

export const MINUTE = 60_000;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** Random numbers from a seed, so that the world is the same at each start. */
function dice(seed: number) {
  // A linear congruential generator whose state stays below 2^31, so results lie from 0 up to but
  // not including 1. Seed 1 gives 1,103,527,590 first, which is about 0.514.
  let state = seed;
  return () => {
    state = (state * 1_103_515_245 + 12_345) % 2_147_483_648;
    return state / 2_147_483_648;
  };
}

export function avatar(world: World, seed: number): string {
  const bytes = () => badge(seed);
  return storeFile(world, { type: 'image/png', bytes, chat: null, owner: '', folder: 'avatars' })
    .key;
}

const drawn = new Map<string, Buffer>();
/** Draws each picture once, as many messages share it. */
const drawnOnce = (seed: number, w: number, h: number): Buffer => {
  // The size belongs to the key because a thumbnail uses the same seed as its full picture.
  const name = `${seed} ${w} ${h}`;
  const picture = drawn.get(name) ?? landscape(seed, w, h);
  drawn.set(name, picture);
  return picture;
};

/** Files for the chats' messages. */
export function filesOf(world: World, chat: Chat) {
  // Stores bytes that already exist, so their length can be reported as the size. `large` avoids
  // this route, since it knows its size without creating a buffer.
  const keep = (type: string, bytes: Buffer, name?: string) => {
    const file = { type, bytes, chat: chat.id, name, owner: '' };
    return { key: storeFile(world, file).key, size: bytes.length };
  };
  // Derived from the chat, so a given `n` yields the same picture or recording at each start.
  // Changing the length of a title changes them.
  const seed = chat.id.length + chat.title.length;
  return {
    picture(n: number) {
      // Numbers 2, 5, 8 and so on are upright, 600 by 800; the others are 900 by 600.
      const tall = n % 3 === 2;
      const [w, h] = tall ? [600, 800] : [900, 600];
      const thumb = keep('image/png', drawnOnce(seed + n, w / 3, h / 3));
      return { ...keep('image/png', drawnOnce(seed + n, w, h)), tkey: thumb.key, w, h };
    },
    /** Five seconds of a sunset, drawn for this server. */
    video(): MessageMediaRecord {
      // The path is relative, so the server must be started from the project's root directory.
      const clip = keep('video/webm', fs.readFileSync('server/lively/clip.webm'));
      const thumb = keep('image/webp', fs.readFileSync('server/lively/clip.webp'));
      return { ...clip, tkey: thumb.key, w: 320, h: 180, duration: 5, video_state: 'ready' };
    },
    voice(n: number) {
      // Lasts 3 to 11 seconds: a sum of 25 leaves 7 after division by 9 and gives 10.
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
    file: (name: string, mime: string, content: string) => ({
      ...keep(mime, Buffer.from(content), name),
      name,
      mime,
    }),
    /** A file of zeros, which take up memory only during a download. */
    large(name: string, mime: string, size: number) {
      const bytes = () => Buffer.alloc(size);
      const { key } = storeFile(world, { type: mime, bytes, chat: chat.id, name, owner: '' });
      return { key, size, name, mime };
    },
  };
}

interface Talk {
  quietFor?: number;
  /** A factor for the pauses. */
  slower?: number;
  /** The fields that a message has besides its text, or instead of it. */
  holds?: (number: number) => Partial<Draft> | undefined;
}

/** Fills a chat with talks that end a few minutes ago. The longest pauses are between talks. */
export function talk(
  world: World,
  chat: Chat,
  language: Language,
  count: number,
  { quietFor = 4 * MINUTE, slower = 1, holds }: Talk = {},
) {
  const letters = Buffer.from(chat.id);
  // Folds the bytes of the chat's id into a seed, starting from `count`. With a count of 12 and
  // the id "a" (byte 97), it is 12 * 31 + 97 = 469. Another count thus gives another conversation,
  // not a longer version of the same one.
  const random = dice(letters.reduce((sum, letter) => (sum * 31 + letter) % 1_000_003, count));
  const writers = [...chat.members.values()]
    .filter((member) => canPost(world, chat, member))
    .map(({ account }) => account);
  // Both sides of a direct chat may write in whatever language was asked for; elsewhere a writer
  // must also be among its speakers. At least one must remain, or no sender can be chosen below.
  const ids =
    chat.kind === 'dm' ? writers : writers.filter((id) => speakers(language).includes(id));
  // Seven pauses in ten are drawn from up to 3 hours and the rest from up to 14, before `slower`
  // stretches them.
  const pause = () => random() * (random() < 0.7 ? 3 : 14) * HOUR * slower;
  const rows: { text: string; sender: string; gap: number; answers: boolean }[] = [];
  let deck: (readonly string[])[] = [];
  while (rows.length < count) {
    // Shuffles a copy, leaving the source list in order, and refills it when empty, so no talk
    // repeats before the others have had their turn.
    if (deck.length === 0) deck = [...talksIn(chat, language)].sort(() => random() - 0.5);
    const lines = deck.pop()!;
    const first = Math.floor(random() * ids.length);
    lines.forEach((text, i) => {
      // At most three people take turns within a talk. With five candidates and `first` at 4, the
      // lines go to 4, 0, 1, then 4 again.
      const sender = ids[(first + (i % Math.min(3, ids.length))) % ids.length]!;
      const gap = i === 0 ? pause() : 15_000 + random() * 4 * MINUTE;
      rows.push({ text, sender, gap, answers: i > 0 && random() < 0.12 });
    });
  }
  // Whole talks are added until there are enough rows, so the surplus is cut from the beginning
  // and the last talk keeps its ending.
  const kept = rows.slice(-count);
  // Works back to the time of the first message so that the last one falls exactly `quietFor` ago.
  // With gaps of 5, 2 and 3 hours and one quiet hour, messages fall 6, 4 and 1 hours ago; the
  // first gap is unused.
  let at = world.now() - quietFor - kept.slice(1).reduce((sum, { gap }) => sum + gap, 0);
  kept.forEach(({ text, sender, gap, answers }, i) => {
    if (i > 0) at += gap;
    const draft: Draft = { sender, text, createdAt: at };
    // Before `store` runs, the length is the number of the latest message, so the reply points at
    // the line just before. The first row kept may be the middle of a cut talk and has nothing to
    // answer.
    if (answers && i > 0) draft.replyTo = chat.messages.length;
    if (random() < 0.12) {
      const fans = ids.filter(() => random() < 0.4);
      if (fans.length > 0)
        draft.reactions = { [['👍', '❤️', '😂', '🔥'][Math.floor(random() * 4)]!]: fans };
    }
    // Fields from `holds` come last and so replace the generated ones, the text included.
    store(world, chat, { ...draft, ...holds?.(i) });
  });
}

/** Posts recent messages: minutes ago, sender, text and further fields. */
export function tell(
  world: World,
  chat: Chat,
  rows: [minutesAgo: number, sender: string, text: string, more?: Partial<Draft>][],
) {
  // Rows are stored in the order given, not sorted by time here, so list the oldest first.
  for (const [minutesAgo, sender, text, more] of rows)
    store(world, chat, { sender, text, createdAt: world.now() - minutesAgo * MINUTE, ...more });
}

export function people(
  chat: Chat,
  roles: Record<string, Partial<Member>>,
  others: string[],
  at: number,
) {
  for (const [id, member] of Object.entries(roles))
    chat.members.set(id, { ...newMember(id, member.role ?? 'member', at), ...member });
  // Roles are entered first and existing members skipped, so an owner who is also in `others`
  // keeps the role.
  for (const id of others)
    if (!chat.members.has(id)) chat.members.set(id, newMember(id, 'member', at));
}

/** Marks the chat as read for everybody, except for the last `unread` messages of some members. */
export function leaveUnread(chat: Chat, unread: Record<string, number>) {
  for (const member of chat.members.values()) {
    // With 96 messages and 3 unread, the mark is 93. More unread than messages gives 0 instead of
    // a negative number.
    member.lastRead = Math.max(0, chat.messages.length - (unread[member.account] ?? 0));
    for (const seq of member.mentions) if (seq <= member.lastRead) member.mentions.delete(seq);
  }
}

/** Schedules a message. */
export function plan(world: World, chat: Chat, sender: string, later: number, text: string) {
  const id = world.newId('sc_');
  chat.scheduled.set(id, { id, sender, text, replyTo: null, sendAt: world.now() + later });
}

/** A poll with its votes: account -> index of the chosen option. */
export const poll = (
  options: string[],
  votes: Record<string, number>,
  more: Partial<Poll> = {},
): Poll =>
  newPoll(options, {
    votes: new Map(Object.entries(votes).map(([id, i]) => [id, [i]])),
    ...more,
  });
