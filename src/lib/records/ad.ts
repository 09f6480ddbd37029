import type { ChatFormat } from './chat';
import type { Done } from './contract';
import type { Dollars } from './money';
import type { Need, Needs } from './needs';

export interface AdsInfoRecord {
  enabled: boolean;
  /** The price of 1,000 counted views. */
  cpm_usd?: Dollars | null;
  owner_share_percent?: number | null;
}

/** An advertisement as a chat shows it. */
export interface AdRecord {
  id: string;
  title: string;
  body?: string | null;
  target: {
    id: string;
    title: string;
    avatar_key?: string | null;
    member_count?: number | null;
    format?: ChatFormat;
  };
}

/** An advertisement as its advertiser and the staff see it. */
export interface AdCampaignRecord {
  id: string;
  title: string;
  body?: string | null;
  /** "pending", "active", "paused", "done", "rejected"; any other is shown as it is. */
  status: string;
  /** The community that it leads to; null if that is gone. */
  target?: { id: string; title: string; member_count?: number | null } | null;
  views: number;
  spent: Dollars;
  /** Taken from the wallet when the advertisement was submitted. */
  budget: Dollars;
  /** The staff's comment. */
  note?: string | null;
}

/** An advertisement as the platform's staff see it. */
export interface StaffCampaignRecord extends AdCampaignRecord {
  /** The display name. */
  advertiser?: string | null;
  created_at?: number | null;
}

export interface AdCalls {
  'GET /ads/info': { answer: AdsInfoRecord };
  'GET /ads': { answer: { campaigns: AdCampaignRecord[] } };
  'POST /ads': {
    body: { title: string; body: string; budget_usd: Dollars | null; chat: string };
    answer: Done;
    repeat: 'after a look';
  };
  'POST /ads/:id/stop': { answer: Done; repeat: 'after a look' };
  'POST /ads/:id/view': { body: { chat: string }; answer: Done; repeat: 'freely' };
  'PUT /chats/:id/ads': { body: { enabled: boolean }; answer: Done; repeat: 'until answered' };
  'GET /admin/ads': { answer: { campaigns: StaffCampaignRecord[] } };
  'POST /admin/ads/:id': {
    body: { action: 'reject' | 'approve' | 'pause' };
    answer: Done;
    repeat: 'after a look';
  };
  'GET /chats/:id/ad': { answer: { ad?: AdRecord | null } };
}

const adsInfoNeeds = {
  enabled: 'flag',
  cpm_usd: ['perhaps', 'number'],
  owner_share_percent: ['perhaps', 'number'],
} satisfies Need<AdsInfoRecord>;

const adCampaignNeeds = {
  id: 'text',
  title: 'text',
  body: ['perhaps', 'text'],
  status: 'text',
  target: ['perhaps', { id: 'text', title: 'text', member_count: ['perhaps', 'number'] }],
  views: 'number',
  spent: 'number',
  budget: 'number',
  note: ['perhaps', 'text'],
} satisfies Need<AdCampaignRecord>;

const staffCampaignNeeds = {
  ...adCampaignNeeds,
  advertiser: ['perhaps', 'text'],
  created_at: ['perhaps', 'number'],
} satisfies Need<StaffCampaignRecord>;

const adNeeds = {
  id: 'text',
  title: 'text',
  body: ['perhaps', 'text'],
  target: {
    id: 'text',
    title: 'text',
    avatar_key: ['perhaps', 'text'],
    member_count: ['perhaps', 'number'],
  },
} satisfies Need<AdRecord>;

export const adAnswers = {
  'GET /ads/info': adsInfoNeeds,
  'GET /ads': { campaigns: [adCampaignNeeds] },
  'GET /admin/ads': { campaigns: [staffCampaignNeeds] },
  'GET /chats/:id/ad': { ad: ['perhaps', adNeeds] },
} satisfies Needs<AdCalls>;
