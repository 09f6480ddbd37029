/*
 * Scales a Pressable by a shared value that the press handlers set, so that the movement needs no
 * render. The caller's own onPressIn and onPressOut run after the scale is set.
 */
import { type GestureResponderEvent, Pressable } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { usePrefs } from '@/lib/prefs';
import { CALM, HELD } from '../motion/motion';
import type { TouchableProps } from './Touchable';

const AnimatedPressable = Animated.createAnimatedComponent(Pressable);

/** Shrinks a little under the finger. */
export function Touchable({ style, onPressIn, onPressOut, ...rest }: TouchableProps) {
  const scale = useSharedValue(1);
  const held = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  const down = (event: GestureResponderEvent) => {
    scale.set(HELD);
    onPressIn?.(event);
  };
  const up = (event: GestureResponderEvent) => {
    // The preference is read at the moment of release, without subscribing to it. With reduced
    // motion the scale jumps back to 1.
    scale.set(usePrefs.getState().reduceMotion ? 1 : withTiming(1, CALM));
    onPressOut?.(event);
  };
  return <AnimatedPressable {...rest} onPressIn={down} onPressOut={up} style={[style, held]} />;
}
