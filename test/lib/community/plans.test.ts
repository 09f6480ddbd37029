/*
 * Checks the prices of paid membership on their way from the server's cents to editable text and
 * back to dollars, with the saving and validity derived from them.
 */
import { cents } from '@/lib/currency';
import {
  annualSaving,
  type Plans,
  plansOf,
  planWithoutPrice,
  pricesOf,
} from '@/ui/community/paid/plans';

/**
 * Without a price, `once` is off but still holds '7', as a plan that was switched off may.
 */
const plans = (month: string, year: string, once: string | null = null): Plans => ({
  month: { isOn: true, price: month },
  year: { isOn: true, price: year },
  once: { isOn: once !== null, price: once ?? '7' },
});

// Twelve months at 10 cost 120, so paying 100 saves 16.7, rounded to 17. 119.5 saves too little to
// show.
test.each([
  ['10', '100', 17],
  ['10', '119.5', 0],
  ['10', '120', 0],
  ['', '100', 0],
])('%s a month and %s a year save %d percent', (month, year, saving) => {
  expect(annualSaving(plans(month, year))).toBe(saving);
});

test('prices arrive in cents, but are edited and sent in dollars', () => {
  const known = plansOf({
    enabled: true,
    plans: [
      { kind: 'month', amount: cents(990) },
      { kind: 'once', amount: cents(500) },
    ],
  });
  expect([known.month.price, known.year.price, known.once.price]).toEqual(['9.9', '', '5']);
  // The server sent no yearly plan, so its empty text becomes null, not a price of 0.
  expect(pricesOf(known)).toEqual({ month: 9.9, year: null, once: 5 });
  expect(plansOf(null).month).toEqual({ isOn: true, price: '' });
});

test('planWithoutPrice finds an offered plan without a valid price', () => {
  expect(planWithoutPrice(plans('9.5', '90'))).toBeUndefined();
  expect(planWithoutPrice(plans('9.5', '9.0.0'))).toBe('year');
  expect(planWithoutPrice(plans('9.5', '90', '0'))).toBe('once');
});
