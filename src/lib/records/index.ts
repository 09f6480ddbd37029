/**
 * The server's records, as they travel and as they are kept. The local server is written against the same
 * types, so that the two can't drift apart. Times are epoch milliseconds, durations seconds, sizes bytes.
 */

export type Role = 'owner' | 'admin' | 'member';

export type Features = Record<string, unknown>;

export interface DeviceControls {
  limits?: boolean;
  platforms?: boolean;
  capture?: boolean;
}

/** Switches of the account, part of the `/me` and `/sync` answers. A switch is on only when exactly true. */
export interface FeatureMapRecord {
  features?: Features | null;
  device_controls?: DeviceControls | null;
  has_earnings?: boolean | null;
}

export interface MeRecord {
  id: string;
  name: string;
  username: string;
  email: string;
  avatar: string | null;
  bio: string;
  platform_admin: boolean;
  /** Absent counts as true. */
  discoverable?: boolean;
}

export interface AcademyMembership {
  id: string;
  name: string;
  handle: string;
  role: string;
  nickname: string;
}

export interface MeAnswer extends FeatureMapRecord {
  user: MeRecord;
  academies: AcademyMembership[];
}

export interface SignInAnswer {
  token: string;
  needs_profile: boolean;
}

export type ChatKind = 'community' | 'group' | 'dm' | 'support' | 'saved';
export type ChatFormat = 'channel' | 'group';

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
  role: 'student' | 'coach';
  parent: ChatReference;
  peer: { name: string; avatar: string | null };
}

export interface BrandReference {
  id: string;
  name: string;
  handle: string;
  avatar: string | null;
  verified: boolean;
}

export interface VoiceRoomRecord {
  live: boolean;
  mode?: string;
  [field: string]: unknown;
}

export interface ReactionPolicy {
  mode: 'all' | 'some' | 'none';
  allowed: string[];
}

export interface MemberPermissions {
  text: boolean;
  media: boolean;
  invite: boolean;
  links: boolean;
  polls: boolean;
}

/** One chat. It is stored whole, fields that this version doesn't know included. */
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
  mute: MuteRecord | null;
  notify_only: string[] | null;
  pinned: boolean;
  member_count: number;
  room: VoiceRoomRecord | null;
  /** Members may write requests to the team. */
  private_chat?: boolean | 0 | 1;
  /** The history may hold private messages. */
  private_msg?: boolean | 0 | 1;
  /** Who sees private messages besides their sender; absent counts as "staff". */
  private_to?: 'staff' | 'coaches';
  parent?: ChatReference;
  updates_channel_id?: string;
  support?: SupportRecord;
  can_post?: boolean;
  about?: string;
  avatar?: string | null;
  handle?: string | null;
  visibility?: 'public' | 'request' | 'private';
  official?: boolean;
  brand?: BrandReference | null;
  academy_id?: string | null;
  course?: boolean;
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

export interface AcademyRecord {
  name: string;
  [field: string]: unknown;
}

export interface SyncAnswer extends FeatureMapRecord {
  chats: ChatRecord[];
  academies: Record<string, AcademyRecord>;
}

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

/** A custom emoji inside a text: offset and length in UTF-16 units, and the emoji's id. */
export interface TextEntityRecord {
  o: number;
  l: number;
  e: string;
}

/** The media of a message; which fields are there depends on the message's kind. */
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

export interface PollOptionRecord {
  id: string;
  text: string;
  /** Null while the counts are withheld. */
  votes: number | null;
}

export interface PollRecord {
  options: PollOptionRecord[];
  total: number;
  multiple: boolean;
  quiz: boolean;
  anonymous: boolean;
  closes_at: number | null;
  closed: boolean;
  my_votes: string[];
  correct: string | null;
  explanation: string;
  revealed: boolean;
  can_close: boolean;
}

export type SignalStatus = 'open' | 'tp1' | 'tp2' | 'tp3' | 'sl' | 'closed' | 'cancelled';

export interface SignalRecord {
  symbol: string;
  side: 'buy' | 'sell';
  entry: number;
  sl: number;
  tps: number[];
  rr: number | null;
  sl_pct: number;
  tp_pcts: number[];
  digits: number;
  order: 'market' | 'limit';
  note: string;
  status: SignalStatus;
  status_at: number | null;
  status_note: string;
  /** The stop was moved to the entry. */
  be: boolean;
  can_update: boolean;
}

export type Reactions = Record<string, string[]>;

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
  local_uri?: string;
  local_thumb?: string;
  local_mime?: string;
}

/** A message accepted on the device and not yet by the server. */
export interface OutboxEntryRecord extends MessageRecord {
  chat_id: string;
}

export interface HistoryPageRecord {
  messages: MessageRecord[];
  has_older?: boolean;
  has_newer?: boolean;
  pins?: number[];
  has_private?: boolean;
  changed?: MessageRecord[];
  /** A text means that the server keeps a change feed for the chat. */
  change_cursor?: string;
  change_reset?: boolean;
  change_has_more?: boolean;
}

export interface MentionSnapshot {
  unread_seqs: number[];
  unread_count: number;
}

export interface MentionPageRecord extends MentionSnapshot {
  messages: MessageRecord[];
  has_older: boolean;
}

export interface RequestMessageRecord {
  id: string;
  text: string;
  position: number;
  created_at: number;
  hidden: boolean;
}

export interface PrivateRequestRecord {
  id: string;
  student: { id: string; name: string; avatar: string | null };
  student_id: string;
  parent_chat_id: string;
  parent_title: string;
  status: 'pending' | 'accepted' | 'rejected' | 'cancelled';
  held: boolean;
  note: string;
  messages: RequestMessageRecord[];
  created_at: number;
  decided_at?: number;
  support_chat_id?: string;
}

export interface PricingRecord {
  storage_free_gb: number;
  chat_video_max_gb: number;
  storage_gb_month_usd: number;
  viewers_free: number;
  viewer_usd: number;
  overdraft_usd: number;
  file_ttl_days: number;
}

/** A text frame of the account socket. */
export interface HubEventRecord {
  type: string;
  [field: string]: unknown;
}

/** A text frame of a chat socket. */
export interface ChatSocketEventRecord {
  type: string;
  [field: string]: unknown;
}

/** What a failed call answers. */
export interface ErrorBodyRecord {
  error: string;
  detail?: string | number;
}
