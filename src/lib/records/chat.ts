import type { FeatureMapRecord } from './account';
import type { Done } from './calls';

export type Role = 'owner' | 'admin' | 'member';

export type ChatKind = 'community' | 'group' | 'dm' | 'support' | 'saved';

export type ChatFormat = 'channel' | 'group';

export type Visibility = 'public' | 'request' | 'private';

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
  /** Who may speak: the host alone, those whose hand the host has seen, or whoever wants to. */
  mode?: 'host_only' | 'raise_hand' | 'open';
  /** Accounts whose microphone is blocked. They may still listen. */
  banned?: string[];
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
  chats: ChatRecord[];
  academies: Record<string, AcademyReference>;
}

export interface ChatAnswer {
  chat: ChatRecord;
}

/** A chat as somebody who isn't in it gets it too. */
export interface ChatPageAnswer extends ChatAnswer {
  academy?: { name: string; handle: string };
  banned: boolean;
  /** The account has asked to join. */
  request_status?: 'pending';
}

export interface PrivateSettingsRecord {
  private_chat: 0 | 1;
  private_msg: 0 | 1;
  private_to: 'staff' | 'coaches';
}

export interface UpdatesChannelAnswer {
  updates_channel_id: string;
}

/** Who is to own the community once the code that was sent has come back. */
export interface TransferAnswer {
  to: { name: string; username: string };
}

export interface ChatCalls {
  'GET /sync': SyncAnswer;
  'POST /saved': ChatAnswer;
  'GET /chats/:id': ChatPageAnswer;
  'PATCH /chats/:id': ChatAnswer;
  'DELETE /chats/:id': Done;
  'PATCH /chats/:id/me': ChatAnswer;
  'POST /chats/:id/transfer': TransferAnswer;
  'POST /chats/:id/transfer/confirm': Done;
  'PUT /chats/:id/settings': ChatAnswer;
  'GET /chats/:id/private-settings': PrivateSettingsRecord;
  'PUT /chats/:id/private-settings': PrivateSettingsRecord;
  'POST /chats/:id/updates-channel': UpdatesChannelAnswer;
  'DELETE /chats/:id/updates-channel': Done;
  'POST /support/:id/close': SupportRecord;
  'POST /support/:id/reopen': SupportRecord;
}
