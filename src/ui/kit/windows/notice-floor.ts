import { useEffect, useId, useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { create } from 'zustand';
import { useScreenFocus } from '../screen/use-screen-focus';

/** What stands at the bottom of the window and is to be seen beside a notice. Heights from the system's bar. */
interface Floor {
  owner: string;
  /** Up to the top of the buttons. */
  buttons: number;
  /** Up to the top of all of it: notices stand there if they have room. */
  all: number;
}

/** The window in front comes last. */
const useFloors = create<{ floors: readonly Floor[] }>()(() => ({ floors: [] }));

/** Of a notice with three lines. */
const TALLEST = 100;

/** From which height on a notice hides nothing that it may speak of, where the window has this much room. */
export function useNoticeFloor(room: number): number {
  const floor = useFloors(({ floors }) => floors.at(-1));
  if (!floor) return 0;
  return room - floor.all >= TALLEST ? floor.all : floor.buttons;
}

/** Keeps notices above the caller's buttons, and above all of it if they have room, while it is in front. */
export function useBelowNotices(buttons: number, all = buttons): void {
  const owner = useId();
  const isFocused = useScreenFocus();
  useEffect(() => {
    if (!isFocused) return undefined;
    useFloors.setState(({ floors }) => ({ floors: [...floors, { owner, buttons: 0, all: 0 }] }));
    return () =>
      useFloors.setState(({ floors }) => ({
        floors: floors.filter((floor) => floor.owner !== owner),
      }));
  }, [isFocused, owner]);
  useEffect(() => {
    useFloors.setState(({ floors }) => ({
      floors: floors.map((floor) => (floor.owner === owner ? { owner, buttons, all } : floor)),
    }));
  }, [all, buttons, isFocused, owner]);
}

/**
 * The same for a row of buttons at the end of a screen, as its `onLayout`. `below` is what lies between the row and the
 * system's bar, less what the row has of that bar in it.
 */
export function useButtonsBelowNotices(below: number) {
  const [height, setHeight] = useState(0);
  useBelowNotices(height + below);
  return ({ nativeEvent: { layout } }: LayoutChangeEvent) => setHeight(layout.height);
}
