import type { MeRecord, SentMeRecord } from './account';
import type { ChatRecord } from './chat';
import type { CourseRecord } from './course';
import type { ExploreResultRecord } from './explore';
import type { InvitationRecord } from './joining';
import type { FileItemRecord } from './media';
import type { MessageRecord, OutboxEntryRecord } from './message';
import type { PrivateRequestRecord, SentPrivateRequestRecord } from './private-request';
import type { VerifyProvidersAnswer } from './verification';

/**
 * The server may leave fields of its records out. They are completed once, where a record comes in, so that nothing
 * behind this needs to doubt them. A record that lacks nothing is given back as it is.
 */
type Read = (value: unknown) => unknown;
type Fields = Record<string, unknown>;

export const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The value if it is of the same kind as what otherwise stands in for it. */
const or = (standIn: string | number | []): Read => {
  const kind = typeof standIn;
  if (kind === 'object') return (value) => (Array.isArray(value) ? value : standIn);
  return (value) => (typeof value === kind ? value : standIn);
};

const textOrNull: Read = (value) => (typeof value === 'string' ? value : null);
const numberOrNull: Read = (value) => (typeof value === 'number' ? value : null);

/** "0 members" would say something that nobody knows. */
const countOrNothing: Read = (value) => (typeof value === 'number' ? value : undefined);

/** May be missing, but not be half there. */
const optional =
  (read: Read): Read =>
  (value) =>
    value == null ? value : read(value);

const record = (fields: Record<string, Read>, otherwise?: unknown): Read => {
  const names = Object.keys(fields);
  return (value) => {
    if (!isRecord(value)) return otherwise;
    let whole = value;
    for (const name of names) {
      const held = value[name];
      const part = fields[name]!(held);
      if (part === held) continue;
      if (whole === value) whole = { ...value };
      whole[name] = part;
    }
    return whole;
  };
};

const usersByEmoji: Read = (value) => {
  if (!isRecord(value)) return {};
  const entries = Object.entries(value);
  const readable = entries.filter(([, users]) => Array.isArray(users));
  return readable.length === entries.length ? value : Object.fromEntries(readable);
};

const readMessage = record({
  kind: or('text'),
  text: or(''),
  seq: numberOrNull,
  reply_to: numberOrNull,
  edited_at: numberOrNull,
  created_at: or(0),
  ents: optional(or([])),
  sender: record(
    { id: or(''), name: or(''), title: or(''), role: or('member') },
    { id: '', name: '', title: '', role: 'member' },
  ),
  media: record({}, null),
  reply_preview: record({ name: or(''), text: or(''), kind: or('text') }, null),
  reactions: usersByEmoji,
  poll: optional(record({ options: or([]), my_votes: or([]), total: or(0) })),
  signal: optional(record({ tps: or([]), tp_pcts: or([]), note: or('') })),
});

const reference = record({ id: or(''), title: or('') }, { id: '', title: '' });

const readChat = record({
  kind: or('group'),
  format: or('group'),
  title: or(''),
  last_text: or(''),
  last_sender: or(''),
  last_seq: or(0),
  last_read_seq: or(0),
  cleared_seq: or(0),
  last_at: or(0),
  member_count: or(0),
  parent: optional(reference),
  support: optional(
    record({ parent: reference, peer: record({ name: or('') }, { name: '', avatar: null }) }),
  ),
  brand: optional(record({ name: or('') }, null)),
  room: optional(record({}, null)),
});

const readFile = record({
  kind: or('file'),
  url: or(''),
  name: optional(or('')),
  size: or(0),
  created_at: or(0),
  seq: or(0),
  expires_at: optional(numberOrNull),
  original_until: optional(numberOrNull),
});

const readLesson = record({
  section: or(''),
  about: or(''),
  poster_url: textOrNull,
  duration: optional(numberOrNull),
  progress: optional(record({ pos: or(0), duration: or(0) })),
  video: record({ progress: or(0), duration: or(0), size: or(0), renditions: or([]) }, null),
});

export const isNamed = (value: unknown): boolean =>
  isRecord(value) && typeof value.id === 'string' && value.id !== '';

/** Null for what is no record at all. */
const named =
  <Complete>(read: Read) =>
  (value: unknown): Complete | null =>
    isNamed(value) ? (read(value) as Complete) : null;

const all =
  <Complete>(complete: (value: unknown) => Complete | null) =>
  (values: unknown): Complete[] =>
    Array.isArray(values) ? values.flatMap((value) => complete(value) ?? []) : [];

const readCourse = record({ title: or(''), about: or(''), lessons: all(named(readLesson)) });

const readMe = record({
  name: or(''),
  username: or(''),
  email: or(''),
  avatar: textOrNull,
  bio: or(''),
  platform_admin: (value) => value === true,
});

const student = record({ name: or('') }, { id: '', name: '', avatar: null });

const readRequest = record({
  student,
  status: (status) => (status === 'held' ? 'pending' : status),
  parent_title: or(''),
  note: or(''),
  messages: optional(all(named(record({ text: or(''), created_at: or(0) })))),
  created_at: or(0),
});

const readPlace = record({ label: or(''), instruction: or(''), url_hint: or('') });

/** A community as those see it who are not in it. */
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
export const completeExplore = (answer: unknown): ExploreResultRecord =>
  readExplore(isRecord(answer) ? answer : {}) as ExploreResultRecord;
export const completeInvitations = all((value) =>
  isRecord(value) && isNamed(value.chat) ? (readInvitation(value) as InvitationRecord) : null,
);
export const completeVerification = (answer: VerifyProvidersAnswer) =>
  readVerification(answer) as VerifyProvidersAnswer;
export const completeMe = (me: SentMeRecord) => readMe(me) as MeRecord;
export const completeMessage = named<MessageRecord>(readMessage);
export const completeChat = named<ChatRecord>(readChat);
export const completeMessages = all(completeMessage);
export const completeUnsent = all(named<OutboxEntryRecord>(readMessage));
export const completeChats = all(completeChat);
export const completeFiles = all(named<FileItemRecord>(readFile));
export const completeRequest = (request: SentPrivateRequestRecord) =>
  readRequest(request) as Omit<PrivateRequestRecord, 'messages'> &
    Pick<SentPrivateRequestRecord, 'messages'>;
export const completeCourse = (course: CourseRecord) => readCourse(course) as CourseRecord;
