import { useEffect, useState } from 'react';
import { Platform } from 'react-native';

/** A window that is on its way out. */
export interface LeavingWindow {
  /** How much it still dims what lies behind it, from 0 to 1. */
  dimming: () => number;
  /** Another window dims the screen from now on. */
  handOver: () => void;
  /** Leaves at once. */
  end: () => void;
}

const leaving = new Set<LeavingWindow>();

/** One that dims nothing, and can't be hastened. */
const PLAIN: LeavingWindow = {
  dimming: () => 0,
  handOver: () => undefined,
  end: () => undefined,
};

export function leave(its: Partial<LeavingWindow> = {}): () => void {
  const window = { ...PLAIN, ...its };
  leaving.add(window);
  return () => void leaving.delete(window);
}

/** For what opens after it not to go with it. */
const ACTION_DELAY_MS = 60;

/** What was picked in a menu or a sheet happens once that has closed. */
export function closeThen(close: () => void, act: () => unknown): void {
  close();
  setTimeout(act, ACTION_DELAY_MS);
}

/** How dark the screen is already when a window opens. */
export const dimmingNow = (): number =>
  Math.max(0, ...[...leaving].map(({ dimming }) => dimming()));

export const takeOverDimming = (): void => leaving.forEach(({ handOver }) => handOver());

/** Whether a new window may show. iOS shows none while another is leaving: those that can go at once have to. */
export function useTurn(): boolean {
  const [isTurn, setIsTurn] = useState(() => Platform.OS !== 'ios' || leaving.size === 0);
  useEffect(() => {
    if (isTurn) return undefined;
    let frame: number;
    const clear = () => {
      for (const { end } of leaving) end();
      frame = requestAnimationFrame(() => (leaving.size === 0 ? setIsTurn(true) : clear()));
    };
    clear();
    return () => cancelAnimationFrame(frame);
  }, [isTurn]);
  return isTurn;
}
