import { type Ending, type Step, tell } from './tell';

/** A fault without its names and numbers, which may change as steps are left out. */
const kindOf = ({ complaints: [first = ''] }: Ending) =>
  first.split('\n', 1)[0]!.replace(/\b(lobby|hall|den|attic|bob|cat|failed|pending)\b|\d+/g, '');

/** Removes steps as long as the story still ends in the same fault. */
async function shortest(
  seed: number,
  plan: readonly Step[],
  fault: string,
): Promise<readonly Step[]> {
  let steps = plan;
  for (let size = steps.length; size >= 1; size = Math.floor(size / 2)) {
    for (let at = 0; at < steps.length;) {
      const fewer = [...steps.slice(0, at), ...steps.slice(at + size)];
      if (kindOf(await tell(seed, fewer)) === fault) steps = fewer;
      else at += size;
    }
  }
  return steps;
}

/** Runs a story. A failed one is shortened and run again, with every call in the log. */
export async function examine(seed: number, plan: readonly Step[]): Promise<string | undefined> {
  const ending = await tell(seed, plan);
  if (ending.complaints.length === 0) return undefined;
  const steps = await shortest(seed, plan, kindOf(ending));
  const { log, complaints } = await tell(seed, steps, true);
  return [
    `Seed ${seed}:`,
    ...log,
    ...(complaints.length > 0 ? complaints : ending.complaints),
  ].join('\n');
}
