import { avatarColour, legible, veiled } from '../kit';
import type { Theme } from '../kit/look/theme';

/** A bubble's colours. Private messages look the same whoever wrote them. */
export interface BubbleColours {
  background: string;
  ink: string;
  /** Time and other small print. */
  quiet: string;
  link: string;
  /** The mark of a sent message. */
  tick: string;
}

/** How strongly the accent colour tints a message that mentions the user. */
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

/** A sender's name has the colour of their picture, adjusted to be legible. */
export const nameColour = (senderId: string, background: string): string =>
  legible(avatarColour(senderId), background);
