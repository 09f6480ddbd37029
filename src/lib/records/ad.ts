import type { Done } from './calls';
import type { ChatFormat } from './chat';
import type { Dollars } from './money';

export interface AdsInfoRecord {
  enabled: boolean;
  /** Of 1,000 views that count. */
  cpm_usd: Dollars;
  owner_share_percent: number;
}

/** An advertisement as a chat shows it. */
export interface AdRecord {
  id: string;
  title: string;
  body: string;
  target: {
    id: string;
    title: string;
    avatar_key?: string | null;
    member_count: number;
    format: ChatFormat;
  };
}

/** An advertisement as those see it who pay for it, and the staff who decide on it. */
export interface AdCampaignRecord {
  id: string;
  title: string;
  body: string;
  /** "pending", "active", "paused", "done", "rejected"; any other is shown as it is. */
  status: string;
  /** The community that it leads to. */
  target: { id: string; title: string; member_count: number };
  views: number;
  spent: Dollars;
  /** Taken from the wallet when the advertisement was handed in. */
  budget: Dollars;
  /** What the staff have to say about it. */
  note?: string;
}

/** An advertisement as the platform's staff see it. */
export interface StaffCampaignRecord extends AdCampaignRecord {
  /** The display name. */
  advertiser: string;
  created_at: number;
}

export interface AdCalls {
  'GET /ads/info': AdsInfoRecord;
  'GET /ads': { campaigns: AdCampaignRecord[] };
  'POST /ads': Done;
  'POST /ads/:id/stop': Done;
  'POST /ads/:id/view': Done;
  'PUT /chats/:id/ads': Done;
  'GET /admin/ads': { campaigns: StaffCampaignRecord[] };
  'POST /admin/ads/:id': Done;
  'GET /chats/:id/ad': { ad: AdRecord | null };
}
