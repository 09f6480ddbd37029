/** Numbers as people type them: in one country a comma stands before the decimals, in another one between thousands. */
import { lang } from './language';
import { toLatinDigits } from './text';

/** An amount of dollars has two decimals at most; prices and shares may have more. */
export type NumberKind = 'dollars' | 'exact';

const BY_COMMAS = /^[1-9]\d*(,\d{3})+(\.\d*)?$/;
/** A single one before three digits may stand before decimals. */
const BY_POINTS = /^[1-9]\d*(\.\d{3})+(,\d*|\.\d{3})$/;
const EITHER = /^[1-9]\d*,\d{3}$/;

function withoutGroups(number: string): string {
  if (BY_COMMAS.test(number)) return number.replaceAll(',', '');
  return BY_POINTS.test(number) ? number.replaceAll('.', '').replace(',', '.') : number;
}

/**
 * What a field keeps of it, while it is being typed. Keyboards with other digits have marks of their own: the one before
 * decimals says what it is, but where there can't be three of them it groups like any other.
 */
export function typedNumber(text: string, kind: NumberKind): string {
  const isDollars = kind === 'dollars';
  const isGrouped = text.includes('\u066c'); // by the mark that is for it: the other one can only stand before decimals
  const typed = toLatinDigits(text)
    .replace(/\u066b/g, isDollars && !isGrouped ? ',' : '.')
    .replace(/[\u066c\u060c]/g, ',');
  if (!isDollars) return typed;
  return withoutGroups(typed.replace(/[^\d.,]/g, ''));
}

/** What comes along when a price or a share is pasted. */
const AROUND = /US\$|[\s\p{Cf}$%]/gu;

/**
 * The number as anybody reads it: with a point before its decimals and no other mark. Null when it may mean two things,
 * and where an amount of dollars can't be read at all.
 */
export function plainNumber(text: string, kind: NumberKind): string | null {
  const typed = typedNumber(text, kind).replace(AROUND, '');
  if (kind === 'exact' && EITHER.test(typed)) return null;
  const plain = withoutGroups(typed).replace(',', '.');
  if (kind === 'exact') return plain;
  const isAmount = /^\d*\.?\d{0,2}$/.test(plain);
  return isAmount ? plain : null;
}

/** A number as one would type it here: 9.5, not 9.50, and never one that may mean two things. */
export function numberToType(value: number): string {
  const plain = value.toFixed(10).replace(/\.?0+$/, ''); // nobody types 1e-7
  if (lang !== 'fr' && lang !== 'es') return plain;
  const typed = plain.replace('.', ',');
  return EITHER.test(typed) ? `${typed}0` : typed;
}
