import { useEffectEvent, useLayoutEffect, useRef } from 'react';
import { Platform, type Text, useWindowDimensions } from 'react-native';
import { Txt } from '../kit';
import { useInterfaceScale } from '../kit/look/theme';

const SIZE = 11.5;
/** How far phones shrink a title that is too long. */
const SMALLEST = 0.85;
/** The part of the window's width that a letter may be high: with it the longest title fits at the largest text size. */
const LARGEST = 1 / 25;
/** Between a title and the round ends of the highlight behind it, on both sides together. */
const AIR = 10;

export interface TabTitleProps {
  color: string;
  children: string;
  /** How far the titles are shrunk in the page, where all have one size. */
  shrink: number;
  /** Told how far this one would have to be shrunk. */
  onMeasure: (needed: number) => void;
}

/** One line, which shrinks a little before it is cut. */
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
      onLayout={measure} // beneath another screen nothing has a width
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
