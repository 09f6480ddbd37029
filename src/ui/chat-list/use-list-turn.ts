import { useEffect, useRef, useState } from 'react';
import type { ViewProps } from 'react-native';
import { useIsPainted } from '../kit';

/** The press that a finger has made is carried out after it has left. */
const CARRIED_OUT_MS = 100;
/** By then a press is a long one, and over. */
const LONGEST_MS = 1_000;

/**
 * Whether the list may take the place of its first rows. It waits for a finger that lies on them: exchanged under it,
 * they would lose its tap.
 */
export function useListTurn(): [isListsTurn: boolean, onFirstRows: ViewProps] {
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
