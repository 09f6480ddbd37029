import { useEffect, useRef, useState } from 'react';
import type { ViewProps } from 'react-native';
import { useIsPainted } from '../kit';

/** Time for a press to be handled after the finger has left. */
const CARRIED_OUT_MS = 100;
/** By then, the press has become a long one and has been handled. */
const LONGEST_MS = 1_000;

/**
 * Whether the list may replace its first rows. A row replaced under a finger would lose its tap.
 */
export function useMayReplaceRows(): [mayReplace: boolean, onFirstRows: ViewProps] {
  const isPainted = useIsPainted();
  const [isTouched, setTouched] = useState(false);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  const leaveIn = (ms: number) => {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => setTouched(false), ms);
  };
  const down = () => {
    setTouched(true);
    leaveIn(LONGEST_MS);
  };
  const up = () => leaveIn(CARRIED_OUT_MS);
  const onFirstRows = {
    onTouchStart: down,
    onTouchEnd: up,
    onTouchCancel: up,
    onPointerDown: down, // the page's mouse
    onPointerUp: up,
  };
  return [isPainted && !isTouched, onFirstRows];
}
