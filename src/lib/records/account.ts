import type { Done } from './calls';
import type { Dollars } from './money';
import type { Need, Needs } from './needs';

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

export interface MeAnswer extends FeatureMapRecord {
  user: MeRecord;
  academies: AcademyMembershipRecord[];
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

export interface PricingAnswer {
  pricing: PricingRecord;
}

interface StoreUpdateAnswer {
  /** Whoever has a build below `below` should update. */
  android: { version: string; below: number };
}

export interface ErrorBodyRecord {
  error: string;
  detail?: string | number;
}

/** Whether a name can be had; `reason` is the code of why not. */
export interface NameCheckAnswer {
  ok: boolean;
  reason?: string;
}

export interface AccountCalls {
  'GET /me': { answer: MeAnswer };
  'PATCH /me': {
    body: { name?: string; username?: string; bio?: string; avatar_key?: string | null };
    answer: { user: MeRecord };
    repeat: 'freely';
  };
  'DELETE /me': { answer: Done; repeat: 'freely' };
  'PUT /me/privacy': { body: { discoverable: boolean }; answer: Done; repeat: 'freely' };
  'POST /me/push': {
    body: { token: string; platform: 'android' | 'ios' };
    answer: Done;
    repeat: 'freely';
  };
  'GET /username-check': { query: { u: string }; answer: NameCheckAnswer };
  'GET /pricing': { answer: PricingAnswer };
  'GET /app/store-update': { answer: StoreUpdateAnswer };
}

const storeUpdateNeeds = { android: { below: 'number' } } satisfies Need<StoreUpdateAnswer>;

export const accountAnswers = {
  'GET /me': { user: { id: 'text' } },
  'PATCH /me': null,
  'GET /username-check': {},
  'GET /pricing': { pricing: {} },
  'GET /app/store-update': storeUpdateNeeds,
} satisfies Needs<AccountCalls>;
