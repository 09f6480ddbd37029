/** A page's timers run on by themselves. */
export const keepTimers = (_ms: number): void => undefined;
