/** Position and visible height of a message's menu, in points of the window. */
import type { EdgeInsets } from 'react-native-safe-area-context';

export interface Bounds {
  top: number;
  height: number;
}

/** Between the menu and the message, and the least distance to the top. */
const GAP = 8;
const BELOW = 16;
const BESIDE = 12;
/** Room for two actions and a half: with less, the menu may cover the message. */
const USEFUL = 100;

export interface MenuSpace {
  width: number;
  height: number;
  insets: EdgeInsets;
  /** Where the message was pressed. */
  anchorY: number;
  reactionHeight: number;
  reactionGap: number;
  /** Height of the reactions and the panel together; 0 until it is measured. */
  measuredHeight: number;
  messageBounds?: Bounds;
}

export interface MenuPlacement {
  top: number;
  /** What is left for the panel below the reactions. */
  maxPanelHeight: number;
  maxWidth: number;
}

/** Places the menu above or below the message, or near the press if there is no room. */
export function fitMessageMenu(space: MenuSpace): MenuPlacement {
  const { width, height, insets, anchorY, reactionHeight, messageBounds: message } = space;
  const minTop = insets.top + GAP;
  const maxBottom = Math.max(minTop, height - insets.bottom - BELOW);
  const room = maxBottom - minTop;
  const need = Math.min(space.measuredHeight || room, room);
  const head = reactionHeight + space.reactionGap;
  const maxWidth = Math.max(0, width - insets.left - insets.right - 2 * BESIDE);

  if (message && message.height > 0) {
    const belowTop = Math.max(minTop, message.top + message.height + GAP);
    const aboveBottom = Math.min(maxBottom, message.top - GAP);
    const below = Math.max(0, maxBottom - belowTop);
    const above = Math.max(0, aboveBottom - minTop);
    if (Math.max(below, above) >= head + USEFUL) {
      const isBelow = below >= need || (above < need && below >= above);
      return isBelow
        ? { top: belowTop, maxPanelHeight: below - head, maxWidth }
        : { top: aboveBottom - Math.min(need, above), maxPanelHeight: above - head, maxWidth };
    }
  }
  const atPress = Math.min(anchorY - reactionHeight - 26, maxBottom - need);
  return { top: Math.max(minTop, atPress), maxPanelHeight: Math.max(0, room - head), maxWidth };
}

export const messageActionWidth = (width: number, maxWidth: number): number =>
  Math.min(Math.round(width * 0.58), 280, maxWidth);

/** At least this much of the last row shows. */
const GLIMPSE = 20;

/** Cuts off a long list in the middle of a row, to show that it goes on. */
export function messageActionPreviewHeight(
  maxHeight: number,
  rows: readonly (Bounds | undefined)[],
): number {
  const last = rows.findLast((row, index) => index > 0 && row && row.top + GLIMPSE <= maxHeight);
  return last ? Math.min(maxHeight, last.top + last.height / 2) : maxHeight;
}
