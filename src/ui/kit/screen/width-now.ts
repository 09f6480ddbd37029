import type { RefObject } from 'react';
import type { View } from 'react-native';

/** The width of what is about to be painted; 0 where that can't be known yet. For layout effects. */
export const widthNow = ({ current }: RefObject<View | null>): number =>
  (current as Partial<Pick<Element, 'getBoundingClientRect'>> | null)?.getBoundingClientRect?.()
    .width ?? 0;
