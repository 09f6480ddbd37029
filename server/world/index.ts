import { randomBytes } from 'node:crypto';
import type { AcademyCourseRecord, DeviceControls, Features } from '../../src/lib/records';
import type { Hub } from '../sockets';
import type { Account, Session } from './account';
import type { Chat } from './chat';
import { usualPricing } from './pricing';

export * from './account';
export * from './chat';
export * from './message';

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
  /** The first is its owner. */
  managers: string[];
}

export interface Academy {
  id: string;
  name: string;
  handle: string;
  avatar: string | null;
  verified: boolean;
  about: string;
  /** `chat`: the community in which the course's students get help. */
  courses: (AcademyCourseRecord & { chat: string })[];
  staff: {
    id: string;
    nickname: string;
    /** They may not have an account yet. */
    email: string;
    role: 'owner' | 'coach';
    courses: string[];
  }[];
}

export interface StoredFile {
  key: string;
  type: string;
  /** Pictures of the lively world are drawn on the first request. */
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

export interface WorldOptions {
  /** Whether chats keep a change feed; without one, changes are found by time. */
  feed: boolean;
  /** Changes kept for a chat; an older cursor gets `change_reset`. */
  feedLength: number;
  /** Changes in one answer. */
  feedPage: number;
  /** How long a sent video is "processing" before it is "ready". */
  videoMs: number;
}

/** The state that several subjects of the server share. It is kept in memory only. */
export class World {
  accounts = new Map<string, Account>();
  sessions = new Map<string, Session>();
  chats = new Map<string, Chat>();
  academies = new Map<string, Academy>();
  brands = new Map<string, Brand>();
  requests = new Map<string, PrivateRequest>();
  /** Account -> chat -> who invited them there. */
  invitations = new Map<string, Map<string, string>>();
  /** The newest version in the store. Builds below `below` should update. */
  storeUpdate = { version: '1.0.0', below: 0 };
  files = new Map<string, StoredFile>();
  emoji = new Map<string, Emoji>();
  savedEmoji = new Map<string, Set<string>>();
  calls = new Map<string, VoiceCall>();
  features: Features = { gif: true, direct_calls: true };
  deviceControls: DeviceControls = {};
  pricing = usualPricing();
  /** Added to the clock by `later`. */
  ahead = 0;
  /** The API's address, also used for pictures. */
  api = '';
  #count = 0;
  readonly #numbers = new Map<string, number>();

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

  /** A number for a record whose id is a number in the API, as in a database. */
  numberOf(id: string): number {
    const number = this.#numbers.get(id) ?? this.#numbers.size + 1;
    this.#numbers.set(id, number);
    return number;
  }

  /** The id that belongs to such a number from a path; "" if there is none. */
  numbered(number: string): string {
    return [...this.#numbers].find(([, known]) => String(known) === number)?.[0] ?? '';
  }

  /** The URL of a stored picture, as in `avatar` fields. */
  picture(key: string | null): string | null {
    return key === null || key.includes('://') ? key : `${this.api}/m/${key}`;
  }
}

/**
 * State that only one subject uses, created on first access:
 * `const campaignsOf = inWorld(() => new Map<string, Campaign>())`, then `campaignsOf(world)`.
 */
export function inWorld<Kept>(make: () => Kept): (world: World) => Kept {
  const kept = new WeakMap<World, Kept>();
  return (world) => {
    if (!kept.has(world)) kept.set(world, make());
    return kept.get(world)!;
  };
}
