import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { TimelineRow } from './timeline-rows';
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
}
