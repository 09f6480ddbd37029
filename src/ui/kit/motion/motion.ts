/** The timings of everything that moves. */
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
 * A page may date the first frame before the moment at which the movement began, when that was a busy one. The curves
 * would go backwards there, and what comes towards the user would first leap away.
 */
const forwards = (curve: (part: number) => number) => (part: number) => {
  'worklet';
  return curve(Math.max(0, part));
};

export const quadOut = forwards(Easing.out(Easing.quad));
const quadIn = forwards(Easing.in(Easing.quad));
export const cubicOut = forwards(Easing.out(Easing.cubic));

/** A pressed control or a swiped bubble going back, a notice coming in. */
export const CALM: MotionTiming = { duration: 170, easing: quadOut };
/** The size of a control under the finger. */
export const HELD = 0.985;
export const CALM_DUR = CALM.duration;
export const TAB_INDICATOR: MotionTiming = { duration: 200, easing: cubicOut };
/** The content of a chat's or a person's page rising into place. */
export const INFO_ENTER: MotionTiming = { duration: 260, easing: cubicOut };
/** One tab or filter giving way to another. */
export const SEGMENT: MotionTiming = { duration: 270, easing: cubicOut };
/** The menu of a message. */
export const CONTEXT_ENTER: MotionTiming = { duration: 350, easing: cubicOut };
export const CONTEXT_EXIT: MotionTiming = { duration: 240, easing: quadIn };
export const SHEET_ENTER: MotionTiming = { duration: 300, easing: cubicOut };
export const SHEET_EXIT: MotionTiming = { duration: 220, easing: quadIn };
export const POPOVER_ENTER: MotionTiming = { duration: 185, easing: cubicOut };

/** A style that lets what is drawn for the first time fade in; the focus can be there from the beginning. */
export function useFadeIn(timing: MotionTiming, isStill: boolean) {
  const opacity = useSharedValue(isStill ? 1 : 0);
  useEffect(() => {
    opacity.set(isStill ? 1 : withTiming(1, timing));
  }, [isStill, opacity, timing]);
  return useAnimatedStyle(() => ({ opacity: opacity.get() }));
}

/** The device's own wish for less motion; null until it was asked. */
const useSystem = create<{ wantsLess: boolean | null }>()(() => ({ wantsLess: null }));

let listener: ReturnType<typeof AccessibilityInfo.addEventListener> | undefined;

function follow(wantsLess: boolean): void {
  if (useSystem.getState().wantsLess !== wantsLess) useSystem.setState({ wantsLess });
}

/** Whether the user asked for less motion, in the app's settings or in the device's, as it stands and changes. */
export function useReducedMotion(listens = true): boolean {
  const own = usePrefs((prefs) => prefs.reduceMotion);
  const atStart = useReducedMotionAtStart();
  const now = useSystem((state) => state.wantsLess);
  useEffect(() => {
    if (!listens) return;
    AccessibilityInfo.isReduceMotionEnabled().then(follow, () => undefined);
    // Once for all: in a page, of two that listen with the same function only one can stop again.
    listener ??= AccessibilityInfo.addEventListener('reduceMotionChanged', follow);
  }, [listens]);
  return own || (now ?? atStart);
}
