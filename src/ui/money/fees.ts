/*
 * Works out a payout method's fee, in cents, and words it for display.
 */
import { t } from '@/i18n';
import { percentage } from '@/i18n/format';
import { type Cents, cents, formatCents } from '@/lib/currency';
import type { PayoutMethodRecord } from '@/lib/records';

/** The fee for a transfer, at most the amount itself. */
export const feeOf = (amount: Cents, method: PayoutMethodRecord): Cents =>
  cents(Math.min(amount, method.fee_fixed + Math.round((amount * method.fee_percent) / 100)));

/** "Fee $1.00 + 2%". */
export function feeText({ fee_fixed: fixed, fee_percent: percent }: PayoutMethodRecord): string {
  // A zero part becomes false and is dropped: 0 and 2 leave just the percentage, 0 and 0 an empty
  // string, hence the no-fee text.
  const parts = [fixed !== 0 && formatCents(fixed), percent !== 0 && percentage(percent)];
  const arg1 = parts.filter(Boolean).join(' + ');
  return arg1 === '' ? t('earnings.noFeeEarnings') : t('earnings.feeEarnings', { arg1 });
}
