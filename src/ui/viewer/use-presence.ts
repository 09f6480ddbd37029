import { useEffect, useRef, useState } from 'react';
import { Platform } from 'react-native';
import {
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { steadyNow } from '@/platform/time';
import { INFO_ENTER, SHEET_EXIT, useBackOnce, useReducedMotion } from '../kit';
import { backdropOpacity, chromeOpacity } from './photo-hand';

/** Phones fade a screen in and out by themselves; in the page the viewer does it. */
const FADES_ITSELF = Platform.OS === 'web';

const NEW_MS = 500;

const shown = (presence: number): number => {
  'worklet';
  return FADES_ITSELF ? presence : 1;
};

/**
 * The viewer's fade when it opens, closes, or has its photo dragged. `hasOrigin`: the photo in
 * front comes from a picture below, and returns there.
 */
export function usePresence(dragged: SharedValue<number>, hasOrigin: boolean) {
  const isReduced = useReducedMotion(false);
  /** 1 while the viewer is open, 0 before and after. */
  const presence = useSharedValue(isReduced ? 1 : 0);
  const [isOver, setIsOver] = useState(false);
  useBackOnce(isOver);
  const openedAt = useRef(0);
  useEffect(() => {
    openedAt.current = steadyNow();
  }, []);
  useEffect(() => {
    if (!isReduced) presence.set(withTiming(1, INFO_ENTER));
  }, [isReduced, presence]);

  const leave = () => setIsOver(true);
  const close = () => {
    if (!FADES_ITSELF || isReduced) return leave();
    presence.set(
      withTiming(0, SHEET_EXIT, () => {
        'worklet';
        scheduleOnRN(leave);
      }),
    );
    return undefined;
  };

  return {
    presence,
    /** For the pages. */
    pages: useAnimatedStyle(() => ({ opacity: hasOrigin ? 1 : shown(presence.get()) })),
    /** For the black behind them. */
    backdrop: useAnimatedStyle(() => ({
      opacity: shown(presence.get()) * backdropOpacity(dragged.get()),
    })),
    /** For what lies over them. */
    chrome: useAnimatedStyle(() => ({
      opacity: Math.max(0, 2 * shown(presence.get()) - 1) * chromeOpacity(dragged.get()),
    })),
    /** True right after opening, when a tap may be the second of a double tap on the picture. */
    isNew: () => steadyNow() - openedAt.current < NEW_MS,
    close,
    /** Closes without a fade, once the photo has flown away. */
    leave,
  };
}
