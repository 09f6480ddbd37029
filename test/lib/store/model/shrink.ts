import { type Ending, type Step, tell } from './tell';

/** A fault by its kind: which message or chat it meets may change as steps are left out. */
const kindOf = ({ complaints: [first = ''] }: Ending) =>
  first.split('\n', 1)[0]!.replace(/\b(lobby|hall|den|attic|bob|cat|failed|pending)\b|\d+/g, '');

/** The fewest steps found that still end in the same fault. */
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

/** Tells a story; one that ends badly is told again as briefly as possible, and with every call. */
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
