/*
 * Places the highlight behind a tab and slides it to a new offset through a shared value, which
 * the animated style reads as a horizontal shift, while a new width applies at once.
 */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { isRTL } from '@/i18n';
import { TAB_INDICATOR, useReducedMotion } from '../kit';
import { useTheme } from '../kit/look/theme';

/** The highlight behind the selected tab. */
export function TabIndicator({ offset, width }: { offset: number; width: number }) {
  const { accentSoft } = useTheme();
  const isReduced = useReducedMotion(false);
  // The highlight is anchored at its start edge, which is the right one in a right-to-left layout,
  // so an offset of 80 must become a shift of -80 there.
  const target = isRTL ? -offset : offset;
  const shift = useSharedValue(target);
  useEffect(() => {
    shift.set(isReduced ? target : withTiming(target, TAB_INDICATOR));
  }, [isReduced, shift, target]);
  const moved = useAnimatedStyle(() => ({ transform: [{ translateX: shift.get() }] }));
  return (
    <Animated.View style={[styles.highlight, { width, backgroundColor: accentSoft }, moved]} />
  );
}

const styles = StyleSheet.create({
  highlight: {
    position: 'absolute',
    start: 6,
    top: 4,
    bottom: 4,
    borderRadius: 28,
    pointerEvents: 'none',
  },
});
