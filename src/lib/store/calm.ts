import { create } from 'zustand';
import { state, useStore } from './state';

/** Text that changes more often than this can't be read. */
const CALM_MS = 100;

/**
 * The state for lists and counters. It follows at once after a quiet moment, and in a burst of
 * changes ten times a second instead of every frame.
 */
export const useCalmStore = create(() => state());

let last = -CALM_MS;
let timer: ReturnType<typeof setTimeout> | undefined;

function follow(): void {
  timer = undefined;
  last = performance.now();
  useCalmStore.setState(state(), true);
}

useStore.subscribe(() => {
  if (timer !== undefined) return;
  const wait = last + CALM_MS - performance.now();
  if (wait > 0) timer = setTimeout(follow, wait);
  else follow();
});
