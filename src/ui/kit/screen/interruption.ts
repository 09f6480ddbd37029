import { NavigationContext } from 'expo-router/react-navigation';
import { useContext, useEffect } from 'react';
import { create } from 'zustand';
import { useScreenFocus } from './use-screen-focus';

/** Counts the screens in front that have opened by themselves, such as a call. */
const useInterruptions = create<{ count: number }>()(() => ({ count: 0 }));

export const isInterrupted = (): boolean => useInterruptions.getState().count > 0;

/** Resolves when such a screen opens or closes. */
export const interruptionChange = (): Promise<void> =>
  new Promise((resolve) => {
    const end = useInterruptions.subscribe(() => {
      end();
      resolve();
    });
  });

/**
 * Marks the current screen as an interruption. While it is in front, no window covers it, and the
 * screens below don't count as left.
 */
export function useInterrupting(): void {
  const isInFront = useScreenFocus();
  useEffect(() => {
    if (!isInFront) return undefined;
    const change = (by: number) =>
      useInterruptions.setState(({ count }) => ({ count: count + by }));
    change(1);
    return () => change(-1);
  }, [isInFront]);
}

/** Whether a window may show. One that belongs to no screen shows unless a call interrupts. */
export function useWindowFocus(): boolean {
  // The router wraps the root layout in a screen too, so only a screen with a parent counts.
  const isOfScreen = !!useContext(NavigationContext)?.getParent();
  const isInFront = useScreenFocus();
  const isFree = useInterruptions(({ count }) => count === 0);
  return isOfScreen ? isInFront : isFree;
}
