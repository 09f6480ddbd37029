/*
 * Describes the account's calls twice: as types for the compiler, and as plain data that is still
 * there at run time and says which fields an answer needs. `AccountCalls` maps a method and path
 * to its query, body and answer; `accountAnswers` holds the needs under the same keys, and
 * `satisfies` makes the compiler hold the two against each other. A field that is added or renamed
 * therefore has to be looked at in both places.
 */
import type { Done } from './contract';
import type { Dollars } from './money';
import type { Need, Needs } from './needs';

/**
 * The values are unknown, so a reader has to check a feature's type before using it.
 */
export type Features = Record<string, unknown>;

export interface DeviceControls {
  limits?: boolean;
  platforms?: boolean;
  capture?: boolean;
}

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

export interface AcademyMembershipRecord {
  id: string;
  name: string;
  handle: string;
  role: string;
  nickname: string;
}

/** The account as the server sends it: a new one has no name yet. */
export type IncompleteMeRecord = { [Field in keyof MeRecord]?: MeRecord[Field] | null } & {
  /**
   * The intersection makes `id` required again; the mapped type alone would let it be null or
   * absent.
   */
  id: string;
};

export interface MeAnswer extends FeatureMapRecord {
  user: IncompleteMeRecord;
  academies?: AcademyMembershipRecord[] | null;
}

export interface PricingRecord {
  storage_free_gb: number;
  chat_video_max_gb: number;
  storage_gb_month_usd: Dollars;
  viewers_free: number;
  viewer_usd: Dollars;
  overdraft_usd: Dollars;
  file_ttl_days: number;
}

/**
 * Each price may be missing by itself, so an answer with just `viewer_usd` fits and leaves the
 * other prices alone.
 */
type ToldPricing = { [Field in keyof PricingRecord]?: PricingRecord[Field] | null };

/** Missing prices keep their defaults. */
export interface PricingAnswer {
  pricing?: ToldPricing | null;
}

interface StoreUpdateAnswer {
  /** Builds below `below` should update. */
  android?: { version: string; below: number };
}

/** Whether a name is available; `reason` is the code of why it isn't. */
export interface NameCheckAnswer {
  ok: boolean;
  reason?: string;
}

export interface AccountCalls {
  'GET /me': { answer: MeAnswer };
  'PATCH /me': {
    /**
     * Only `avatar_key` takes null, which is not the same as leaving it out.
     */
    body: { name?: string; username?: string; bio?: string; avatar_key?: string | null };
    answer: Done;
    repeat: 'freely';
  };
  'DELETE /me': { answer: Done; repeat: 'until answered' };
  'PUT /me/privacy': { body: { discoverable: boolean }; answer: Done; repeat: 'until answered' };
  'POST /me/push': {
    body: { token: string; platform: 'android' | 'ios' };
    answer: Done;
    repeat: 'freely';
  };
  'GET /username-check': { query: { u: string }; answer: NameCheckAnswer };
  'GET /pricing': { answer: PricingAnswer };
  'GET /app/store-update': { answer: StoreUpdateAnswer };
}

/**
 * Covers two of the five fields. `handle`, `role` and `nickname` are typed as strings but not
 * listed here, so code that relies on them has only the type to go by.
 */
const academyMembershipNeeds = { id: 'text', name: 'text' } satisfies Need<AcademyMembershipRecord>;

/**
 * Every entry is 'perhaps', in line with `ToldPricing`, where a price may be null or absent.
 */
const pricingNeeds = {
  storage_free_gb: ['perhaps', 'number'],
  chat_video_max_gb: ['perhaps', 'number'],
  storage_gb_month_usd: ['perhaps', 'number'],
  viewers_free: ['perhaps', 'number'],
  viewer_usd: ['perhaps', 'number'],
  overdraft_usd: ['perhaps', 'number'],
  file_ttl_days: ['perhaps', 'number'],
} satisfies Need<ToldPricing>;

/**
 * Calls that answer with `Done` have no entry. Within `user` only `id` is needed, since a new
 * account has no name yet; `email` and `avatar` are typed but not listed.
 */
export const accountAnswers = {
  'GET /me': {
    user: {
      id: 'text',
      name: ['perhaps', 'text'],
      username: ['perhaps', 'text'],
      bio: ['perhaps', 'text'],
    },
    academies: ['perhaps', [academyMembershipNeeds]],
    features: ['perhaps', {}],
    device_controls: ['perhaps', {}],
    has_earnings: ['perhaps', 'flag'],
  },
  'GET /username-check': { ok: 'flag' },
  'GET /pricing': { pricing: ['perhaps', pricingNeeds] },
  'GET /app/store-update': null,
} satisfies Needs<AccountCalls>;
