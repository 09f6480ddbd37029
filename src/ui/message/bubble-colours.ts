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
