/** "1.5K": with one decimal, which is left out where it is none. */
export function compactNumber(n: number): string {
  if (n >= 1_000_000) return `${Math.round(n / 100_000) / 10}M`;
  return n >= 1000 ? `${Math.round(n / 100) / 10}K` : String(n);
}
