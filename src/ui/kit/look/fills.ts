import { legible } from './legible';
import type { Theme } from './theme';

/** Darkens a colour until white text on it is legible. The dark theme's colours need it. */
export const underWhite = ({ accentInk }: Theme, colour: string): string =>
  legible(colour, accentInk);

/** The edge of a field: on a card, nothing else shows an empty one. Dark lines are too faint. */
export const fieldEdge = ({ dark, line, surface }: Theme): string =>
  dark ? legible(line, surface, 1.8) : line;

/**
 * A card with nothing left to do. It doesn't fade, so that its text stays legible. The padding
 * makes up for the border.
 */
export const settledCard = ({ bg, line }: Theme) => ({
  backgroundColor: bg,
  borderWidth: 1,
  borderColor: line,
  padding: 13,
});
