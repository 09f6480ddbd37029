import type { Features } from './account';

/** The platform in figures, as it stands now. */
export interface AdminStatsRecord {
  online_now: number;
  live_rooms: number;
  active_today: number;
  active_week: number;
  joins_today: number;
  /** People who joined, however many communities each. */
  joiners_today: number;
  users: number;
  users_today: number;
  groups: number;
  channels: number;
  communities_today: number;
  device_switches_today: number;
  /** Switches back to an earlier device that were refused. */
  device_blocked_today: number;
}

export interface FeaturesAnswer {
  features: Features;
}

export type CaptureCategory = 'recording' | 'meeting' | 'remote' | 'call' | 'share';

/** A program that records or shares what a screen shows. */
export interface CaptureRuleRecord {
  /** The name of its file, by which it is known. */
  process: string;
  label: string;
  category: CaptureCategory;
}

/** All of them: one list, which the server signs. */
export interface CaptureProgramsRecord {
  version: number;
  rules: CaptureRuleRecord[];
}

export interface AdminPlatformCalls {
  'GET /admin/stats': AdminStatsRecord;
  'GET /admin/features': FeaturesAnswer;
  'PATCH /admin/features': FeaturesAnswer;
  'GET /admin/capture-programs': CaptureProgramsRecord;
  'PUT /admin/capture-programs/:process': CaptureProgramsRecord;
  'DELETE /admin/capture-programs/:process': CaptureProgramsRecord;
}
