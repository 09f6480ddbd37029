/** A page's timers go on by themselves. */
export const keepTimers = (_ms: number): void => undefined;
