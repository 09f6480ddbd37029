import { type ReactNode, useEffect } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { INFO_ENTER, useReducedMotion } from './motion';

const RISE = 8;

interface RiseInProps {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** The content of a chat's or a person's page. It rises into place once it has loaded. */
export function RiseIn({ children, style }: RiseInProps) {
  const isStill = useReducedMotion();
  const progress = useSharedValue(isStill ? 1 : 0);
  useEffect(() => {
    progress.set(isStill ? 1 : withTiming(1, INFO_ENTER));
  }, [isStill, progress]);
  const risen = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ translateY: (1 - progress.get()) * RISE }],
  }));
  return <Animated.View style={[risen, style]}>{children}</Animated.View>;
}
