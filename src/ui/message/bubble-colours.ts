import { avatarColour } from '../kit';
import type { Theme } from '../theme';

/** What a bubble is painted with. Private messages look the same whoever wrote them. */
export interface BubbleColours {
  background: string;
  ink: string;
  /** Time and other small print. */
  quiet: string;
  link: string;
}

export const bubbleColours = (theme: Theme, mine: boolean, isPrivate: boolean): BubbleColours => ({
  background: isPrivate ? theme.accentSoft : mine ? theme.mine : theme.theirs,
  ink: mine && !isPrivate ? theme.mineInk : theme.ink,
  quiet: mine ? (isPrivate ? theme.ink : theme.mineInk) : theme.ink3,
  link: mine ? theme.mineLink : theme.accent,
});

/** How far the colours of names are mixed with white where the bubbles are dark. */
const PALER = 0.4;

/** A name has the colour of its picture, pale enough to be read in the dark. */
export function nameColour({ dark }: Theme, senderId: string): string {
  const colour = avatarColour(senderId);
  if (!dark) return colour;
  return colour.replace(/[0-9A-F]{2}/gi, (part) => {
    const value = parseInt(part, 16);
    return Math.round(value + (255 - value) * PALER)
      .toString(16)
      .padStart(2, '0');
  });
}
