import type { Theme } from '../theme';

/** The colour under a veil of black. */
export function shaded(colour: string, part: number): string {
  const parts = /^#(..)(..)(..)$/.exec(colour)?.slice(1);
  if (!parts) return colour;
  return `#${parts
    .map((one) => Math.round(parseInt(one, 16) * (1 - part)))
    .map((one) => one.toString(16).padStart(2, '0'))
    .join('')}`;
}

/** The dark theme's own colours are too bright to carry white letters. */
export const underWhite = ({ dark }: Theme, colour: string, part = 0.36): string =>
  dark ? shaded(colour, part) : colour;
