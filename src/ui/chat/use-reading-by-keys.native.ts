import { useRef } from 'react';
import type { View } from 'react-native';
import { type ReadingByKeys, type ReadingInput, useReadOut } from './reading-by-keys';

/** Phones' own screen readers and keyboard support walk through the list without help. */
export function useReadingByKeys({ viewport, rows }: ReadingInput): ReadingByKeys {
  const frame = useRef<View>(null);
  const readOut = useReadOut(rows);
  const jumpTo = async (seq: number) => {
    const hasArrived = await viewport.runJump(seq);
    if (hasArrived) readOut(seq);
    return hasArrived;
  };
  const readOn = () => undefined;
  return { frame, onPresented: viewport.present, jumpTo, goDown: viewport.down, readOn };
}
