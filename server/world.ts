import { randomBytes } from 'node:crypto';
import type {
  AcademyMembership,
  AcademyRecord,
  ChatFormat,
  ChatKind,
  DeviceControls,
  Features,
  MemberPermissions,
  MessageKind,
  MessageMediaRecord,
  MuteRecord,
  PricingRecord,
  ReactionPolicy,
  Reactions,
  Role,
  SignalRecord,
  TextEntityRecord,
  VoiceRoomRecord,
} from '../src/lib/records';
import type { DeviceLink } from './api/devices';
import type { Hub } from './sockets';

/** Private messages count from here, so that they never meet the numbers of public ones. */
export const PRIVATE_START = 2 ** 52;
export const isPrivateSeq = (seq: number) => seq >= PRIVATE_START;

export interface Account {
  id: string;
  name: string;
  username: string;
  email: string;
  /** The key of a stored picture, here and in chats and companies. */
  avatar: string | null;
  bio: string;
  platformAdmin: boolean;
  discoverable: boolean;
  deleted: boolean;
  academies: AcademyMembership[];
  blocked: Set<string>;
  moreEmails: string[];
  mentions: {
    mode: 'all' | 'except' | 'none';
    allow: string[];
    blocked: string[];
    quiet: { days: number[]; from: string; to: string }[];
  };
  push: { token: string; platform: string; lang: string; cap: string } | null;
}

export interface Session {
  id: string;
  token: string;
  account: string;
  device: string;
  deviceId: string;
  platform: string;
  lastSeen: number;
  /** Why the token no longer counts. */
  ended?: 'session_revoked' | 'session_expired' | 'unauthorized';
}

export type Permission =
  | 'approve'
  | 'ban'
  | 'pin'
  | 'edit_info'
  | 'post'
  | 'delete'
  | 'hide'
  | 'add_admins';
export const PERMISSIONS: Permission[] = [
  'approve',
  'ban',
  'pin',
  'edit_info',
  'post',
  'delete',
  'hide',
  'add_admins',
];

export interface Member {
  account: string;
  role: Role;
  title: string;
  perms: Permission[];
  joinedAt: number;
  lastRead: number;
  cleared: number;
  /** When the history was cleared: private messages up to then are gone too. */
  clearedAt: number;
  /** Unread public messages that mention the member. */
  mentions: Set<number>;
  muted: boolean;
  mute: MuteRecord | null;
  notifyOnly: string[] | null;
  pinned: boolean;
  anonymous: boolean;
  /** The team keeps the member from writing until then; Infinity = until lifted. */
  silencedUntil: number;
  lastSentAt: number;
}

export interface Poll {
  options: { id: string; text: string }[];
  votes: Map<string, string[]>;
  multiple: boolean;
  quiz: boolean;
  anonymous: boolean;
  closesAt: number | null;
  closed: boolean;
  correct: string | null;
  explanation: string;
}

export interface Message {
  id: string;
  seq: number;
  rev: number;
  kind: MessageKind;
  text: string;
  ents?: TextEntityRecord[];
  sender: string;
  /** Written with a hidden identity. */
  anonymous: boolean;
  media: MessageMediaRecord | null;
  replyTo: number | null;
  fwd?: { name: string; chat?: string };
  reactions: Reactions;
  poll?: Poll;
  signal?: SignalRecord;
  createdAt: number;
  editedAt: number | null;
  changedAt: number;
  hidden: boolean;
  /** The member whose private thread it belongs to; only on private messages. */
  thread?: string;
  askBot?: boolean;
  /** Mentioned accounts, and how. */
  mentions: Map<string, 'mention' | 'reply'>;
}

export interface Chat {
  id: string;
  kind: ChatKind;
  format: ChatFormat;
  title: string;
  about: string;
  avatar: string | null;
  handle: string | null;
  visibility: 'public' | 'request' | 'private';
  official: boolean;
  brand: string | null;
  academy: string | null;
  course: boolean;
  parent: string | null;
  updatesChannel: string | null;
  createdBy: string;
  createdAt: number;
  members: Map<string, Member>;
  /** Counted beside the members who have a record here, so that a chat can be large. */
  furtherMembers: number;
  banned: Set<string>;
  messages: Message[];
  privateMessages: Message[];
  byClientId: Map<string, Message>;
  pins: number[];
  /** Every change of a message that existed before, oldest first; `dropped` older ones are gone. */
  changes: number[];
  dropped: number;
  room: VoiceRoomRecord | null;
  roomStartedAt: number;
  memberPerms: MemberPermissions;
  slowMode: number;
  autoDelete: number;
  hideMembers: boolean;
  noScreenshots: boolean;
  noSave: boolean;
  lockedContent: boolean;
  emojiMode: 'all' | 'pack' | 'none';
  reactions: ReactionPolicy;
  signals: boolean;
  signalsWho: string;
  signalPosters: string[];
  paid: boolean;
  accessMode: 'open' | 'subscribers';
  adsOn: boolean;
  joinForm: { questions: string[]; rules: string; review: boolean };
  privateChat: boolean;
  privateMsg: boolean;
  privateTo: 'staff' | 'coaches';
  /** The account that answers questions to the assistant. */
  bot: string | null;
  support: {
    closed: boolean;
    closesAt: number;
    student: string;
    coach: string;
  } | null;
  joinRequests: Map<string, { note?: string; answers?: { q: string; a: string }[]; at: number }>;
  scheduled: Map<string, Scheduled>;
  /** Open polls with an end. */
  endingPolls: Set<Message>;
  /** Videos that are being prepared, and until when. */
  preparing: Map<Message, number>;
}

export interface Scheduled {
  id: string;
  sender: string;
  text: string;
  replyTo: number | null;
  sendAt: number;
}

export interface PrivateRequest {
  id: string;
  student: string;
  chat: string;
  status: 'pending' | 'accepted' | 'rejected' | 'cancelled';
  held: boolean;
  messages: { id: string; text: string; position: number; created_at: number; hidden: boolean }[];
  createdAt: number;
  decidedAt: number;
  supportChat: string | null;
}

export interface Brand {
  id: string;
  name: string;
  handle: string;
  avatar: string | null;
  verified: boolean;
  about: string;
  managers: string[];
}

export interface StoredFile {
  key: string;
  type: string;
  /** Drawn on first demand when the made-up world only describes it. */
  bytes: Buffer | (() => Buffer);
  chat: string | null;
  name?: string;
  uploadId?: string;
  owner: string;
  at: number;
  /** Kept for good by the chat's team. */
  archived?: boolean;
}

export interface Emoji {
  id: string;
  name: string;
  alt: string;
  url: string;
  owner: string;
  chat: string | null;
}

export interface VoiceCall {
  id: string;
  chat: string;
  from: string;
  to: string;
  state: 'ringing' | 'active' | 'over';
  startedAt: number;
}

export interface InviteLink {
  token: string;
  chat: string;
  label: string;
  uses: number;
  maxUses: number | null;
  expiresAt: number | null;
  needsApproval: boolean;
  /** Only the account with this address may use it. */
  email: string | null;
  revoked: boolean;
}

export interface WorldOptions {
  /** Whether chats keep a change feed; without one, changes are told by time. */
  feed: boolean;
  /** Changes kept for a chat; an older cursor gets `change_reset`. */
  feedLength: number;
  /** Changes told in one answer. */
  feedPage: number;
  /** How long a sent video is "processing" before it is "ready". */
  videoMs: number;
}

/** All that the server knows. It lives in memory and ends with the server. */
export class World {
  accounts = new Map<string, Account>();
  sessions = new Map<string, Session>();
  chats = new Map<string, Chat>();
  academies = new Map<string, AcademyRecord>();
  brands = new Map<string, Brand>();
  requests = new Map<string, PrivateRequest>();
  /** Group id -> members who may not write requests to its team, and since when. */
  requestBlocks = new Map<string, Map<string, number>>();
  /** Account -> chat -> who invited them there. */
  invitations = new Map<string, Map<string, string>>();
  inviteLinks = new Map<string, InviteLink>();
  deviceLinks = new Map<string, DeviceLink>();
  /** The newest build in the store, and from which build number on nobody needs it. */
  storeUpdate = { version: '1.0.0', below: 0 };
  files = new Map<string, StoredFile>();
  emoji = new Map<string, Emoji>();
  savedEmoji = new Map<string, Set<string>>();
  calls = new Map<string, VoiceCall>();
  features: Features = { gif: true, direct_calls: true };
  deviceControls: DeviceControls = {};
  pricing: PricingRecord = {
    storage_free_gb: 10,
    chat_video_max_gb: 3,
    storage_gb_month_usd: 0.1,
    viewers_free: 100,
    viewer_usd: 0.1,
    overdraft_usd: 1,
    file_ttl_days: 90,
  };
  /** Added to the clock by `later`. */
  ahead = 0;
  /** The API's own address; pictures are named by it. */
  api = '';
  #count = 0;

  constructor(
    readonly options: WorldOptions,
    readonly hub: Hub,
    private readonly clock: () => number,
  ) {}

  now(): number {
    return this.clock() + this.ahead;
  }

  newId(prefix: string): string {
    return `${prefix}${(++this.#count).toString(36)}${randomBytes(6).toString('hex')}`;
  }

  /** The address of a stored picture, as `avatar` fields carry it. */
  picture(key: string | null): string | null {
    return key === null || key.includes('://') ? key : `${this.api}/m/${key}`;
  }
}

/**
 * What one subject alone keeps, made when it is first asked for:
 * `const campaignsOf = inWorld(() => new Map<string, Campaign>())`, then `campaignsOf(world)`.
 */
export function inWorld<Kept>(make: () => Kept): (world: World) => Kept {
  const kept = new WeakMap<World, Kept>();
  return (world) => {
    if (!kept.has(world)) kept.set(world, make());
    return kept.get(world)!;
  };
}

export function newMember(account: string, role: Role, at: number): Member {
  return {
    account,
    role,
    title: '',
    perms: role === 'member' ? [] : [...PERMISSIONS],
    joinedAt: at,
    lastRead: 0,
    cleared: 0,
    clearedAt: 0,
    mentions: new Set(),
    muted: false,
    mute: null,
    notifyOnly: null,
    pinned: false,
    anonymous: false,
    silencedUntil: 0,
    lastSentAt: 0,
  };
}

export function addAccount(world: World, given: Partial<Account> & { id: string }): Account {
  const account: Account = {
    name: '',
    username: '',
    email: `${given.id.replace(/^u_/, '')}@kelvor.test`,
    avatar: null,
    bio: '',
    platformAdmin: false,
    discoverable: true,
    deleted: false,
    academies: [],
    blocked: new Set(),
    moreEmails: [],
    mentions: { mode: 'all', allow: [], blocked: [], quiet: [] },
    push: null,
    ...given,
  };
  world.accounts.set(account.id, account);
  return account;
}

export function addChat(world: World, given: Partial<Chat> & { id: string }): Chat {
  const chat: Chat = {
    kind: 'group',
    format: 'group',
    title: given.id,
    about: '',
    avatar: null,
    handle: null,
    visibility: 'public',
    official: false,
    brand: null,
    academy: null,
    course: false,
    parent: null,
    updatesChannel: null,
    createdBy: '',
    createdAt: world.now(),
    members: new Map(),
    furtherMembers: 0,
    banned: new Set(),
    messages: [],
    privateMessages: [],
    byClientId: new Map(),
    pins: [],
    changes: [],
    dropped: 0,
    room: null,
    roomStartedAt: 0,
    memberPerms: { text: true, media: true, invite: false, links: true, polls: true },
    slowMode: 0,
    autoDelete: 0,
    hideMembers: false,
    noScreenshots: false,
    noSave: false,
    lockedContent: false,
    emojiMode: 'all',
    reactions: { mode: 'all', allowed: [] },
    signals: false,
    signalsWho: 'admins',
    signalPosters: [],
    paid: false,
    accessMode: 'open',
    adsOn: false,
    joinForm: { questions: [], rules: '', review: false },
    privateChat: false,
    privateMsg: false,
    privateTo: 'staff',
    bot: null,
    support: null,
    joinRequests: new Map(),
    scheduled: new Map(),
    endingPolls: new Set(),
    preparing: new Map(),
    ...given,
  };
  world.chats.set(chat.id, chat);
  return chat;
}
