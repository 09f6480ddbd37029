import { useEffect } from 'react';
import { goBack } from './Header';
import { useScreenFocus } from './use-screen-focus';

/** Leaves a screen that is over. While another lies above it, it waits: going back would close that one. */
export function useBackOnce(isOver: boolean): void {
  const isFocused = useScreenFocus();
  useEffect(() => {
    if (isOver && isFocused) goBack();
  }, [isFocused, isOver]);
}
