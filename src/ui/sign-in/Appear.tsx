import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { useReducedMotion } from '../kit';

interface AppearProps {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
  /** The delay in ms. */
  after?: number;
}

/** Fades its content in when it is mounted. */
export function Appear({ children, style, after = 0 }: AppearProps) {
  const isStill = useReducedMotion(false);
  return (
    <Animated.View entering={isStill ? undefined : FadeIn.duration(180).delay(after)} style={style}>
      {children}
    </Animated.View>
  );
}
