import { type Dollars, usdIn } from '@/lib/currency';

const MOST = 100_000;

/** The limit that was typed. Null if it is invalid or unchanged. */
export function readMonthLimit(text: string, current: Dollars): Dollars | null {
  const limit = usdIn(text);
  return limit === null || limit > MOST || limit === current ? null : limit;
}
