/** The middle of several runs, in ms, after one that doesn't count. The two sides of a ratio take turns. */
export async function ratio(
  ours: () => unknown,
  bare: () => unknown,
  runs = 9,
): Promise<{ ours: number; bare: number; ratio: number }> {
  const times: [number[], number[]] = [[], []];
  for (let run = 0; run <= runs; run += 1) {
    for (const [side, work] of [ours, bare].entries()) {
      const start = performance.now();
      await work();
      if (run > 0) times[side]!.push(performance.now() - start);
    }
  }
  const middle = (list: number[]) => list.sort((a, b) => a - b)[Math.floor(list.length / 2)]!;
  const [a, b] = [middle(times[0]), middle(times[1])];
  return { ours: a, bare: b, ratio: a / b };
}
