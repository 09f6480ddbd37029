import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';
import { closeByBackButton, type Closing } from '@/platform/back-button';
import { useScreenFocus } from './use-screen-focus';

/** The steps that "back" undoes before it leaves a screen, the latest last. */
const steps: Closing[] = [];

/** The step to undo next on the screen in front. */
export const lastStep = (): (() => void) | undefined =>
  steps.findLast(({ isInFront }) => isInFront())?.close;

/**
 * For a screen that replaces its content by a second view. While `isDeeper`, the header's arrow,
 * the phone's back button and the browser's call `undo` instead of leaving the screen.
 */
export function useStepBack(isDeeper: boolean, undo: () => void): void {
  const isFocused = useScreenFocus();
  const isInFront = useEffectEvent(() => isFocused);
  const back = useEffectEvent(undo);
  useEffect(() => {
    if (!isDeeper) return undefined;
    const step = { close: () => back(), isInFront: () => isInFront() };
    steps.push(step);
    const forget = closeByBackButton(step);
    const listener = BackHandler.addEventListener('hardwareBackPress', () => {
      if (!isInFront()) return false;
      back();
      return true;
    });
    return () => {
      steps.splice(steps.indexOf(step), 1);
      forget();
      listener.remove();
    };
  }, [isDeeper]);
}
