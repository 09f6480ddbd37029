import type { Done } from './calls';
import type { Dollars } from './money';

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
  'GET /me': MeAnswer;
  'PATCH /me': { user: MeRecord };
  'DELETE /me': Done;
  'PUT /me/privacy': Done;
  'POST /me/push': Done;
  'GET /username-check': NameCheckAnswer;
  'GET /pricing': PricingAnswer;
  'GET /app/store-update': StoreUpdateAnswer;
}
