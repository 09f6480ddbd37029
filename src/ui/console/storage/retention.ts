import { toLatinDigits } from '@/i18n/text';

const LONGEST = 100_000_000;

/** The number of days; null means no end, undefined an invalid text. */
export function readRetention(text: string): number | null | undefined {
  const typed = toLatinDigits(text).trim();
  if (typed === '') return null;
  const days = /^\d+$/.test(typed) ? Number(typed) : 0;
  return days >= 1 && days <= LONGEST ? days : undefined;
}
