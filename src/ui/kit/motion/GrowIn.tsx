import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { Frozen } from './Frozen';
import { INFO_ENTER, useReducedMotion } from './motion';

interface GrowInProps {
  /** Shows content of the first render at once, without the movement. */
  isStill?: boolean;
  /** When false, the space closes gradually. The last content stays in it meanwhile. */
  isOpen?: boolean;
  children: ReactNode;
}

const towards = (part: 0 | 1, isReduced: boolean) =>
  isReduced ? part : withTiming(part, INFO_ENTER);

/**
 * Opens and closes the space of its content gradually, so that what is below doesn't jump away from
 * under a finger.
 */
export function GrowIn({ isStill = true, isOpen = true, children }: GrowInProps) {
  const isReduced = useReducedMotion(false);
  const [isThere, setThere] = useState(isOpen);
  if (isOpen && !isThere) setThere(true);
  const progress = useSharedValue(isOpen && isStill ? 1 : 0);
  const height = useSharedValue(0);
  const grown = useAnimatedStyle(() => {
    const part = progress.get();
    return part === 1
      ? { height: 'auto', opacity: 1 }
      : { height: part * height.get(), opacity: part };
  });

  useEffect(() => {
    if (isOpen) {
      if (height.get() > 0) progress.set(towards(1, isReduced));
      return undefined;
    }
    progress.set(towards(0, isReduced));
    const timer = setTimeout(
      () => {
        height.set(0);
        setThere(false);
      },
      isReduced ? 0 : INFO_ENTER.duration,
    );
    return () => clearTimeout(timer);
  }, [height, isOpen, isReduced, progress]);
  const measured = (own: number) => {
    if (own === 0) return;
    const isFirst = height.get() === 0;
    height.set(own);
    if (isFirst && isOpen && progress.get() < 1) progress.set(towards(1, isReduced));
  };

  if (!isThere) return null;
  return (
    <Animated.View style={[styles.frame, grown]}>
      <View
        onLayout={({ nativeEvent: { layout } }) => measured(layout.height)}
        style={styles.content}
      >
        <Frozen isFrozen={!isOpen}>{children}</Frozen>
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden' },
  content: { flexShrink: 0 }, // keeps its full height while the frame grows
});
