/*
 * Types what the app knows of a chat message, on the device and on the wire, and the calls that
 * send, change, search and schedule messages. `MessageCalls` gives each call its body, its answer
 * and its rule for repeating. The `...Needs` objects below it name the parts of an answer that
 * must be there, and `satisfies` ties them to the types. `messageAnswers` joins the two under the
 * same call names. A message starts with only its `id`; the calls that change it need the `seq`
 * that comes with acceptance.
 */
import type { ChatFormat, Role } from './chat';
import type { Done, EmptyBody } from './contract';
import type { AnyId } from './ids';
import type { Incomplete } from './incomplete';
import type { Need, Needs } from './needs';
import type { PollOptionId, PollRecord } from './poll';
import type { SignalRecord } from './signal';

export type MessageKind =
  | 'text'
  | 'image'
  | 'video'
  | 'voice'
  | 'file'
  | 'gif'
  | 'sticker'
  | 'lesson'
  | 'promo'
  | 'poll'
  | 'signal'
  | 'system'
  | 'deleted';

export interface TextEntityRecord {
  o: number;
  l: number;
  e: string;
}

/**
 * One shape serves all kinds of message, and nothing here ties a field to a `kind`. Every field is
 * optional, so code that reads one has to cope with its absence.
 */
export interface MessageMediaRecord {
  key?: string;
  /** The thumbnail's key. */
  tkey?: string;
  w?: number;
  h?: number;
  size?: number;
  duration?: number;
  video_state?: 'processing' | 'ready' | 'original';
  waveform?: number[];
  name?: string;
  mime?: string;
  url?: string;
  gid?: string;
  lesson_id?: string;
  /** Place in the lesson, in whole seconds. */
  t?: number;
  title?: string;
  question?: boolean;
  chat_id?: string;
  format?: ChatFormat;
  paid?: boolean;
  avatar_key?: string | null;
  member_count?: number;
  handle?: string | null;
  about?: string;
  /** The server no longer keeps the file. */
  expired?: boolean;
}

export interface SenderRecord {
  id: string;
  name: string;
  title: string;
  role: Role;
  anon?: boolean;
  alias?: string;
}

/**
 * A key that isn't there reads as undefined at run time, although the type promises a list.
 */
export type Reactions = Record<string, string[]>;

/** What an edit changes. */
export type MessageWords = Pick<MessageRecord, 'text' | 'ents' | 'edited_at'>;

/**
 * `id` is there from the start, `seq` only after acceptance. Since the paths for editing, reacting
 * or pinning take `:seq`, a pending message can't be used with them yet.
 */
export interface MessageRecord {
  /** Made by the sender's client; the accepted message comes back under the same id. */
  id: string;
  /** Null until the server has accepted the message; from 2^52 up the message is private. */
  seq: number | null;
  rev?: number;
  kind: MessageKind;
  text: string;
  ents?: TextEntityRecord[];
  sender: SenderRecord;
  media: MessageMediaRecord | null;
  reply_to: number | null;
  /**
   * Brings its own name, text and kind, so the quote can be drawn without finding the other
   * message.
   */
  reply_preview: { name: string; text: string; kind: MessageKind } | null;
  fwd?: { name: string; chat?: string };
  reactions: Reactions;
  poll?: PollRecord;
  signal?: SignalRecord;
  created_at: number;
  edited_at: number | null;
  hidden?: boolean;
  private?: boolean;
  private_thread?: string;
  ask_bot?: boolean;
  mentions_me?: boolean;
  mention_read?: boolean;
  mention_kind?: string;
  /** On the device only: the server has not accepted the message. */
  status?: 'pending' | 'failed';
  /** The code of the server's refusal. The message is sent again only if the user retries. */
  refusal?: string;
  /** On the device only: an edit is on its way, and its words are shown. */
  saving?: true;
  /** The server's words while `saving`. */
  confirmed?: MessageWords;
  local_uri?: string;
  local_thumb?: string;
  local_mime?: string;
}

/**
 * A message doesn't say which chat it belongs to, but the send call needs the chat in its path, so
 * a waiting entry carries it along.
 */
export interface OutboxEntryRecord extends MessageRecord {
  chat_id: string;
}

/**
 * Promises no `seq`, unlike `ChangedMessageAnswer`: the sender finds its message by `id`.
 */
export interface MessageAnswer {
  message: Incomplete<MessageRecord>;
}

/** The current copy of an accepted message, identified by its `seq`. */
export interface ChangedMessageAnswer {
  message: Incomplete<MessageRecord> & { seq: number };
}

export interface MessagesAnswer {
  messages: Incomplete<MessageRecord>[];
}

export interface ScheduledMessageRecord {
  id: AnyId;
  send_at: number;
  sender?: { id: string; name: string } | null;
  text?: string | null;
  kind: MessageKind;
}

/**
 * Calls that only read have no `repeat`. Where the body states the wanted result, as `hidden` and
 * `pinned` do, a second try ends in the same state as the first.
 */
export interface MessageCalls {
  'POST /chats/:id/messages': {
    body: {
      /**
       * A repeat carries the same `id`, which ties both attempts to one message.
       */
      id: string;
      kind: MessageKind;
      text?: string;
      /**
       * The compiler accepts anything here, so the caller answers for its shape.
       */
      media?: unknown;
      reply_to?: number | null;
      /**
       * Can only be true; a message that isn't private leaves the field out.
       */
      private?: true;
      private_thread?: string;
      ask_bot?: true;
      ents?: TextEntityRecord[];
    };
    answer: MessageAnswer;
    repeat: 'with its id';
  };
  'PATCH /chats/:id/messages/:seq': {
    body: { text: string; ents?: TextEntityRecord[] };
    answer: ChangedMessageAnswer;
    repeat: 'until answered';
  };
  'DELETE /chats/:id/messages/:seq': { answer: ChangedMessageAnswer; repeat: 'until answered' };
  'POST /chats/:id/messages/:seq/react': {
    /**
     * The field is required: no emoji is said with null, not by omission.
     */
    body: { emoji: null | string };
    /** The answer holds only the message's reactions. */
    answer: { message: Pick<MessageRecord, 'reactions'> };
    repeat: 'until answered';
  };
  'POST /chats/:id/messages/:seq/visibility': {
    body: { hidden: boolean };
    answer: ChangedMessageAnswer;
    repeat: 'until answered';
  };
  'POST /chats/:id/messages/:seq/vote': {
    /**
     * A list even if the poll allows one choice. The ids keep their type: 3 must not become "3".
     */
    body: { options: PollOptionId[] };
    answer: ChangedMessageAnswer;
    repeat: 'after a look';
  };
  'POST /chats/:id/messages/:seq/poll-close': {
    answer: ChangedMessageAnswer;
    repeat: 'until answered';
  };
  'POST /chats/:id/messages/:seq/signal-status': {
    body: { status: 'closed' | 'cancelled' | 'sl' | 'tp1' | 'tp2' | 'tp3' | 'be'; note: string };
    answer: ChangedMessageAnswer;
    repeat: 'after a look';
  };
  'POST /chats/:id/messages/:seq/pin': {
    body: { pinned: boolean };
    /**
     * Answers with the pins instead of the message, so no `seq` of a changed message can be read
     * from it.
     */
    answer: { pins: number[] };
    repeat: 'until answered';
  };
  'POST /chats/:id/forward': {
    /**
     * Nothing here identifies the copy to be made, so a blind repeat could forward the message
     * twice.
     */
    body: { from: string; seq: number };
    answer: Done;
    repeat: 'after a look';
  };
  'GET /chats/:id/search': { query: { q: string }; answer: MessagesAnswer };
  'POST /chats/:id/scheduled': {
    /**
     * Only text can be scheduled. `reply_to` must be given, with null for no reply, whereas the
     * send call lets it be left out.
     */
    body: { kind: 'text'; text: string; send_at: number; reply_to: null | number; id?: string };
    answer: Done;
    repeat: 'with its id';
  };
  'GET /chats/:id/scheduled': { answer: { scheduled: ScheduledMessageRecord[] } };
  'POST /chats/:id/scheduled/:sid/send': { body: EmptyBody; answer: Done; repeat: 'after a look' };
  'PATCH /chats/:id/scheduled/:sid': {
    /**
     * Moves the time only; the text isn't part of this call.
     */
    body: { send_at: number };
    answer: Done;
    repeat: 'until answered';
  };
  'DELETE /chats/:id/scheduled/:sid': { answer: Done; repeat: 'until answered' };
}

const messageNeeds = { message: { id: 'text' } } satisfies Need<MessageAnswer>;

/**
 * The `seq` check makes the narrower type true at run time: an answer whose `seq` is null is not
 * accepted.
 */
const changedMessageNeeds = {
  message: { id: 'text', seq: 'number' },
} satisfies Need<ChangedMessageAnswer>;

/**
 * Of three results, one without an `id` is dropped and two remain; if all three lack it, the whole
 * answer fails.
 */
const messagesNeeds = { messages: [{ id: 'text' }] } satisfies Need<MessagesAnswer>;

/**
 * An `id` of 41 becomes "41". `kind: 'text'` asks for a string of whatever content, not for the
 * kind of that name, so an unknown kind gets through.
 */
const scheduledMessageNeeds = {
  id: 'id',
  send_at: 'number',
  sender: ['perhaps', { id: 'text', name: 'text' }],
  text: ['perhaps', 'text'],
  kind: 'text',
} satisfies Need<ScheduledMessageRecord>;

/**
 * The five calls that answer with a bare `Done` have no entry; leaving out one of the others is a
 * compile error. The entry for reactions asks for a `message` but not for its `reactions`.
 */
export const messageAnswers = {
  'POST /chats/:id/messages': messageNeeds,
  'PATCH /chats/:id/messages/:seq': changedMessageNeeds,
  'DELETE /chats/:id/messages/:seq': changedMessageNeeds,
  'POST /chats/:id/messages/:seq/react': { message: {} },
  'POST /chats/:id/messages/:seq/visibility': changedMessageNeeds,
  'POST /chats/:id/messages/:seq/vote': changedMessageNeeds,
  'POST /chats/:id/messages/:seq/poll-close': changedMessageNeeds,
  'POST /chats/:id/messages/:seq/signal-status': changedMessageNeeds,
  'POST /chats/:id/messages/:seq/pin': { pins: ['number'] },
  'GET /chats/:id/search': messagesNeeds,
  'GET /chats/:id/scheduled': { scheduled: [scheduledMessageNeeds] },
} satisfies Needs<MessageCalls>;
