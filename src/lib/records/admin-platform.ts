import type { Features } from './account';
import type { Need, Needs } from './needs';

/** The platform's current figures. The server may omit those that it doesn't count. */
export interface AdminStatsRecord {
  online_now?: number;
  live_rooms?: number;
  active_today?: number;
  active_week?: number;
  joins_today?: number;
  /** People who joined a community, each counted once. */
  joiners_today?: number;
  users: number;
  users_today?: number;
  groups?: number;
  channels?: number;
  communities_today?: number;
  device_switches_today?: number;
  /** Switches back to an earlier device that were refused. */
  device_blocked_today?: number;
}

export interface FeaturesAnswer {
  features: Features;
}

export type CaptureCategory = 'recording' | 'meeting' | 'remote' | 'call' | 'share';

/** A program that records or shares what a screen shows. */
export interface CaptureRuleRecord {
  /** The file name that identifies it. */
  process: string;
  label: string;
  category: CaptureCategory;
}

/** The whole list, which the server signs. */
export interface CaptureProgramsRecord {
  version?: number | string | null;
  rules: CaptureRuleRecord[];
}

export interface AdminPlatformCalls {
  'GET /admin/stats': { answer: AdminStatsRecord };
  'GET /admin/features': { answer: FeaturesAnswer };
  'PATCH /admin/features': {
    body: Record<string, boolean>;
    answer: FeaturesAnswer;
    repeat: 'until answered';
  };
  'GET /admin/capture-programs': { answer: CaptureProgramsRecord };
  'PUT /admin/capture-programs/:process': {
    body: CaptureRuleRecord;
    answer: CaptureProgramsRecord;
    repeat: 'until answered';
  };
  'DELETE /admin/capture-programs/:process': {
    answer: CaptureProgramsRecord;
    repeat: 'until answered';
  };
}

const adminStatsNeeds = { users: 'number' } satisfies Need<AdminStatsRecord>;

const captureProgramsNeeds = {
  rules: [{ process: 'text', label: 'text' }],
} satisfies Need<CaptureProgramsRecord>;

export const adminPlatformAnswers = {
  'GET /admin/stats': adminStatsNeeds,
  'GET /admin/features': { features: {} },
  'PATCH /admin/features': { features: {} },
  'GET /admin/capture-programs': captureProgramsNeeds,
  'PUT /admin/capture-programs/:process': captureProgramsNeeds,
  'DELETE /admin/capture-programs/:process': captureProgramsNeeds,
} satisfies Needs<AdminPlatformCalls>;
