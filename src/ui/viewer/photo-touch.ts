import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import type { PhotoHand } from './photo-hand';

export interface PhotoTouchProps {
  hand: PhotoHand;
  /** Whether it is the page in front. */
  isActive: boolean;
  /** Without a photo there is nothing to zoom, but the page can still be dragged away. */
  hasPhoto: boolean;
  /** The photo is enlarged, or two fingers are on it. */
  isHeld: boolean;
  onTap: () => void;
  style: StyleProp<ViewStyle>;
  children: ReactNode;
}
