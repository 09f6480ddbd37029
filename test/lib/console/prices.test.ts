/*
 * Merges typed console prices over the prices the server told: with no form the told prices come
 * back unchanged, even null or tiny ones, and typed text replaces only its own fields.
 */
import { dollars } from '@/lib/currency';
import { pricingOf } from '@/ui/console/pricing/form';
import { usualPricing } from '../../../server/world/pricing';

test('saving prices changes only the typed ones; unreadable ones go back as they came', () => {
  const { payout_methods: methods, ...prices } = usualPricing();
  const told = { ...prices, viewer_usd: null, ads_cpm_usd: dollars(0.00000000001) };
  expect(pricingOf(null, told)).toEqual({ ...told, payout_methods: [] });

  const [bank, ...others] = methods;
  // '1,5' is read as 1.5, while '' and 'none' both become 0.
  const typed = {
    numbers: { payout_min_usd: '' },
    methods: { bank: { percent: '1,5', fixed: 'none' } },
  };
  expect(pricingOf(typed, { ...told, payout_methods: methods })).toEqual({
    ...told,
    payout_min_usd: 0,
    payout_methods: [{ ...bank, fee_percent: 1.5, fee_fixed_usd: 0 }, ...others],
  });
});
