import type { World } from '.';
import type {
  ChatFormat,
  ChatKind,
  JoinRequestRecord,
  MemberPermissions,
  MuteRecord,
  Permission,
  ReactionPolicy,
  Role,
  VoiceRoomRecord,
} from '../../src/lib/records';
import type { Message } from './message';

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

export const USUAL_PERMISSIONS: MemberPermissions = {
  text: true,
  media: true,
  invite: false,
  links: true,
  polls: true,
};

interface JoinRequest extends Pick<JoinRequestRecord, 'note' | 'answers' | 'registered'> {
  at: number;
  /** The invite link that was used. It counts as a use once the request is accepted. */
  invite?: string;
}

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
  /** Until when the team keeps the member from writing; Infinity = until lifted. */
  silencedUntil: number;
  lastSentAt: number;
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
  /** Added to the member count, so that a chat can be large without member records. */
  furtherMembers: number;
  banned: Set<string>;
  messages: Message[];
  privateMessages: Message[];
  byClientId: Map<string, Message>;
  pins: number[];
  /** The `seq` of each changed message, oldest first, without `dropped` older ones. */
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
  joinRequests: Map<string, JoinRequest>;
  scheduled: Map<string, Scheduled>;
  /** Open polls with an end. */
  endingPolls: Set<Message>;
  /** Videos being processed, and when each is ready. */
  preparing: Map<Message, number>;
}

export interface Scheduled {
  id: string;
  sender: string;
  text: string;
  /** The community's filters hide it from members. */
  hidden?: boolean;
  replyTo: number | null;
  sendAt: number;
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
    memberPerms: USUAL_PERMISSIONS,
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

export const lastMessage = (chat: Chat) => chat.messages.at(-1);
