import { formatNumber } from '@/i18n';

/** Such as "1.5K", with at most one decimal. */
export function compactNumber(n: number): string {
  const digits = (tenths: number) => formatNumber(tenths / 10, { useGrouping: false });
  if (n >= 1_000_000) return `${digits(Math.round(n / 100_000))}M`;
  return n >= 1000 ? `${digits(Math.round(n / 100))}K` : formatNumber(n);
}
