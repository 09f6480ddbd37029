import { useCallback, useEffect, useState } from 'react';
import type { View } from 'react-native';
import { useFocusPlace } from '../kit';
import { createKeyReader } from './key-reader';
import { type ReadingByKeys, type ReadingInput, useReadOut } from './reading-by-keys';

/** The list may redraw a row after an update, within this time even on slow phones. */
const DRAWN_MS = 300;

/** In the page users can read the messages by keyboard alone, and the focus stays among them. */
export function useReadingByKeys({ viewport, rows }: ReadingInput): ReadingByKeys {
  const frame = useFocusPlace();
  const [reader] = useState(() => createKeyReader(viewport));
  useEffect(() => reader.attach(elementOf(frame.current)), [frame, reader]);
  useEffect(() => {
    reader.keepPlace();
    const timer = setTimeout(() => reader.keepPlace(), DRAWN_MS);
    return () => clearTimeout(timer);
  }, [reader, rows]);
  const onPresented: ReadingByKeys['onPresented'] = useCallback(
    (list) => {
      const end = viewport.present(list);
      reader.keepPlace();
      return end;
    },
    [reader, viewport],
  );
  const readOut = useReadOut(rows);
  const jumpTo: ReadingByKeys['jumpTo'] = async (seq, staysPut) => {
    const hasArrived = await viewport.runJump(seq);
    if (hasArrived && staysPut) readOut(seq);
    else if (hasArrived) reader.readLit();
    return hasArrived;
  };
  const goDown: ReadingByKeys['goDown'] = async () => {
    await viewport.down();
    if (viewport.isAtEnd()) reader.readEnd();
  };
  return { frame, onPresented, jumpTo, goDown, readOn: () => reader.readOn() };
}

const elementOf = (view: View | null) => view as unknown as HTMLElement;
