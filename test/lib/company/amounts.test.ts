/*
 * Checks how a typed monthly limit is read and how many views a budget buys.
 */
import { dollars } from '@/lib/currency';
import { viewsFor } from '@/ui/ads/views';
import { readMonthLimit } from '@/ui/company/month-limit';

// A comma before three digits groups thousands, otherwise it marks decimals.
test.each([
  ['12,5', 12.5],
  [' 0 ', 0],
  ['100000', 100_000],
  ['100000.01', null],
  ['1,000', 1000],
  ['1.000', null],
  ['', null],
  ['1.2.3', null],
  ['20.0', null], // unchanged
])('a monthly limit of "%s" is %s', (text, limit) => {
  expect(readMonthLimit(text, dollars(20))).toBe(limit);
});

// 10 dollars at 3 per thousand give 3333.3, cut to whole views; a price of 0 gives none instead of
// infinity.
test.each([
  [10, 2, 5000],
  [10, 0.005, 2_000_000],
  [10, 3, 3333],
  [0, 2, 0],
  [10, 0, 0],
])('%d dollars at %d per thousand pay for %d views', (budget, price, views) => {
  expect(viewsFor(dollars(budget), dollars(price))).toBe(views);
});
