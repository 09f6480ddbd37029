/*
 * Wraps a Pressable that shrinks slightly under the finger, pales while disabled and can give
 * haptic feedback. Each handler runs its own effect first and then the caller's. Other props pass
 * straight through, while the disabled flag, the press handlers and the style are set after them
 * and can't be overridden that way.
 */
import type { ReactNode, Ref } from 'react';
import {
  type GestureResponderEvent,
  Pressable,
  type PressableProps,
  type StyleProp,
  type View,
  type ViewStyle,
} from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { usePrefs } from '@/lib/prefs';
import { haptic as feel } from '@/platform/haptics';
import { CALM } from './motion';

const AnimatedPressable = Animated.createAnimatedComponent(Pressable);

const HELD = 0.985;
const LONG_PRESS_MS = 480;
const DISABLED_OPACITY = 0.45;

export interface PressProps extends Omit<PressableProps, 'style' | 'children' | 'ref'> {
  ref?: Ref<View>;
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** Whether it pales while it is disabled. */
  dim?: boolean;
  /** Whether a press is felt. */
  haptic?: boolean;
}

/** What every touchable thing is built on. */
export function Press({
  onPress,
  onPressIn,
  onPressOut,
  onLongPress,
  children,
  style,
  disabled,
  dim = true,
  haptic = true,
  accessibilityRole,
  accessibilityState,
  ...rest
}: PressProps) {
  const scale = useSharedValue(1);
  // It comes last in the style list, so this transform replaces one given in style.
  const held = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  const isDisabled = !!disabled;

  const down = (event: GestureResponderEvent) => {
    scale.set(HELD);
    onPressIn?.(event);
  };
  const up = (event: GestureResponderEvent) => {
    // Reads the preference at the moment of release without subscribing, so a change to it renders
    // no pressable again.
    scale.set(usePrefs.getState().reduceMotion ? 1 : withTiming(1, CALM));
    onPressOut?.(event);
  };
  const press = (event: GestureResponderEvent) => {
    if (haptic) feel('selection');
    onPress?.(event);
  };

  // A role among the other props leaves the default button role unset.
  return (
    <AnimatedPressable
      accessibilityRole={accessibilityRole ?? (rest.role ? undefined : 'button')}
      accessibilityState={{ ...accessibilityState, disabled: isDisabled }}
      {...rest}
      disabled={isDisabled}
      onPress={press}
      onPressIn={down}
      onPressOut={up}
      onLongPress={onLongPress}
      delayLongPress={onLongPress ? LONG_PRESS_MS : undefined}
      style={[style, isDisabled && dim && { opacity: DISABLED_OPACITY }, held]}
    >
      {children}
    </AnimatedPressable>
  );
}
