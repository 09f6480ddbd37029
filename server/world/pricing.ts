/*
 * Supplies the starting prices and the texts of the payout methods. `usualPricing` builds a new
 * object on each call, so changing the prices of one world leaves the others alone. `payoutText`
 * finds translations by the exact English text, so rewording a name or hint in `usualPricing`
 * needs the same change in `TRANSLATED`; an unknown text or language returns the text unchanged.
 */
import type { PlatformPricingRecord } from '../../src/lib/records';
import { dollars } from '../../src/lib/records/money';

/** The prices until staff change them. */
export const usualPricing = (): PlatformPricingRecord => ({
  storage_free_gb: 10,
  chat_video_max_gb: 3,
  storage_gb_month_usd: dollars(0.1),
  viewers_free: 100,
  viewer_usd: dollars(0.1),
  overdraft_usd: dollars(1),
  file_ttl_days: 90,
  platform_fee_percent: 10,
  payout_hold_new_days: 14,
  payout_hold_trusted_days: 3,
  payout_min_usd: dollars(20),
  trusted_min_days: 60,
  trusted_min_payers: 20,
  dispute_fee_usd: dollars(15),
  ads_cpm_usd: dollars(2),
  ads_owner_share_percent: 50,
  payout_methods: [
    method('bank', 'Bank transfer', 3, 0),
    method('usdt', 'USDT', 1, 1),
    method('spaceremit', 'SpaceRemit', 0, 2),
    method('cash', 'Cash pickup', 0, 0, 'Name, city and phone number'),
  ],
});

/** The usual payout methods in other languages. */
const TRANSLATED: Record<string, Record<string, string>> = {
  'Bank transfer': { ar: 'تحويل بنكي', fr: 'Virement bancaire', es: 'Transferencia bancaria' },
  'Cash pickup': { ar: 'استلام نقدي', fr: 'Retrait en espèces', es: 'Recogida en efectivo' },
  'Name, city and phone number': {
    ar: 'الاسم والمدينة ورقم الهاتف',
    fr: 'Nom, ville et numéro de téléphone',
    es: 'Nombre, ciudad y número de teléfono',
  },
};

/** A text of a payout method for a reader; what staff have written stays as it is. */
export const payoutText = (text: string, lang: unknown): string =>
  TRANSLATED[text]?.[String(lang)] ?? text;

/**
 * Builds an enabled payout method with a fixed fee in dollars and a percentage: 3 and 0 mean a
 * flat fee of 3 dollars. As a `const` it exists only once this module has loaded, so
 * `usualPricing` can't be called before then.
 */
const method = (key: string, name: string, fixed: number, percent: number, hint = '') => ({
  key,
  name,
  fee_fixed_usd: dollars(fixed),
  fee_percent: percent,
  enabled: true,
  hint,
});
