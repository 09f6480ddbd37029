import { type Dollars, dollars } from '@/lib/currency';

const MOST = 100_000;

/** The limit that a text asks for; null when it is none, or the one that holds already. */
export function readMonthLimit(text: string, current: Dollars): Dollars | null {
  const typed = text.trim().replace(',', '.');
  const limit = Number(typed);
  const isLimit = typed !== '' && limit >= 0 && limit <= MOST && limit !== current;
  return isLimit ? dollars(limit) : null;
}
