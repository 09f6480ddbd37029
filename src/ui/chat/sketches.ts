/**
 * Who rushes through a history can't read it, and a slow processor can't draw it that fast. So rows that come up then
 * are sketched, and finished once the reader slows down, a few with each frame.
 */
import { createContext, use, useEffect, useState } from 'react';
import { Platform } from 'react-native';
import type { MessageRecord } from '@/lib/records';
import { canBeSketched } from '../message/MessageSketch';

/** More points than this within one frame: on a slow processor frames are long, and hold more of the way. */
const RUSH = 150;
/** After so many frames without any scrolling, the rush is over: the next stroke of a wheel or finger follows soon. */
const CALM = 6;
const ROWS_A_FRAME = 2;

/** On phones the list draws beside the scrolling, not within it: nobody is in a rush there. */
const isPage = Platform.OS === 'web';

export interface Sketches {
  /** The reader has moved the list to this place. `inView` tells the keys of the rows on the screen: they come first. */
  scrolled: (place: number, inView: () => readonly string[]) => void;
  isRushed: () => boolean;
  /** `finish` runs when there is time for it. What comes back forgets it. */
  add: (key: string, finish: () => void) => () => void;
}

export function createSketches(): Sketches {
  const waiting = new Map<string, () => void>();
  let last = 0;
  let isRushed = false;
  let still = 0;
  let keysInView = (): readonly string[] => [];
  let frame: number | undefined;

  const finishNext = () => {
    const [first] = waiting.keys();
    if (first === undefined) return;
    const key = keysInView().find((one) => waiting.has(one)) ?? first;
    waiting.get(key)?.();
    waiting.delete(key);
  };
  const work = () => {
    still += 1;
    if (still > CALM) isRushed = false;
    if (!isRushed) for (let count = 0; count < ROWS_A_FRAME; count += 1) finishNext();
    frame = isRushed || waiting.size > 0 ? requestAnimationFrame(work) : undefined;
  };

  return {
    scrolled(place, inView) {
      isRushed = isPage && Math.abs(place - last) > RUSH;
      last = place;
      still = 0;
      keysInView = inView;
      if (isRushed) frame ??= requestAnimationFrame(work);
    },
    isRushed: () => isRushed,
    add(key, finish) {
      waiting.set(key, finish);
      frame ??= requestAnimationFrame(work);
      return () => {
        if (waiting.get(key) === finish) waiting.delete(key);
      };
    },
  };
}

export const SketchesContext = createContext<Sketches | null>(null);

/** Whether this message is only to be sketched, for now. */
export function useIsSketched(key: string, m: MessageRecord): boolean {
  const sketches = use(SketchesContext);
  const [sketched, setSketched] = useState(() =>
    sketches?.isRushed() && canBeSketched(m) ? m : undefined,
  );
  const isSketched = sketched === m;
  useEffect(
    () => (isSketched ? sketches?.add(key, () => setSketched(undefined)) : undefined),
    [isSketched, key, sketches],
  );
  return isSketched;
}
