/*
 * Draws the SVG document with native views, in a square of `size`.
 */
import { SvgXml } from 'react-native-svg';
import type { DrawingProps } from './drawing';

export type { DrawingProps };

export const Drawing = ({ xml, size }: DrawingProps) => (
  <SvgXml xml={xml} width={size} height={size} />
);
