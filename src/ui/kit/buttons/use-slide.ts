import { useRef, useState } from 'react';
import type { GestureResponderEvent, ViewProps, ViewStyle } from 'react-native';

/** Else the browser scrolls under the finger. */
const OWN = { touchAction: 'none' } as ViewStyle;

/**
 * For a bar along which a finger slides. `onSlide` gets the finger's place as a part of the width,
 * counted from the left edge, also once it has left the bar. Children of the bar must take no
 * touches.
 */
export function useSlide(onSlide: (part: number) => void): [width: number, bar: ViewProps] {
  const [width, setWidth] = useState(0);
  /** The bar's left edge in the window. */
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
