/*
 * Turns server records of uncertain shape into complete ones by composing small readers, functions
 * that take any value and give back a usable one. Simple readers check a single value, `record`
 * applies one reader per field, and larger readers nest these for messages, chats, courses and the
 * rest. The exported functions run them and cast the result, so the casts are only as true as the
 * fields listed in each reader. Readers signal rejection by undefined or null, which `entries` and
 * `all` use to drop items from lists. Input is copied before a change, and no reader keeps state
 * between calls.
 */
import { badAnswer } from '../api-error';
import type { MeRecord, IncompleteMeRecord } from './account';
import type { BrandReference, ChatRecord, MemberPermissions, VoiceRoomRecord } from './chat';
import type { CourseAnswer, CourseRecord, LessonProgressRecord, LessonRecord } from './course';
import type { ExploreResultRecord } from './explore';
import type { InvitationRecord } from './joining';
import type { FileItemRecord, FilesPageRecord } from './media';
import type {
  MessageMediaRecord,
  MessageRecord,
  OutboxEntryRecord,
  Reactions,
  SenderRecord,
} from './message';
import type { PollOptionId, PollRecord } from './poll';
import type { PrivateRequestRecord, IncompletePrivateRequestRecord } from './private-request';
import type { SignalRecord } from './signal';
import type { VerifyProvidersAnswer } from './verification';

/**
 * The server may omit fields of its records. They are filled in here once, when a record arrives,
 * so that no other code has to check them. A complete record is returned as is.
 */
type Read = (value: unknown) => unknown;
type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** Returns the value if it has the type of `standIn`, otherwise `standIn`. */
const or = (standIn: string | number | []): Read => {
  // `typeof []` is "object", which null and plain objects share, so lists get their own test.
  // `or(0)` turns "5" into 0. With `or([])`, one and the same array stands in for every record
  // that lacks the field, so it must not be changed in place.
  const kind = typeof standIn;
  if (kind === 'object') return (value) => (Array.isArray(value) ? value : standIn);
  return (value) => (typeof value === kind ? value : standIn);
};

type Kinds = Record<string, 'string' | 'number'>;

const asIs: Read = (value) => value;

/** Accepts only values with all the fields that are needed to show them. */
function requiring(kinds: Kinds, read = asIs): Read {
  const needed = Object.entries(kinds);
  // A missing field has the type "undefined" and so fails the test too. The undefined result makes
  // `entries` drop the item; in a field read by `record`, the field becomes undefined.
  return (value) =>
    isRecord(value) && needed.every(([name, kind]) => typeof value[name] === kind)
      ? read(value)
      : undefined;
}

/** Drops those of the named fields that have the wrong type. */
function droppingWrong(kinds: Kinds, read = asIs): Read {
  const known = Object.entries(kinds);
  return (value) => {
    // Null rather than undefined: through this, a message without media gets `media: null`.
    if (!isRecord(value)) return null;
    // The loose `!= null` lets null and missing fields through, so only values that are present
    // with another type count. With `w` as "640", `w` goes and the rest of the media stays.
    const spoilt = known.filter(
      ([name, kind]) => value[name] != null && typeof value[name] !== kind,
    );
    if (spoilt.length === 0) return read(value);
    // The fields are deleted from a copy, because the caller may still hold the record that was
    // sent.
    const rest = { ...value };
    for (const [name] of spoilt) delete rest[name];
    return read(rest);
  };
}

/**
 * One wrong entry empties the whole list: [1, null, 3] becomes []. Dropping just that entry would
 * move the later ones to other positions.
 */
const numbers: Read = (value) =>
  Array.isArray(value) && value.every((one) => typeof one === 'number') ? value : [];

/** Drops unreadable entries. */
const entries =
  (read: Read): Read =>
  (value) => {
    if (!Array.isArray(value)) return [];
    // Only undefined marks an entry as unreadable; a reader that returns null here would leave
    // null in the list.
    const kept = value.map(read).filter((entry) => entry !== undefined);
    // The original array is returned if each entry came back identical. `record` compares by
    // identity, so a fresh but equal array would make it copy the whole record.
    return kept.length === value.length && kept.every((entry, i) => entry === value[i])
      ? value
      : kept;
  };

const textOrNull: Read = (value) => (typeof value === 'string' ? value : null);
const numberOrNull: Read = (value) => (typeof value === 'number' ? value : null);

const textOrNothing: Read = (value) => (typeof value === 'string' ? value : undefined);

/** Not 0: an unknown count isn't shown. */
const countOrNothing: Read = (value) => (typeof value === 'number' ? value : undefined);

/** For fields that may be missing. If present, they are completed. */
const optional =
  (read: Read): Read =>
  (value) =>
    value == null ? value : read(value);

/**
 * Fields not named in `fields` pass through unchecked. `otherwise` replaces anything that isn't a
 * record; it is one shared object, so it must not be changed in place.
 */
const record = (fields: Record<string, Read>, otherwise?: unknown): Read => {
  const names = Object.keys(fields);
  return (value) => {
    if (!isRecord(value)) return otherwise;
    let whole = value;
    for (const name of names) {
      // A missing field is read as undefined. If its reader also returns undefined, nothing is
      // written and the key stays absent.
      const held = value[name];
      const part = fields[name]!(held);
      if (part === held) continue;
      // The copy is made at the first change only; later changes go into the same copy.
      if (whole === value) whole = { ...value };
      whole[name] = part;
    }
    return whole;
  };
};

/**
 * Picks the names of the fields whose type, null and undefined aside, includes boolean. As `flags`
 * demands an entry for each of them, a boolean field added to a record fails to compile until it
 * is listed here too. For `LessonRecord` these are `ready` and `has_custom_poster`.
 */
type FlagIn<Value> = {
  [Field in keyof Value]-?: boolean extends NonNullable<Value[Field]> ? Field : never;
}[keyof Value];

/**
 * 1 becomes true and 0 becomes false. A missing flag stays missing and isn't turned into false, so
 * code that tells the two apart still can.
 */
const yesNo: Read = (value) => (typeof value === 'number' ? value !== 0 : value);

/** Converts a record's boolean fields, which the server may send as 1 and 0. */
const flags = <Value>(named: Record<FlagIn<Value>, true>): Record<string, Read> =>
  Object.fromEntries(Object.keys(named).map((name) => [name, yesNo]));

/** Drops emoji without users: the server may keep their empty lists. */
const usersByEmoji: Read = (value) => {
  if (!isRecord(value)) return {};
  const entries = Object.entries(value);
  // Values that aren't lists go too: { "👍": ["a"], "🎉": [] } keeps only "👍".
  const given = entries.filter(([, users]) => Array.isArray(users) && users.length > 0);
  return given.length === entries.length ? value : Object.fromEntries(given);
};

/**
 * The boolean fields are left out of the first list, since a flag sent as 1 is valid and is
 * converted afterwards.
 */
const readMedia = droppingWrong(
  {
    key: 'string',
    tkey: 'string',
    w: 'number',
    h: 'number',
    size: 'number',
    duration: 'number',
    name: 'string',
    mime: 'string',
    url: 'string',
    lesson_id: 'string',
    t: 'number',
    title: 'string',
    chat_id: 'string',
    avatar_key: 'string',
    member_count: 'number',
    handle: 'string',
    about: 'string',
  },
  record({
    ...flags<MessageMediaRecord>({ question: true, paid: true, expired: true }),
    waveform: optional(numbers),
  }),
);

/**
 * Ids may be of either type, which `requiring` can't express, as it takes one type per field.
 */
const hasOptionId = ({ id }: Fields) => typeof id === 'string' || typeof id === 'number';

/**
 * An option needs an id and a text to be kept; a wrong `votes` is merely removed from it.
 */
const readPollFields = record({
  ...flags<PollRecord>({
    multiple: true,
    quiz: true,
    anonymous: true,
    closed: true,
    revealed: true,
    can_close: true,
  }),
  options: entries((option) =>
    isRecord(option) && hasOptionId(option)
      ? requiring({ text: 'string' }, droppingWrong({ votes: 'number' }))(option)
      : undefined,
  ),
  my_votes: or([]),
  total: or(0),
  closes_at: optional(numberOrNull),
});

/** Gives `my_votes` and `correct` the type of the option ids, number or string. */
const readPoll: Read = (value) => {
  const poll = readPollFields(value) as PollRecord | undefined;
  if (!poll) return poll;
  const { options, my_votes, correct } = poll;
  // Compares as text but returns the option's own id: with the options 1 and 2, a vote "2" becomes
  // 2. An id that matches no option is kept as it is.
  const named = (id: PollOptionId) =>
    options.find((option) => String(option.id) === String(id))?.id ?? id;
  const votes = my_votes.map(named);
  const answer = correct == null ? correct : named(correct);
  // Without this test, every poll would be a new object even when no id changed type.
  const isSame = answer === correct && votes.every((vote, i) => vote === my_votes[i]);
  return isSame ? poll : { ...poll, my_votes: votes, correct: answer };
};

/**
 * Without one of the first fields the whole signal becomes undefined, while the message around it
 * is kept.
 */
const readSignal = requiring(
  {
    symbol: 'string',
    side: 'string',
    entry: 'number',
    sl: 'number',
    sl_pct: 'number',
    digits: 'number',
    status: 'string',
  },
  record({
    ...flags<SignalRecord>({ be: true, can_update: true }),
    tps: numbers,
    tp_pcts: numbers,
    rr: numberOrNull,
    note: or(''),
    status_note: or(''),
  }),
);

/**
 * The id isn't filled in, because `named` has checked it before this runs. A record with only an
 * id becomes an empty "text" message with `created_at` 0. Fields under `optional` stay absent if
 * they weren't sent, whereas `media` and `reply_preview` become null and `reactions` becomes {}.
 */
const readMessage = record({
  ...flags<MessageRecord>({
    hidden: true,
    private: true,
    ask_bot: true,
    mentions_me: true,
    mention_read: true,
  }),
  kind: or('text'),
  text: or(''),
  seq: numberOrNull,
  reply_to: numberOrNull,
  edited_at: numberOrNull,
  created_at: or(0),
  ents: optional(entries(requiring({ o: 'number', l: 'number', e: 'string' }))),
  sender: record(
    {
      ...flags<SenderRecord>({ anon: true }),
      id: or(''),
      name: or(''),
      title: or(''),
      role: or('member'),
    },
    { id: '', name: '', title: '', role: 'member' },
  ),
  media: readMedia,
  fwd: optional(requiring({ name: 'string' }, droppingWrong({ chat: 'string' }))),
  reply_preview: record({ name: or(''), text: or(''), kind: or('text') }, null),
  reactions: usersByEmoji,
  poll: optional(readPoll),
  signal: optional(readSignal),
});

const reference = record({ id: or(''), title: or('') }, { id: '', title: '' });

/**
 * Sequence numbers and times fall back to 0, but an unknown `member_count` is left undefined.
 */
const readChat = record({
  ...flags<ChatRecord>({
    muted: true,
    pinned: true,
    anonymous: true,
    private_chat: true,
    private_msg: true,
    can_post: true,
    can_signal: true,
    write_banned: true,
    official: true,
    course: true,
    paid: true,
    join_form: true,
    signals: true,
    ads_on: true,
    hide_members: true,
    no_screenshots: true,
    no_save: true,
    locked_content: true,
  }),
  kind: or('group'),
  format: or('group'),
  title: or(''),
  last_text: or(''),
  last_sender: or(''),
  last_seq: or(0),
  last_read_seq: or(0),
  cleared_seq: or(0),
  last_at: or(0),
  member_count: countOrNothing,
  parent: optional(reference),
  support: optional(
    record({ parent: reference, peer: record({ name: or('') }, { name: '', avatar: null }) }),
  ),
  brand: optional(record({ ...flags<BrandReference>({ verified: true }), name: or('') }, null)),
  room: optional(record(flags<VoiceRoomRecord>({ live: true }), null)),
  member_perms: optional(
    record(
      flags<MemberPermissions>({ text: true, media: true, invite: true, links: true, polls: true }),
    ),
  ),
  avatar: optional(textOrNull),
  about: optional(or('')),
  handle: optional(textOrNull),
  my_perms: optional(or([])),
  mute: optional(record({ keep: or([]) }, null)),
  reactions: optional(record({ allowed: or([]) })),
});

const readFile = record({
  ...flags<FileItemRecord>({ private: true, archived: true }),
  kind: or('file'),
  url: or(''),
  thumb: optional(textOrNull),
  name: optional(or('')),
  mime: optional(textOrNull),
  size: or(0),
  created_at: or(0),
  seq: or(0),
  expires_at: optional(numberOrNull),
  original_until: optional(numberOrNull),
});

/**
 * Makes 12 and "12" the same id.
 */
const asText: Read = (id) => (typeof id === 'number' ? String(id) : id);

const heights: Read = (value) => {
  if (!Array.isArray(value)) return [];
  // `Number` serves as the test, so NaN and 0 are dropped while the kept entries retain their
  // type: ["720", "auto"] becomes ["720"].
  return value.every(Number) ? value : value.filter(Number);
};

const readLesson = record({
  ...flags<LessonRecord>({ ready: true, has_custom_poster: true }),
  title: or(''),
  section: or(''),
  about: or(''),
  source: textOrNothing,
  source_url: textOrNothing,
  poster_url: textOrNull,
  duration: optional(numberOrNull),
  progress: optional(
    record({ ...flags<LessonProgressRecord>({ done: true }), pos: or(0), duration: or(0) }),
  ),
  video: record(
    { id: asText, progress: or(0), duration: or(0), size: or(0), renditions: heights },
    null,
  ),
});

/**
 * Numeric and empty ids are refused.
 */
export const isNamed = (value: unknown): boolean =>
  isRecord(value) && typeof value.id === 'string' && value.id !== '';

/** Returns null for values that aren't records with an id. */
const named =
  <Complete>(read: Read) =>
  (value: unknown): Complete | null =>
    isNamed(value) ? (read(value) as Complete) : null;

/**
 * The null that `named` returns becomes [], which `flatMap` flattens away. The result is a new
 * array on each call, unlike that of `entries`.
 */
const all =
  <Complete>(complete: (value: unknown) => Complete | null) =>
  (values: unknown): Complete[] =>
    Array.isArray(values) ? values.flatMap((value) => complete(value) ?? []) : [];

const hasEntries = (lists: object): boolean =>
  Object.values(lists).some((list?: unknown[] | null) => list != null && list.length !== 0);

/**
 * For lists that the server may omit. Throws if it sent entries but none is readable, which is not
 * an empty result.
 */
function withSomething<Lists extends object>(read: Lists, sent: object): Lists {
  // One readable entry in any of the lists is enough to go on, even if another list lost all of
  // its own. Lists that were all sent empty or left out don't throw.
  if (hasEntries(sent) && !hasEntries(read)) throw badAnswer();
  return read;
}

const readCourse = record({
  ...flags<CourseRecord>({ enabled: true, can_manage: true }),
  title: or(''),
  about: or(''),
  open_questions: or(0),
  lessons: all(named(readLesson)),
});

const readMe = record({
  name: or(''),
  username: or(''),
  email: or(''),
  avatar: textOrNull,
  bio: or(''),
  // Only true itself counts; 1 and a missing field both give false, unlike with `yesNo`.
  platform_admin: (value) => value === true,
});

const student = record({ name: or('') }, { id: '', name: '', avatar: null });

const readRequest = record({
  student,
  // "held" is merged into "pending"; other values pass unchanged.
  status: (status) => (status === 'held' ? 'pending' : status),
  parent_title: or(''),
  note: or(''),
  messages: optional(all(named(record({ text: or(''), created_at: or(0) })))),
  created_at: or(0),
});

const readPlace = record({ label: or(''), instruction: or(''), url_hint: or('') });

/** A community as shown to non-members. */
const readListed = record({
  title: or(''),
  handle: textOrNull,
  member_count: countOrNothing,
  brand: optional(record({ name: or('') }, null)),
});

const readExplore = record({
  brands: all(named(record({ name: or(''), groups: countOrNothing, members: countOrNothing }))),
  featured: all(named(readListed)),
  chats: all(named(readListed)),
  academies: all(named(record({ name: or(''), handle: or(''), courses: countOrNothing }))),
  users: all(named(record({ name: or(''), username: or('') }))),
});

/**
 * Places are recognised by a text `key` instead of an id, hence their own test in place of
 * `named`.
 */
const readVerification = record({
  providers: all(
    named(
      record({
        name: or(''),
        inbox: or(''),
        target_label: or(''),
        target_hint: or(''),
        steps: or(''),
        metric_label: or(''),
        locations: all((place) =>
          isRecord(place) && typeof place.key === 'string' ? readPlace(place) : null,
        ),
      }),
    ),
  ),
  accounts: all(named(record({ handle: or(''), metric: numberOrNull }))),
});

const readInvitation = record({
  chat: readListed,
  by: record({ name: or(''), username: or('') }, { name: '', username: '' }),
});

export const completeListed = <Listed extends { id: string }>(chat: Listed): Listed =>
  readListed(chat) as Listed;
export const completeExplore = (answer: object): ExploreResultRecord =>
  withSomething(readExplore(answer) as ExploreResultRecord, answer);
/**
 * An invitation is identified by its chat, so it is dropped if the chat has no usable id.
 */
export const completeInvitations = all((value) =>
  isRecord(value) && isNamed(value.chat) ? (readInvitation(value) as InvitationRecord) : null,
);
export const completeVerification = (answer: VerifyProvidersAnswer) =>
  readVerification(answer) as VerifyProvidersAnswer;
export const completeMe = (me: IncompleteMeRecord) => readMe(me) as MeRecord;
export const completeMessage = named<MessageRecord>(readMessage);
export const completeChat = named<ChatRecord>(readChat);
export const completeMessages = all(completeMessage);
export const completeReactions = (reactions: unknown) => usersByEmoji(reactions) as Reactions;
export const completeUnsent = all(named<OutboxEntryRecord>(readMessage));
export const completeChats = all(completeChat);
/**
 * Only these two lists reach `hasEntries`, which would count a number or an object as entries.
 */
export const completeFilesPage = ({
  files,
  messages,
}: Pick<FilesPageRecord<unknown, unknown>, 'files' | 'messages'>) =>
  withSomething(
    { files: all(named<FileItemRecord>(readFile))(files), messages: completeMessages(messages) },
    { files, messages },
  );
/**
 * `messages` may still be absent afterwards, as the return type says; if present, those without an
 * id are gone.
 */
export const completeRequest = (request: IncompletePrivateRequestRecord) =>
  readRequest(request) as Omit<PrivateRequestRecord, 'messages'> &
    Pick<IncompletePrivateRequestRecord, 'messages'>;
export const completeCourse = (course: CourseAnswer['course']) =>
  readCourse(course) as CourseRecord;
