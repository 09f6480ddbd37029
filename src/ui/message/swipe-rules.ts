import { createContext, type ReactNode } from 'react';
import type { StyleProp, ViewProps, ViewStyle } from 'react-native';
import { isRTL } from '@/i18n';

/** x grows to the right in every language, but a reply is swiped in reading direction. */
export const READING = isRTL ? -1 : 1;
export const SWIPE_START = 16;
export const STRAY = 6;
export const FARTHEST = 90;
/** Letting go beyond this distance starts a reply. */
export const REPLIES = 62;
export const HOLD_MS = 450;

/** The reply hint shows between these two, as it grows to its size. */
export const HINT_FROM = 10;
export const HINT_TO = REPLIES;
export const HINT_LEAST_SIZE = 0.98;

/** Called when a swipe begins and ends: the list around the message stands still meanwhile. */
export const PullContext = createContext<((isPulled: boolean) => void) | undefined>(undefined);

export interface SwipeAndHoldProps extends ViewProps {
  /** Id of the message shown. A gesture that began on another one is ignored. */
  id: string;
  canSwipe: boolean;
  canHold: boolean;
  /** The touch has become a swipe, and is no longer a tap. */
  onSwipeStart: () => void;
  onReply: (id: string) => void;
  /** `y` is where in the window it was held. */
  onHold: (id: string, y: number) => void;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}
