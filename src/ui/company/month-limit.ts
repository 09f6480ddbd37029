import { type Dollars, usdIn } from '@/lib/currency';

const MOST = 100_000;

/** The limit that a text asks for; null when it is none, or the one that holds already. */
export function readMonthLimit(text: string, current: Dollars): Dollars | null {
  const limit = usdIn(text);
  return limit === null || limit > MOST || limit === current ? null : limit;
}
