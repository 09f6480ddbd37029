import {
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { usePrefs } from '@/lib/prefs';

const SWINGS = [-12, 12, -8, 8, 0];
const SWING_MS = 50;

/** Shakes what wears the style, as a head says no. */
export function useShake() {
  const offset = useSharedValue(0);
  const style = useAnimatedStyle(() => ({ transform: [{ translateX: offset.get() }] }));
  const shake = () => {
    if (usePrefs.getState().reduceMotion) return;
    offset.set(withSequence(...SWINGS.map((to) => withTiming(to, { duration: SWING_MS }))));
  };
  return [style, shake] as const;
}

export type ShakeStyle = ReturnType<typeof useShake>[0];
