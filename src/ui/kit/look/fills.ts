import { legible } from './legible';
import type { Theme } from './theme';

/** The colour, dark enough to carry white words. The dark theme's own colours are too bright for them. */
export const underWhite = ({ accentInk }: Theme, colour: string): string =>
  legible(colour, accentInk);

/** Of an empty field, and under a switch that is off: on a card nothing else shows them, and dark lines are too faint. */
export const fieldEdge = ({ dark, line, surface }: Theme): string =>
  dark ? legible(line, surface, 1.8) : line;
