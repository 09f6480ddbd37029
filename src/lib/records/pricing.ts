/*
 * Carries the platform's prices from the server to the staff and back. The answer may hold null
 * for a price and may lack the payout methods; what is saved must name every price and have a real
 * list of methods. Both calls answer in the same shape, so a save can be handled like a load.
 */
import type { PricingRecord } from './account';
import type { Dollars } from './money';
import type { Need, Needs } from './needs';

/** A payout method, as staff configure it. */
export interface PricedMethodRecord {
  key: string;
  name: string;
  fee_fixed_usd: Dollars;
  fee_percent: number;
  /** Offered to owners. */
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
  /** The price of 1,000 views. */
  ads_cpm_usd: Dollars;
  ads_owner_share_percent: number;
  payout_methods: PricedMethodRecord[];
}

/**
 * Kept apart from the prices because a missing list and an unreadable price are expressed
 * differently.
 */
type Methods = Pick<PlatformPricingRecord, 'payout_methods'>;
/**
 * Built by exclusion, so a price added to the record arrives here by itself. Its entry in
 * `toldPricesNeeds` must be added by hand, since the compiler doesn't ask for it.
 */
type Prices = Omit<PlatformPricingRecord, keyof Methods>;
/** Null for values that the server can't read. */
type ToldPrices = { [Key in keyof Prices]: Prices[Key] | null };

/** Prices are saved as a whole. */
export type SavedPricing = ToldPrices & Methods;

export interface PlatformPricingAnswer {
  pricing: ToldPrices & { payout_methods?: PricedMethodRecord[] | null };
  /** Absent before the first change. */
  updated_at?: number;
}

export interface PricingCalls {
  'GET /admin/pricing': { answer: PlatformPricingAnswer };
  'PUT /admin/pricing': {
    body: SavedPricing;
    answer: PlatformPricingAnswer;
    /**
     * The body is the complete final state, so sending it again writes the same values.
     */
    repeat: 'freely';
  };
}

/** Saved whole. */
const toldPricesNeeds = {
  storage_free_gb: ['or null', 'number'],
  chat_video_max_gb: ['or null', 'number'],
  storage_gb_month_usd: ['or null', 'number'],
  viewers_free: ['or null', 'number'],
  viewer_usd: ['or null', 'number'],
  overdraft_usd: ['or null', 'number'],
  platform_fee_percent: ['or null', 'number'],
  payout_hold_new_days: ['or null', 'number'],
  payout_hold_trusted_days: ['or null', 'number'],
  payout_min_usd: ['or null', 'number'],
  trusted_min_days: ['or null', 'number'],
  trusted_min_payers: ['or null', 'number'],
  dispute_fee_usd: ['or null', 'number'],
  ads_cpm_usd: ['or null', 'number'],
  ads_owner_share_percent: ['or null', 'number'],
} satisfies Need<ToldPrices>;

/**
 * The methods may be missing or null. If they are there, one of three without a `key` or `name`
 * spoils the whole answer instead of being dropped, because the next save would delete it.
 */
const platformPricingNeeds = {
  pricing: {
    ...toldPricesNeeds,
    payout_methods: ['perhaps', ['every', { key: 'text', name: 'text' }]],
  },
} satisfies Need<PlatformPricingAnswer>;

export const pricingAnswers = {
  'GET /admin/pricing': platformPricingNeeds,
  'PUT /admin/pricing': platformPricingNeeds,
} satisfies Needs<PricingCalls>;
