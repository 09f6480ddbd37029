import { lang } from '@/i18n';
import { type NumberLook, signAndDigits } from '@/i18n/format';
import { isolateLtr } from '@/i18n/text';
import { numberToType, plainNumber } from '@/i18n/typed-number';
import { type Cents, type Dollars, dollars, type Micros, toDollars } from './records/money';

export * from './records/money';

const PER_DOLLAR = { dollars: 1, cents: 100, micros: 1_000_000 };

/** An amount in US dollars. Not left to Intl, because some phones don't know the short symbols. */
export function formatUsd(amount: Dollars, look?: NumberLook & { unit?: 'dollars' }): string;
export function formatUsd(amount: Cents, look: NumberLook & { unit: 'cents' }): string;
export function formatUsd(amount: Micros, look: NumberLook & { unit: 'micros' }): string;
export function formatUsd(
  amount: number,
  { unit = 'dollars', ...look }: NumberLook & { unit?: keyof typeof PER_DOLLAR } = {},
): string {
  const [sign, digits] = signAndDigits(amount / PER_DOLLAR[unit], { precision: 2, ...look });
  if (lang === 'en') return `${sign}$${digits}`;
  const text = `${sign}${digits}\u00a0${lang === 'es' ? 'US$' : '$'}`;
  return lang === 'ar' ? isolateLtr(text) : text;
}

export const formatCents = (amount: Cents): string => formatUsd(amount, { unit: 'cents' });

/** Decimals to show: with two, an amount below a cent would read as zero. */
export const precisionOf = (amount: Dollars): number =>
  amount !== 0 && Math.abs(amount) < 0.01 ? 4 : 2;

/** The amount typed into a dollar field; null if it is no number, or ambiguous. */
export function usdIn(text: string): Dollars | null {
  const plain = plainNumber(text, 'dollars');
  return plain === null || plain === '' || Number.isNaN(Number(plain))
    ? null
    : dollars(Number(plain));
}

export const readUsd = (text: string): Dollars => usdIn(text) ?? dollars(0);

export const usdToType = (amount: Cents): string => numberToType(toDollars(amount));
