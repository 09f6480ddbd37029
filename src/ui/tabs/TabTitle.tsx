import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { Platform, type Text, useWindowDimensions } from 'react-native';
import { Txt } from '../kit';
import { useInterfaceScale } from '../kit/look/theme';

const SIZE = 11.5;
/** The smallest factor by which phones shrink a long title. */
const SMALLEST = 0.85;
/** Largest letter height, as a part of the window's width: the longest title then fits. */
const LARGEST = 1 / 25;
/** Space between a title and the round ends of its highlight, both sides together. */
const AIR = 10;

export interface TabTitleProps {
  color: string;
  children: string;
  /** The factor by which all titles shrink in a browser, where they have the same size. */
  shrink: number;
  /** Called with the factor that this title needs. */
  onMeasure: (needed: number) => void;
}

/** A single line that shrinks slightly before it is cut off. */
export function TabTitle({ color, children, shrink, onMeasure }: TabTitleProps) {
  const text = useRef<Text>(null);
  const scale = useInterfaceScale();
  const { width } = useWindowDimensions();
  const size = Math.min(SIZE, (width * LARGEST) / scale);

  const measure = () => {
    if (Platform.OS !== 'web') return; // phones shrink it by themselves
    const line = text.current as unknown as HTMLElement;
    const words = document.createRange();
    words.selectNodeContents(line);
    const whole = words.getBoundingClientRect().width / shrink;
    if (whole > 0) onMeasure((line.clientWidth - AIR) / whole);
  };
  const measureNow = useEffectEvent(measure);
  useLayoutEffect(() => measureNow(), [scale, shrink, width]);

  return (
    <Txt
      ref={text}
      onLayout={measure} // on a covered screen, widths are 0
      w="bold"
      size={size * shrink}
      center
      numberOfLines={1}
      adjustsFontSizeToFit
      minimumFontScale={SMALLEST}
      color={color}
    >
      {children}
    </Txt>
  );
}
