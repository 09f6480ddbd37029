import type { Theme } from '../theme';
import { legible } from './legible';

/** The colour, dark enough to carry white words. The dark theme's own colours are too bright for them. */
export const underWhite = ({ accentInk }: Theme, colour: string): string =>
  legible(colour, accentInk);
