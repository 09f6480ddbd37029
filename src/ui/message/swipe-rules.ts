import { createContext, type ReactNode } from 'react';
import type { StyleProp, ViewProps, ViewStyle } from 'react-native';
import { isRTL } from '@/i18n';

/** A finger's x grows to the right in every language; a reply is pulled in the direction of reading. */
export const READING = isRTL ? -1 : 1;
export const SWIPE_START = 16;
export const STRAY = 6;
export const FARTHEST = 90;
/** Further than this, letting go replies. */
export const REPLIES = 62;
export const HOLD_MS = 450;

/** The reply hint shows between these two, as it grows to its size. */
export const HINT_FROM = 10;
export const HINT_TO = REPLIES;
export const HINT_LEAST_SIZE = 0.98;

/** Told when a message begins and ends to be pulled: the list around it stands still meanwhile. */
export const PullContext = createContext<((isPulled: boolean) => void) | undefined>(undefined);

export interface SwipeAndHoldProps extends ViewProps {
  /** Of the message shown; a gesture that began on another one does nothing. */
  id: string;
  canSwipe: boolean;
  canHold: boolean;
  /** It has become a swipe: no longer a tap. */
  onSwipeStart: () => void;
  onReply: (id: string) => void;
  /** `y` is where in the window it was held. */
  onHold: (id: string, y: number) => void;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}
