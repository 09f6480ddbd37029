const IDLE_DEADLINE_MS = 800;

/** Runs at the next idle moment, or at the deadline; at once where the platform knows no idle moments. */
function whenIdle(task: () => void): void {
  if (typeof requestIdleCallback === 'function') {
    requestIdleCallback(() => task(), { timeout: IDLE_DEADLINE_MS });
  } else task();
}

/** Work that must not compete with what is being drawn. The result calls it off, as long as it hasn't begun. */
export function afterPaint(task: () => void, delay = 0): () => void {
  let isWanted = true;
  const begin = () => {
    if (isWanted) task();
  };
  const timer = setTimeout(() => whenIdle(begin), delay);
  return () => {
    isWanted = false;
    clearTimeout(timer);
  };
}
