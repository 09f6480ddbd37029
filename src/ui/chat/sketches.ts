/**
 * While the user scrolls fast, new rows are drawn as sketches, because a slow processor can't keep
 * up. They are completed a few per frame once the scrolling slows down.
 */
import { createContext, use, useEffect, useState } from 'react';
import { Platform } from 'react-native';
import type { MessageRecord } from '@/lib/records';
import { canBeSketched } from '../message/MessageSketch';

/** Points per frame that count as fast. Slow processors reach it sooner by their longer frames. */
const RUSH = 150;
/** Fast scrolling ends after this many frames without movement: strokes have pauses. */
const CALM = 6;
const ROWS_A_FRAME = 2;

/** Phones render beside the scrolling and don't slow it down, so they need no sketches. */
const isPage = Platform.OS === 'web';

export interface Sketches {
  /** Reports a scroll by the user. The rows that `inView` names are completed first. */
  scrolled: (place: number, inView: () => readonly string[]) => void;
  isRushed: () => boolean;
  /** Calls `finish` when there is time for it. Returns a function that cancels this. */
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

/** Whether this message is drawn as a sketch for now. */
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
