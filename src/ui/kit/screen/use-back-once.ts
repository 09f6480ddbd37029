import { useEffect } from 'react';
import { goBack } from './Header';
import { useScreenFocus } from './use-screen-focus';

/** Leaves a screen that is done. Waits while another lies above it, which would close instead. */
export function useBackOnce(isOver: boolean): void {
  const isFocused = useScreenFocus();
  useEffect(() => {
    if (isOver && isFocused) goBack();
  }, [isFocused, isOver]);
}
