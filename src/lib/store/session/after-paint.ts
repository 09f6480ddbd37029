const IDLE_DEADLINE_MS = 800;

/** Runs `task` when idle or at the deadline; at once if the platform has no idle callbacks. */
function whenIdle(task: () => void): void {
  if (typeof requestIdleCallback === 'function') {
    requestIdleCallback(() => task(), { timeout: IDLE_DEADLINE_MS });
  } else task();
}

/** Runs work that must not compete with rendering. The result cancels it before it starts. */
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
