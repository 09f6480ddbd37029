import { useEffect, useState } from 'react';
import { Platform } from 'react-native';

/** A window that is playing its exit. */
export interface LeavingWindow {
  /** How much it still dims the screen, from 0 to 1. */
  dimming: () => number;
  /** Stops dimming, since another window does it from now on. */
  handOver: () => void;
  /** Ends the exit at once. */
  end: () => void;
}

const leaving = new Set<LeavingWindow>();

/** For a window that dims nothing, and whose exit can't be cut short. */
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

/** Without this, what opens next would close with the menu. */
const ACTION_DELAY_MS = 60;

/** Closes a menu or a sheet, then runs the action that was chosen in it. */
export function closeThen(close: () => void, act: () => unknown): void {
  close();
  setTimeout(act, ACTION_DELAY_MS);
}

/** How much the screen is already dimmed when a window opens. */
export const dimmingNow = (): number =>
  Math.max(0, ...[...leaving].map(({ dimming }) => dimming()));

export const takeOverDimming = (): void => leaving.forEach(({ handOver }) => handOver());

/**
 * Whether a new window may show. iOS shows none while another is leaving, so this ends the exits
 * that can be cut short.
 */
export function useMayOpen(): boolean {
  const [mayOpen, setMayOpen] = useState(() => Platform.OS !== 'ios' || leaving.size === 0);
  useEffect(() => {
    if (mayOpen) return undefined;
    let frame: number;
    const clear = () => {
      for (const { end } of leaving) end();
      frame = requestAnimationFrame(() => (leaving.size === 0 ? setMayOpen(true) : clear()));
    };
    clear();
    return () => cancelAnimationFrame(frame);
  }, [mayOpen]);
  return mayOpen;
}
