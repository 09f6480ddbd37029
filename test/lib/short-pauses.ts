/** Lets timers of this length fire after 100 ms. */
export function endLongWaits(longest = 30_000): void {
  const wait = globalThis.setTimeout;
  jest
    .spyOn(globalThis, 'setTimeout')
    .mockImplementation(((then: () => void, ms?: number) =>
      wait(then, ms === longest ? 100 : ms)) as typeof setTimeout);
}

/** Lets the pauses between attempts never end. Resolves when the first one begins. */
export function stopAtPause(): Promise<void> {
  const wait = globalThis.setTimeout;
  return new Promise((begun) => {
    jest.spyOn(globalThis, 'setTimeout').mockImplementation(((then: () => void, ms = 0) => {
      const isPause = ms >= 1_000 && ms < 10_000;
      if (isPause) begun();
      return wait(isPause ? () => undefined : then, isPause ? 0 : ms);
    }) as typeof setTimeout);
  });
}

/** Ends pauses between attempts, of one to ten seconds, at once. Returns their lengths in ms. */
export function shortenPauses(): number[] {
  const pauses: number[] = [];
  const wait = globalThis.setTimeout;
  jest.spyOn(globalThis, 'setTimeout').mockImplementation(((then: () => void, ms = 0) => {
    const isPause = ms >= 1_000 && ms < 10_000;
    if (isPause) pauses.push(ms);
    return wait(then, isPause ? 1 : ms);
  }) as typeof setTimeout);
  return pauses;
}
