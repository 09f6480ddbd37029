import { legible } from './legible';
import type { Theme } from './theme';

/** The colour, dark enough to carry white words. The dark theme's own colours are too bright for them. */
export const underWhite = ({ accentInk }: Theme, colour: string): string =>
  legible(colour, accentInk);

/** Of an empty field: on a card nothing else shows it, and dark lines are too faint. */
export const fieldEdge = ({ dark, line, surface }: Theme): string =>
  dark ? legible(line, surface, 1.8) : line;

/** A card about which nothing is left to do. Its words are still to be read: they don't fade, and stay in their place. */
export const settledCard = ({ bg, line }: Theme) => ({
  backgroundColor: bg,
  borderWidth: 1,
  borderColor: line,
  padding: 13,
});
