import { useRef, useState } from 'react';
import type { GestureResponderEvent, ViewProps, ViewStyle } from 'react-native';

/** In a browser the finger would scroll. */
const OWN = { touchAction: 'none' } as ViewStyle;

/**
 * For a bar along which a finger slides: tells which part of its width, counted from the left edge, the finger has
 * reached. It may leave the bar meanwhile. What lies in the bar must take no touches.
 */
export function useSlide(onSlide: (part: number) => void): [width: number, bar: ViewProps] {
  const [width, setWidth] = useState(0);
  /** Where the bar begins in the window. */
  const left = useRef(0);
  const slide = ({ nativeEvent }: GestureResponderEvent) => {
    if (width <= 0) return;
    onSlide(Math.min(Math.max((nativeEvent.pageX - left.current) / width, 0), 1));
  };
  const bar: ViewProps = {
    onLayout: ({ nativeEvent }) => setWidth(nativeEvent.layout.width),
    onStartShouldSetResponder: () => true,
    onMoveShouldSetResponder: () => true,
    onResponderTerminationRequest: () => false,
    onResponderGrant: (event) => {
      left.current = event.nativeEvent.pageX - event.nativeEvent.locationX;
      slide(event);
    },
    onResponderMove: slide,
    style: OWN,
  };
  return [width, bar];
}
