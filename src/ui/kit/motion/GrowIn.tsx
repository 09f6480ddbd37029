import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { Frozen } from './Frozen';
import { INFO_ENTER, useReducedMotion } from './motion';

interface GrowInProps {
  /** Whether content that is there at the first drawing stands at once. */
  isStill?: boolean;
  /** Once it isn't, the room goes as it came; what was in it last stays meanwhile. */
  isOpen?: boolean;
  children: ReactNode;
}

const towards = (part: 0 | 1, isReduced: boolean) =>
  isReduced ? part : withTiming(part, INFO_ENTER);

/**
 * Makes room for its content little by little, and takes it back so, for what is below not to jump away from under a
 * finger.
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
  content: { flexShrink: 0 }, // as high as it wants to be, whatever room it has
});
