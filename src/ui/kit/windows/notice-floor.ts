import { useEffect, useId, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { create } from 'zustand';
import { useScreenFocus } from '../screen/use-screen-focus';

/**
 * The content at the bottom of a window that notices shouldn't cover. Heights are measured from the
 * system's bar.
 */
interface Floor {
  owner: string;
  /** The height up to the top of the buttons. */
  buttons: number;
  /** The height up to the top of all content. Notices go above it if they have room. */
  all: number;
  isInFront: boolean;
}

/** The topmost window comes last. */
const useFloors = create<{ floors: readonly Floor[] }>()(() => ({ floors: [] }));

/** The height of a notice with three lines. */
const TALLEST = 100;

/** The height above which a notice covers nothing important, in a window with this much room. */
export function useNoticeFloor(room: number): number {
  const floor = useFloors(({ floors }) => floors.findLast(({ isInFront }) => isInFront));
  if (!floor) return 0;
  return room - floor.all >= TALLEST ? floor.all : floor.buttons;
}

/** While the caller is in front, keeps notices above its buttons and, if they fit, above `all`. */
export function useBelowNotices(buttons: number, all = buttons): void {
  const owner = useId();
  const isInFront = useScreenFocus();
  useEffect(() => {
    const own = { owner, buttons: 0, all: 0, isInFront: true };
    useFloors.setState(({ floors }) => ({ floors: [...floors, own] }));
    return () =>
      useFloors.setState(({ floors }) => ({
        floors: floors.filter((floor) => floor.owner !== owner),
      }));
  }, [owner]);
  useEffect(() => {
    useFloors.setState(({ floors }) => ({
      floors: floors.map((floor) =>
        floor.owner === owner ? { owner, buttons, all, isInFront } : floor,
      ),
    }));
  }, [all, buttons, isInFront, owner]);
}

/**
 * The same for a row of buttons at the end of a screen. Returns the row's `onLayout`. `below` is
 * the space between the row and the system's bar, negative if the row extends into that.
 */
export function useButtonsBelowNotices(below: number) {
  const [height, setHeight] = useState(0);
  useBelowNotices(height + below);
  return ({ nativeEvent: { layout } }: LayoutChangeEvent) => setHeight(layout.height);
}
