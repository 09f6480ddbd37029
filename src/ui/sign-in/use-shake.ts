/*
 * Swings a view sideways through a shared value that the animated style reads, so a shake needs no
 * new render.
 */
import {
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { useReducedMotion } from '../kit';

/**
 * Must end with 0, or the view stays displaced. Five swings of 50 ms take 250 ms.
 */
const SWINGS = [-12, 12, -8, 8, 0];
const SWING_MS = 50;

/** Shakes the view that has the style, to say no. */
export function useShake() {
  const isStill = useReducedMotion(false);
  const offset = useSharedValue(0);
  const style = useAnimatedStyle(() => ({ transform: [{ translateX: offset.get() }] }));
  const shake = () => {
    if (isStill) return;
    offset.set(withSequence(...SWINGS.map((to) => withTiming(to, { duration: SWING_MS }))));
  };
  return [style, shake] as const;
}

export type ShakeStyle = ReturnType<typeof useShake>[0];
