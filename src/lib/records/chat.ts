/*
 * Describes chats as the server sends them, the calls that read or change them, and the checks
 * that their answers must pass. `ChatCalls` ties each path to its body, its answer and its repeat
 * rule, and `chatAnswers` maps paths to the descriptions that `readAnswer` applies on arrival. The
 * checks ask for much less than the types declare, often just an id, so a declared field isn't
 * proof that it was sent. Calls answered with `Done` have no description here.
 */
import type { FeatureMapRecord } from './account';
import type { Done, YesNo } from './contract';
import type { Incomplete } from './incomplete';
import type { Need, Needs } from './needs';

export type Role = 'owner' | 'admin' | 'member';

export type ChatKind = 'community' | 'group' | 'dm' | 'support' | 'saved';

/**
 * "group" is also a `ChatKind`, with a separate meaning: a chat has both a kind and a format, so
 * compare the right field.
 */
export type ChatFormat = 'channel' | 'group';

export type Visibility = 'public' | 'request' | 'private';

/**
 * `mute_keep` in `PATCH /chats/:id/me` spells out the same nine words, so a new kind has to be
 * added there too.
 */
export type MuteKind =
  | 'messages'
  | 'staff'
  | 'mentions'
  | 'replies'
  | 'support'
  | 'private'
  | 'requests'
  | 'reports'
  | 'other';

export interface MuteRecord {
  /**
   * "legacy" can only be received: `mute_mode` in `PATCH /chats/:id/me` accepts just "all" and
   * "custom".
   */
  mode: 'legacy' | 'all' | 'custom';
  until: number | null;
  keep: MuteKind[];
}

export interface ChatReference {
  id: string;
  title: string;
}

export interface SupportRecord {
  status: 'open' | 'closed';
  closes_at: number;
  /**
   * Not to be confused with the chat's own `role`, which is "owner", "admin" or "member".
   */
  role: 'student' | 'coach';
  parent: ChatReference;
  peer: { name: string; avatar: string | null };
}

export interface BrandReference {
  id: string;
  name: string;
  handle: string;
  avatar: string | null;
  /** Missing in the list of the user's own companies. */
  verified?: boolean;
}

export interface VoiceRoomRecord {
  live: boolean;
  /** Who may speak: only the host, members whom the host has allowed, or everybody. */
  mode?: 'host_only' | 'raise_hand' | 'open';
  /** Accounts whose microphone is blocked. They may still listen. */
  banned?: string[];
}

export interface ReactionPolicy {
  mode: 'all' | 'some' | 'none';
  /**
   * Required by the type in every mode, not only with "some".
   */
  allowed: string[];
}

/**
 * A chat record carries all five switches, while `PUT /chats/:id/settings` takes any subset of
 * them.
 */
export interface MemberPermissions {
  text: boolean;
  media: boolean;
  invite: boolean;
  links: boolean;
  polls: boolean;
}

export interface ChatRecord {
  /** "sup_..." is a support chat, "sv_" and the account's id its saved messages. */
  id: string;
  kind: ChatKind;
  format: ChatFormat;
  title: string;
  /** Without a role the user is not a member: the chat has no history. */
  role?: Role | null;
  last_seq: number;
  last_read_seq: number;
  cleared_seq: number;
  unread: number;
  unread_mentions: number;
  last_at: number;
  last_text: string;
  last_sender: string;
  preview_rev?: number | null;
  muted: boolean;
  /**
   * Holds the details, separately from the plain `muted` flag. Null means that there are none.
   */
  mute: MuteRecord | null;
  /**
   * Null and an empty list are different values, so a plain truthiness test, which an empty list
   * passes, tells only null apart.
   */
  notify_only: string[] | null;
  pinned: boolean;
  member_count?: number;
  room: VoiceRoomRecord | null;
  /** Members may write requests to the team. */
  private_chat?: boolean;
  /** The history may hold private messages. */
  private_msg?: boolean;
  /** Who sees private messages besides their sender; absent counts as "staff". */
  private_to?: 'staff' | 'coaches';
  parent?: ChatReference;
  updates_channel_id?: string | null;
  support?: SupportRecord;
  can_post?: boolean;
  about?: string;
  avatar?: string | null;
  handle?: string | null;
  visibility?: Visibility;
  official?: boolean;
  brand?: BrandReference | null;
  academy_id?: string | null;
  course?: boolean;
  /**
   * Just an id, whereas `parent` also brings the title. Support chats have a third reference in
   * `support.parent`.
   */
  parent_chat_id?: string | null;
  created_by?: string;
  /** What an admin may do, by name. */
  my_perms?: string[] | null;
  my_title?: string;
  can_signal?: boolean;
  write_banned?: boolean;
  muted_until?: number | null;
  anonymous?: boolean;
  member_perms?: MemberPermissions;
  slow_mode?: number;
  hide_members?: boolean;
  auto_delete?: number;
  emoji_mode?: 'all' | 'pack' | 'none';
  reactions?: ReactionPolicy;
  no_screenshots?: boolean;
  no_save?: boolean;
  locked_content?: boolean;
  join_form?: boolean;
  paid?: boolean;
  access_mode?: string;
  ads_on?: boolean;
  signals?: boolean;
  signals_who?: string;
}

export interface AcademyReference {
  name: string;
  handle: string;
}

export interface SyncAnswer extends FeatureMapRecord {
  /**
   * Entries arrive unchecked, even without an id, because their description in `chatAnswers` is
   * null. Code that reads them has to test what it uses.
   */
  chats: Incomplete<ChatRecord>[];
  /**
   * Not covered by the description of `GET /sync`, so a malformed entry doesn't make the answer
   * fail.
   */
  academies?: Record<string, AcademyReference>;
}

export interface ChatAnswer {
  chat: Incomplete<ChatRecord>;
}

/** A chat as members and others get it. */
export interface ChatPageAnswer extends ChatAnswer {
  /**
   * Null if it arrives without a name or a handle; the chat itself is still delivered.
   */
  academy?: AcademyReference | null;
  banned?: boolean;
  /** The account has asked to join. */
  request_status?: 'pending';
}

export interface PrivateSettingsRecord {
  private_chat: YesNo;
  private_msg: YesNo;
  private_to: 'staff' | 'coaches';
}

export interface UpdatesChannelAnswer {
  updates_channel_id: string;
}

/** The community's next owner, once the current one has confirmed the code from the mailbox. */
export interface TransferAnswer {
  to: { name: string; username: string };
}

/** The changed fields. */
export type SupportAnswer = Partial<SupportRecord> & Pick<SupportRecord, 'status'>;

export interface ChatCalls {
  'GET /sync': { answer: SyncAnswer };
  'POST /saved': { answer: ChatAnswer; repeat: 'freely' };
  'GET /chats/:id': { answer: ChatPageAnswer };
  'PATCH /chats/:id': {
    /**
     * The fields are new values, not steps, so sending the same body twice asks for the same
     * state. The picture is sent as `avatar_key` but read from `avatar`.
     */
    body: {
      title?: string;
      about?: string;
      visibility?: 'request' | 'public' | 'private';
      avatar_key?: string;
    };
    answer: Done;
    repeat: 'freely';
  };
  'DELETE /chats/:id': { answer: Done; repeat: 'until answered' };
  'PATCH /chats/:id/me': {
    /**
     * The `mute_` fields are the flat form of `MuteRecord`: `mute_until` corresponds to `until`
     * and `mute_keep` to `keep`.
     */
    body: {
      muted?: boolean;
      mute_mode?: 'all' | 'custom';
      /**
       * Null is a value of its own here, as in `MuteRecord`; leaving the field out is something
       * else.
       */
      mute_until?: number | null;
      mute_keep?: (
        | 'staff'
        | 'other'
        | 'reports'
        | 'requests'
        | 'messages'
        | 'support'
        | 'private'
        | 'mentions'
        | 'replies'
      )[];
      notify_only?: string[] | null;
      pinned?: boolean;
      anonymous?: boolean;
    };
    answer: Done;
    repeat: 'until answered';
  };
  'POST /chats/:id/transfer': {
    body: { username: string };
    answer: TransferAnswer;
    /**
     * This step can be sent again, since ownership passes only with the confirmation below.
     */
    repeat: 'freely';
  };
  'POST /chats/:id/transfer/confirm': {
    body: { code: string };
    answer: Done;
    /**
     * If the answer is lost, the transfer may already have happened, so its outcome has to be
     * checked before the code is sent again.
     */
    repeat: 'after a look';
  };
  'PUT /chats/:id/settings': {
    body: {
      member_perms?: Partial<MemberPermissions>;
      /** Seconds. */
      slow_mode?: number;
      no_screenshots?: boolean;
      no_save?: boolean;
      emoji_mode?: 'all' | 'pack' | 'none';
      hide_members?: boolean;
      auto_delete?: number;
      /**
       * Sent flat, together with `reactions_allowed`, but returned in the chat as `reactions.mode`
       * and `reactions.allowed`.
       */
      reactions_mode?: 'all' | 'some' | 'none';
      reactions_allowed?: string[];
    };
    answer: ChatAnswer;
    repeat: 'freely';
  };
  'GET /chats/:id/private-settings': { answer: PrivateSettingsRecord };
  'PUT /chats/:id/private-settings': {
    /**
     * Each setting can be sent alone, but the answer is typed as the full record.
     */
    body: { private_chat?: 0 | 1; private_msg?: 0 | 1; private_to?: 'staff' | 'coaches' };
    answer: PrivateSettingsRecord;
    repeat: 'until answered';
  };
  'POST /chats/:id/updates-channel': { answer: UpdatesChannelAnswer; repeat: 'until answered' };
  'DELETE /chats/:id/updates-channel': { answer: Done; repeat: 'after a look' };
  'POST /support/:id/close': { answer: SupportAnswer; repeat: 'until answered' };
  'POST /support/:id/reopen': { answer: SupportAnswer; repeat: 'until answered' };
}

/**
 * No list or "perhaps" surrounds the chat, so { chat: { title: "A" } } fails as a whole and
 * `readAnswer` throws. The id must already be a string: "text" doesn't convert numbers as "id"
 * does.
 */
export const chatNeeds = { chat: { id: 'text' } } satisfies Need<ChatAnswer>;

const chatPageNeeds = {
  chat: { id: 'text' },
  academy: ['perhaps', { name: 'text', handle: 'text' }],
} satisfies Need<ChatPageAnswer>;

const transferNeeds = { to: { name: 'text', username: 'text' } } satisfies Need<TransferAnswer>;

/**
 * The two yes-or-no settings aren't checked, only the audience is.
 */
const privateSettingsNeeds = { private_to: 'text' } satisfies Need<PrivateSettingsRecord>;

const updatesChannelNeeds = { updates_channel_id: 'text' } satisfies Need<UpdatesChannelAnswer>;

/**
 * Meant for nesting in larger descriptions. There, a reference without a title is dropped from a
 * plain list and becomes null behind "perhaps".
 */
export const chatReferenceNeeds = { id: 'text', title: 'text' } satisfies Need<ChatReference>;

/**
 * `handle` and `avatar` are declared in the type but not checked, so a brand without them still
 * passes.
 */
export const brandReferenceNeeds = { id: 'text', name: 'text' } satisfies Need<BrandReference>;

export const chatAnswers = {
  // Damaged chats are kept here, so that they don't look removed. `sync` handles them.
  'GET /sync': { chats: [null] },
  'POST /saved': chatNeeds,
  'GET /chats/:id': chatPageNeeds,
  'POST /chats/:id/transfer': transferNeeds,
  'PUT /chats/:id/settings': chatNeeds,
  'GET /chats/:id/private-settings': privateSettingsNeeds,
  'PUT /chats/:id/private-settings': privateSettingsNeeds,
  'POST /chats/:id/updates-channel': updatesChannelNeeds,
  'POST /support/:id/close': { status: 'text' },
  'POST /support/:id/reopen': { status: 'text' },
} satisfies Needs<ChatCalls>;
