import type { RefObject } from 'react';
import type { View } from 'react-native';

/** The width before the next paint, for layout effects; 0 where it can't be known yet. */
export const widthNow = ({ current }: RefObject<View | null>): number =>
  (current as Partial<Pick<Element, 'getBoundingClientRect'>> | null)?.getBoundingClientRect?.()
    .width ?? 0;
