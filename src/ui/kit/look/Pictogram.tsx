import { Svg } from 'react-native-svg';
import { isRTL } from '@/i18n';
import { type Drawing, drawings } from './icons';

export type IconName = keyof typeof drawings;

/** These point along the text, so they are mirrored for left-to-right languages. */
const TURNS: ReadonlySet<IconName> = new Set<IconName>([
  'back',
  'arrowBack',
  'next',
  'arrowEnd',
  'reply',
  'forward',
]);

/** All icons are drawn for right to left, except `send`. */
export const isTurned = (name: IconName): boolean => (isRTL ? name === 'send' : TURNS.has(name));

export interface IconProps {
  name: IconName;
  size?: number;
  color?: string;
  /** The width of the lines, on the grid of 24. */
  width?: number;
}

/** The lines of an icon. */
export function Pictogram({ name, size, color, width }: Required<IconProps>) {
  const drawing: Drawing = drawings[name];
  const paint = {
    stroke: color,
    strokeWidth: drawing.strokeWidth ?? width,
    fill: drawing.isFilled ? color : 'none',
  };
  return drawing.icon ? (
    <drawing.icon size={size} {...paint} color={color} />
  ) : (
    <Svg
      width={size}
      height={size}
      viewBox="0 0 24 24"
      strokeLinecap="round"
      strokeLinejoin="round"
      {...paint}
    >
      {drawing.shapes?.(color)}
    </Svg>
  );
}
