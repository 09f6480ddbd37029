/** Reads typed numbers: a comma marks decimals in one country and thousands in another. */
import { lang } from './language';
import { toLatinDigits } from './text';

/** An amount of dollars has two decimals at most; prices and shares may have more. */
export type NumberKind = 'dollars' | 'exact';

const BY_COMMAS = /^[1-9]\d*(,\d{3})+(\.\d*)?$/;
/** Needs two marks: a single point before three digits may be a decimal point. */
const BY_POINTS = /^[1-9]\d*(\.\d{3})+(,\d*|\.\d{3})$/;
const EITHER = /^[1-9]\d*,\d{3}$/;

function withoutGroups(number: string): string {
  if (BY_COMMAS.test(number)) return number.replaceAll(',', '');
  return BY_POINTS.test(number) ? number.replaceAll('.', '').replace(',', '.') : number;
}

/**
 * The text that a field keeps while a number is typed. Arabic keyboards have their own decimal
 * mark; in dollars it counts as a comma, since before three digits it can only group thousands.
 */
export function typedNumber(text: string, kind: NumberKind): string {
  const isDollars = kind === 'dollars';
  const isGrouped = text.includes('\u066c'); // then U+066B can only mark decimals
  const typed = toLatinDigits(text)
    .replace(/\u066b/g, isDollars && !isGrouped ? ',' : '.')
    .replace(/[\u066c\u060c]/g, ',');
  if (!isDollars) return typed;
  return withoutGroups(typed.replace(/[^\d.,]/g, ''));
}

/** Signs and blanks that come along when a price or a share is pasted. */
const AROUND = /US\$|[\s\p{Cf}$%]/gu;

/** The number with only a decimal point; null if it is ambiguous or no valid dollar amount. */
export function plainNumber(text: string, kind: NumberKind): string | null {
  const typed = typedNumber(text, kind).replace(AROUND, '');
  if (kind === 'exact' && EITHER.test(typed)) return null;
  const plain = withoutGroups(typed).replace(',', '.');
  if (kind === 'exact') return plain;
  const isAmount = /^\d*\.?\d{0,2}$/.test(plain);
  return isAmount ? plain : null;
}

/** A number as the user would type it in this language: 9.5, not 9.50, and never ambiguous. */
export function numberToType(value: number): string {
  const plain = value.toFixed(10).replace(/\.?0+$/, ''); // nobody types 1e-7
  if (lang !== 'fr' && lang !== 'es') return plain;
  const typed = plain.replace('.', ',');
  return EITHER.test(typed) ? `${typed}0` : typed;
}
