import type { PricingRecord } from './account';
import type { Dollars } from './money';
import type { Need, Needs } from './needs';

/** A way for owners to be paid, as the platform's staff set it. */
export interface PricedMethodRecord {
  key: string;
  name: string;
  fee_fixed_usd: Dollars;
  fee_percent: number;
  /** Owners are offered it. */
  enabled: boolean;
  hint: string;
}

/** All prices and limits, as the platform's staff set them. */
export interface PlatformPricingRecord extends PricingRecord {
  platform_fee_percent: number;
  payout_hold_new_days: number;
  payout_hold_trusted_days: number;
  payout_min_usd: Dollars;
  trusted_min_days: number;
  trusted_min_payers: number;
  dispute_fee_usd: Dollars;
  /** Of 1,000 views. */
  ads_cpm_usd: Dollars;
  ads_owner_share_percent: number;
  payout_methods: PricedMethodRecord[];
}

type Methods = Pick<PlatformPricingRecord, 'payout_methods'>;
type Prices = Omit<PlatformPricingRecord, keyof Methods>;
/** What the server can't read is null. */
type ToldPrices = { [Key in keyof Prices]: Prices[Key] | null };

/** The list as it is saved: whole. */
export type SavedPricing = ToldPrices & Methods;

export interface PlatformPricingAnswer {
  pricing: ToldPrices & Partial<Methods>;
  /** Absent while nobody has changed anything. */
  updated_at?: number;
}

export interface PricingCalls {
  'GET /admin/pricing': { answer: PlatformPricingAnswer };
  'PUT /admin/pricing': {
    body: SavedPricing;
    answer: PlatformPricingAnswer;
    repeat: 'freely';
  };
}

const platformPricingNeeds = {
  pricing: { payout_methods: ['perhaps', ['every', { key: 'text', name: 'text' }]] },
} satisfies Need<PlatformPricingAnswer>;

export const pricingAnswers = {
  'GET /admin/pricing': platformPricingNeeds,
  'PUT /admin/pricing': platformPricingNeeds,
} satisfies Needs<PricingCalls>;
