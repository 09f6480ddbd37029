/** The bar of quick reactions: what it offers, and where it stands above a message. */
import { getOfficialEmoji, reactionKey } from '@/lib/emoji';
import type { WindowRect } from '../../message/bubble-props';
import { MORE_REACTIONS, QUICK_REACTIONS } from './reactions';

const IN_A_ROW = 7;

/** The reactions of the first row, and whether there are more behind it. */
export const firstReactions = (reactions: readonly string[], limited: boolean) => ({
  keys: reactions.slice(0, IN_A_ROW),
  hasMore: !limited || reactions.length > IN_A_ROW,
});

export const officialReactions = (): string[] =>
  getOfficialEmoji().map(({ id }) => reactionKey(id));

let every: readonly string[] | undefined;
/** All reactions available in a chat without limits. */
export const everyReaction = (): readonly string[] =>
  (every ??= [...new Set([...QUICK_REACTIONS, ...MORE_REACTIONS, ...officialReactions()])]);

const EDGE = 8;
const WIDEST = 344;
const SLOT = 42;
const CLOSED_HEIGHT = 48;
/** Rows in sight below the first one: half of the last shows that there are more. */
const MORE_ROWS = 2.5;

interface BarSpace {
  /** The bubble's position on the screen. */
  anchor: WindowRect;
  screenWidth: number;
  safeTop: number;
  /** Buttons in the first row. */
  slots: number;
  /** Number of reactions shown below the first row. */
  behind: number;
}

/** `left` is the distance from the physical left edge, also in right-to-left layouts. */
export function placeQuickBar({ anchor, screenWidth, safeTop, slots, behind }: BarSpace) {
  const width = Math.min(screenWidth - 2 * EDGE, WIDEST, slots * SLOT + 8);
  const rows = Math.ceil(behind / Math.floor((width - 16) / SLOT));
  const height = CLOSED_HEIGHT + Math.min(rows, MORE_ROWS) * SLOT;
  const centred = anchor.x + (anchor.width - width) / 2;
  return {
    width,
    height,
    left: Math.max(EDGE, Math.min(screenWidth - width - EDGE, centred)),
    top: Math.max(safeTop + 6, anchor.y - height - 6),
    glyph: Math.min(32, Math.max(16, width / slots - 6)),
  };
}
