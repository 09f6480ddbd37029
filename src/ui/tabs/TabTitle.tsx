import { useLayoutEffect, useRef, useState } from 'react';
import { Platform, type Text, useWindowDimensions } from 'react-native';
import { Txt } from '../kit';
import { useInterfaceScale } from '../theme';

const SIZE = 11.5;
const SMALLEST = 0.85;
/** The part of the window's width that a letter may be high: with it the longest title fits at the largest text size. */
const LARGEST = 1 / 25;

/** One line, which shrinks a little before it is cut. */
export function TabTitle({ color, children }: { color: string; children: string }) {
  const text = useRef<Text>(null);
  const [fit, setFit] = useState(1);
  const scale = useInterfaceScale();
  const { width } = useWindowDimensions();
  const size = Math.min(SIZE, (width * LARGEST) / scale);

  useLayoutEffect(() => {
    if (Platform.OS !== 'web') return; // phones shrink it by themselves
    const line = text.current as unknown as HTMLElement;
    const words = document.createRange();
    words.selectNodeContents(line);
    const room = (line.clientWidth - 4) / words.getBoundingClientRect().width;
    setFit((now) => Math.min(1, Math.max(SMALLEST, now * room)));
  }, [scale, width]);

  return (
    <Txt
      ref={text}
      w="bold"
      size={size * fit}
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
