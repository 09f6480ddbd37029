/*
 * Lets platform staff read and change the prices, limits and payout methods in world.pricing. The
 * checks bound each value, and a write merges the readable ones into the current pricing and notes
 * the time.
 */
import { dollars } from '../../src/lib/records/money';
import { demandPlatformAdmin } from '../access';
import { type Check, flag, list, number, orNull, record, text, whole } from '../checks';
import { route } from '../router';
import { inWorld } from '../world';

/**
 * Accepts 0 to 1,000,000 and converts the checked number to Dollars.
 */
const amount: Check<ReturnType<typeof dollars>> = (value) => dollars(number(0, 1e6)(value));
const usd = orNull(amount);
const percent = orNull(number(0, 100));
const count = orNull(whole(0, 1e6));

const pricing = {
  storage_free_gb: orNull(number(0, 1e6)),
  chat_video_max_gb: orNull(number(0, 1e3)),
  storage_gb_month_usd: usd,
  viewers_free: count,
  viewer_usd: usd,
  overdraft_usd: usd,
  file_ttl_days: count,
  platform_fee_percent: percent,
  payout_hold_new_days: count,
  payout_hold_trusted_days: count,
  payout_min_usd: usd,
  trusted_min_days: count,
  trusted_min_payers: count,
  dispute_fee_usd: usd,
  ads_cpm_usd: usd,
  ads_owner_share_percent: percent,
  payout_methods: list(
    record({
      key: text(1, 40),
      name: text(1, 80),
      fee_fixed_usd: amount,
      fee_percent: number(0, 100),
      enabled: flag,
      hint: text(0, 300),
    }),
    0,
    20,
  ),
};

/**
 * Empty until the first change, so updated_at is undefined before that.
 */
const changeOf = inWorld((): { at?: number } => ({}));

export const adminPricingRoutes = [
  route('GET', '/admin/pricing', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return { pricing: world.pricing, updated_at: changeOf(world).at };
  }),

  route('PUT', '/admin/pricing', { body: pricing }, ({ world, me, body }) => {
    demandPlatformAdmin(world, me);
    // Null means "leave as it is", while 0 is a real price. A body with viewer_usd null and
    // ads_cpm_usd 3 changes only the second.
    const readable = Object.entries(body).filter(([, value]) => value !== null);
    // The merge is shallow, so payout_methods is replaced as a whole list.
    world.pricing = { ...world.pricing, ...Object.fromEntries(readable) };
    changeOf(world).at = world.now();
    return { pricing: world.pricing, updated_at: world.now() };
  }),
];
