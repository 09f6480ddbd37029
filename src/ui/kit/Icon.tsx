import { View } from 'react-native';
import { Svg } from 'react-native-svg';
import { isRTL } from '@/i18n';
import { type Drawing, drawings } from './icons';

export type IconName = keyof typeof drawings;

/** These point along the text, so they turn with it. */
const TURNS: ReadonlySet<IconName> = new Set<IconName>([
  'back',
  'arrowBack',
  'next',
  'arrowEnd',
  'reply',
  'forward',
]);

export interface IconProps {
  name: IconName;
  size?: number;
  color?: string;
  /** Of the lines, on the grid of 24. */
  width?: number;
}

/** A pictogram. It says nothing to screen readers: the control around it has the name. */
export function Icon({ name, size = 22, color = '#000', width = 1.8 }: IconProps) {
  const drawing: Drawing = drawings[name];
  const paint = {
    stroke: color,
    strokeWidth: drawing.strokeWidth ?? width,
    fill: drawing.isFilled ? color : 'none',
  };
  return (
    <View
      aria-hidden
      style={[
        { width: size, height: size, flexShrink: 0 },
        !isRTL && TURNS.has(name) && { transform: [{ scaleX: -1 }] },
      ]}
    >
      {drawing.icon ? (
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
      )}
    </View>
  );
}
