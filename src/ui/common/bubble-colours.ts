import { avatarColour, legible, veiled } from '../kit';
import type { Theme } from '../kit/look/theme';

/** What a bubble is painted with. Private messages look the same whoever wrote them. */
export interface BubbleColours {
  background: string;
  ink: string;
  /** Time and other small print. */
  quiet: string;
  link: string;
  /** The sign that it has been sent. */
  tick: string;
}

/** How much of the accent colour lies over a message that mentions the user. */
const MENTION = { light: 0.09, dark: 0.16 };

export function bubbleColours(
  theme: Theme,
  mine: boolean,
  isPrivate: boolean,
  mentionsMe = false,
): BubbleColours {
  const plain = isPrivate ? theme.accentSoft : mine ? theme.mine : theme.theirs;
  const background = mentionsMe
    ? veiled(plain, theme.accent, theme.dark ? MENTION.dark : MENTION.light)
    : plain;
  return {
    background,
    ink: mine && !isPrivate ? theme.mineInk : theme.ink,
    quiet: mine ? (isPrivate ? theme.ink : theme.mineInk) : legible(theme.ink3, background),
    link: legible(mine ? theme.mineLink : theme.accent, background),
    tick: legible(theme.check, background, 3),
  };
}

/** A name has the colour of its picture, as far as that can be read. */
export const nameColour = (senderId: string, background: string): string =>
  legible(avatarColour(senderId), background);
