import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';
import { closeByBackButton } from '@/platform/back-button';
import { useScreenFocus } from './use-screen-focus';

/** The steps that "back" undoes before it leaves the screen in front, the latest last. */
const steps: (() => void)[] = [];

/** The step to undo next. */
export const lastStep = (): (() => void) | undefined => steps.at(-1);

/**
 * For a screen that replaces its content by a second view. While `isDeeper`, the header's arrow,
 * the phone's back button and the browser's call `undo` instead of leaving the screen.
 */
export function useStepBack(isDeeper: boolean, undo: () => void): void {
  const isInFront = useScreenFocus();
  const back = useEffectEvent(undo);
  useEffect(() => {
    if (!isInFront || !isDeeper) return undefined;
    const step = () => back();
    steps.push(step);
    const forget = closeByBackButton(step);
    const listener = BackHandler.addEventListener('hardwareBackPress', () => {
      step();
      return true;
    });
    return () => {
      steps.splice(steps.indexOf(step), 1);
      forget();
      listener.remove();
    };
  }, [isDeeper, isInFront]);
}
