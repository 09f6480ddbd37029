import { type RefObject, useEffect, useRef } from 'react';
import type { View } from 'react-native';
import { announce } from '@/platform/announce';
import { rowOfSeq, type TimelineRow } from './timeline-rows';
import { sentenceOf } from './use-spoken-arrivals';
import type { Viewport } from './viewport';

export interface ReadingInput {
  viewport: Viewport;
  rows: readonly TimelineRow[];
}

export interface ReadingByKeys {
  /** For the view around the whole chat. */
  frame: RefObject<View | null>;
  /** For the timeline, in place of the viewport's own. */
  onPresented: Viewport['present'];
  /**
   * Scrolls to a message and moves the keyboard focus there. With `staysPut` the message is only
   * read out, for buttons that are pressed repeatedly. Returns false if it didn't come into view.
   */
  jumpTo: (seq: number, staysPut?: boolean) => Promise<boolean>;
  /** For the button that leads back, or to the latest message. */
  goDown: () => Promise<void>;
  /** Call it after a press that removes the pressed element. */
  readOn: () => void;
}

/** Has a screen reader say the message with this number. */
export function useReadOut(rows: readonly TimelineRow[]): (seq: number) => void {
  const latest = useRef(rows);
  useEffect(() => {
    latest.current = rows;
  }, [rows]);
  return (seq) => {
    const row = latest.current[rowOfSeq(latest.current, seq)];
    if (row?.type === 'msg') announce(sentenceOf(row));
  };
}
