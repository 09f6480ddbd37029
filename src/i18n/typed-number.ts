/** Numbers as people type them: in one country a comma stands before the decimals, in another one between thousands. */
import { toLatinDigits } from './text';

/** An amount of dollars has two decimals at most; prices and shares may have more. */
export type NumberKind = 'dollars' | 'exact';

const GROUPED = /^[1-9]\d*(,\d{3})+(\.\d*)?$/;
const EITHER = /^[1-9]\d*,\d{3}$/;

/**
 * What a field keeps of it, while it is being typed. Keyboards with other digits have marks of their own: the one before
 * decimals says what it is, but where there can't be three of them it groups like any other.
 */
export function typedNumber(text: string, kind: NumberKind): string {
  const isDollars = kind === 'dollars';
  const typed = toLatinDigits(text)
    .replace(/\u066b/g, isDollars ? ',' : '.')
    .replace(/[\u066c\u060c]/g, ',');
  if (!isDollars) return typed;
  const amount = typed.replace(/[^\d.,]/g, '');
  return GROUPED.test(amount) ? amount.replaceAll(',', '') : amount;
}

/** The number as anybody reads it: with a point before its decimals and no other mark. Null when it may mean two things. */
export function plainNumber(text: string, kind: NumberKind): string | null {
  const typed = typedNumber(text, kind).replace(/\s/g, '');
  if (kind === 'exact' && EITHER.test(typed)) return null;
  const plain = GROUPED.test(typed) ? typed.replaceAll(',', '') : typed.replace(',', '.');
  return kind === 'dollars' && /\.\d{3,}$/.test(plain) ? null : plain;
}
