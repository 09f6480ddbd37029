/** The timings of all animations. */
import { useEffect } from 'react';
import { AccessibilityInfo } from 'react-native';
import {
  Easing,
  useAnimatedStyle,
  useReducedMotion as useReducedMotionAtStart,
  useSharedValue,
  withTiming,
  type WithTimingConfig,
} from 'react-native-reanimated';
import { create } from 'zustand';
import { usePrefs } from '@/lib/prefs';

export interface MotionTiming {
  duration: number;
  easing: NonNullable<WithTimingConfig['easing']>;
}

/**
 * After a busy moment, a page may date the first frame before the start of the animation. The curve
 * would run backwards there, and a rising sheet would first jump away.
 */
const forwards = (curve: (part: number) => number) => (part: number) => {
  'worklet';
  return curve(Math.max(0, part));
};

export const quadOut = forwards(Easing.out(Easing.quad));
const quadIn = forwards(Easing.in(Easing.quad));
export const cubicOut = forwards(Easing.out(Easing.cubic));

/** For released controls and swiped bubbles that go back, and for new notices. */
export const CALM: MotionTiming = { duration: 170, easing: quadOut };
/** The scale of a pressed control. */
export const HELD = 0.985;
export const CALM_DUR = CALM.duration;
export const TAB_INDICATOR: MotionTiming = { duration: 200, easing: cubicOut };
/** For the content of a chat's or a person's page, which rises into place. */
export const INFO_ENTER: MotionTiming = { duration: 260, easing: cubicOut };
/** For the change from one tab or filter to another. */
export const SEGMENT: MotionTiming = { duration: 270, easing: cubicOut };
/** The menu of a message. */
export const CONTEXT_ENTER: MotionTiming = { duration: 350, easing: cubicOut };
export const CONTEXT_EXIT: MotionTiming = { duration: 240, easing: quadIn };
export const SHEET_ENTER: MotionTiming = { duration: 300, easing: cubicOut };
export const SHEET_EXIT: MotionTiming = { duration: 220, easing: quadIn };
export const POPOVER_ENTER: MotionTiming = { duration: 185, easing: cubicOut };

/** Fades in what is rendered for the first time. It can have the focus from the start. */
export function useFadeIn(timing: MotionTiming, isStill: boolean) {
  const opacity = useSharedValue(isStill ? 1 : 0);
  useEffect(() => {
    opacity.set(isStill ? 1 : withTiming(1, timing));
  }, [isStill, opacity, timing]);
  return useAnimatedStyle(() => ({ opacity: opacity.get() }));
}

/** The device's own setting for less motion; null until it is known. */
const useSystem = create<{ wantsLess: boolean | null }>()(() => ({ wantsLess: null }));

let listener: ReturnType<typeof AccessibilityInfo.addEventListener> | undefined;

function follow(wantsLess: boolean): void {
  if (useSystem.getState().wantsLess !== wantsLess) useSystem.setState({ wantsLess });
}

/** Whether the user wants less motion, by the app's or the device's settings. Follows changes. */
export function useReducedMotion(listens = true): boolean {
  const own = usePrefs((prefs) => prefs.reduceMotion);
  const atStart = useReducedMotionAtStart();
  const now = useSystem((state) => state.wantsLess);
  useEffect(() => {
    if (!listens) return;
    AccessibilityInfo.isReduceMotionEnabled().then(follow, () => undefined);
    // One listener for the app: in a page, of two with the same function only one can be removed.
    listener ??= AccessibilityInfo.addEventListener('reduceMotionChanged', follow);
  }, [listens]);
  return own || (now ?? atStart);
}
