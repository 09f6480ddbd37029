import type { ReactElement } from 'react';
import { rowOfSeq, type TimelineRow } from './timeline-rows';

/** Where the content of a new layer comes from: 1 from below, -1 from above, 0 without moving. */
export type Direction = -1 | 0 | 1;

export interface TimelineSettings {
  rows: readonly TimelineRow[];
  /** Opens with this row at the top; otherwise at the start, or at the last row with `fromEnd`. */
  start: number | undefined;
  fromEnd: boolean;
  /** Scrolls to rows that are added at the end, while the end is in view. */
  follows: boolean;
  /** The rows are the chat's whole history. */
  isWhole: boolean;
  older: () => void;
  newer: () => void;
  header?: ReactElement;
  empty?: ReactElement;
}

/** What one layer of the timeline shows. */
export interface TimelineModel {
  /** A new key makes a new layer, which replaces the visible one when it is ready. */
  key: string;
  /** Changes with what the user is allowed to see. The visible layer is then removed at once. */
  access: string;
  slide: Direction;
  props: TimelineSettings;
}

export interface TimelineState {
  incoming: TimelineModel | undefined;
  shown: TimelineModel | undefined;
}

export function updateTimeline(
  { shown }: TimelineState,
  incoming: TimelineModel | undefined,
  access = incoming?.access,
): TimelineState {
  const allowed = shown?.access === access ? shown : undefined;
  return { incoming, shown: incoming && incoming.key === allowed?.key ? incoming : allowed };
}

/** The layer with this key is ready. */
export function showTimeline(state: TimelineState, key: string): TimelineState {
  const { incoming, shown } = state;
  return incoming?.key === key && shown?.key !== key ? { incoming, shown: incoming } : state;
}

export interface Placement {
  rows: readonly TimelineRow[];
  /** The message that the window was opened at; null for its end. */
  anchor: number | null;
  atUnread: boolean;
}

/** The row to open at; undefined for the end, and for a message that isn't shown. */
export function startingRow({ rows, anchor, atUnread }: Placement): number | undefined {
  if (anchor === null) return undefined;
  const divider = atUnread ? rows.findIndex(({ type }) => type === 'unread') : -1;
  const index = divider >= 0 ? divider : rowOfSeq(rows, anchor);
  if (index >= 0) return index;
  // All unread messages are deleted or hidden.
  return atUnread && rows.length > 0 ? rows.length - 1 : undefined;
}
