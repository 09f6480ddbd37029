import { formatNumber, lang } from '@/i18n';
import { isolateLtr } from '@/i18n/text';

interface UsdOptions {
  /** What the amount is given in, when it isn't dollars. */
  unit?: 'cents';
  /** Writes a plus sign before gains. */
  showPositive?: boolean;
  /** Digits after the decimal point. */
  precision?: number;
}

/** An amount of US dollars. Put together here, because not every phone's formatter knows signs and short symbols. */
export function formatUsd(
  amount: number,
  { unit, showPositive = false, precision = 2 }: UsdOptions = {},
): string {
  const dollars = unit === 'cents' ? amount / 100 : amount;
  const digits = formatNumber(Math.abs(dollars), {
    minimumFractionDigits: precision,
    maximumFractionDigits: precision,
  });
  const isZero = !/[1-9]/.test(digits); // as shown: -0.001 is no debt
  const sign = isZero ? '' : dollars < 0 ? '-' : showPositive ? '+' : '';
  if (lang === 'en') return `${sign}$${digits}`;
  const text = `${sign}${digits}\u00a0${lang === 'es' ? 'US$' : '$'}`;
  return lang === 'ar' ? isolateLtr(text) : text;
}
