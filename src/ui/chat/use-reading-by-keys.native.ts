import { useRef } from 'react';
import type { View } from 'react-native';
import type { ReadingByKeys, ReadingInput } from './reading-by-keys';

/** A phone's own readers and keyboards walk through a list by themselves. */
export function useReadingByKeys({ viewport }: ReadingInput): ReadingByKeys {
  const frame = useRef<View>(null);
  return { frame, onPresented: viewport.present };
}
