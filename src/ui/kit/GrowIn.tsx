import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { INFO_ENTER, useReducedMotion } from './motion';

/** Makes room for its content little by little, so that what is below doesn't jump away from under a finger. */
export function GrowIn({ isStill, children }: { isStill: boolean; children: ReactNode }) {
  const isReduced = useReducedMotion(false);
  const [moves] = useState(!isStill && !isReduced);
  const progress = useSharedValue(moves ? 0 : 1);
  const height = useSharedValue(0);
  const grown = useAnimatedStyle(() => {
    const part = progress.get();
    return part === 1
      ? { height: 'auto', opacity: 1 }
      : { height: part * height.get(), opacity: part };
  });
  const measured = (own: number) => {
    if (height.get() > 0 || own === 0) return;
    height.set(own);
    if (moves) progress.set(withTiming(1, INFO_ENTER));
  };
  return (
    <Animated.View style={[styles.frame, grown]}>
      <View
        onLayout={({ nativeEvent: { layout } }) => measured(layout.height)}
        style={styles.content}
      >
        {children}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  content: { flexShrink: 0 }, // as high as it wants to be, whatever room it has
});
