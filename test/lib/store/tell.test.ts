/*
 * Runs the planned story of each seed from FROM up to but excluding TO, and writes the first
 * complaint of every failing one to stderr.
 */
import { tell, planOf } from './model/tell';
const from = Number(process.env.FROM ?? 1),
  to = Number(process.env.TO ?? 25);
/**
 * Any non-empty value switches this on, even 0.
 */
const closely = !!process.env.CLOSELY;
test('many', async () => {
  const failed: string[] = [];
  for (let seed = from; seed < to; seed += 1) {
    const { log, complaints } = await tell(seed, planOf(seed), closely);
    if (complaints.length > 0) {
      failed.push(`seed ${seed}: ${complaints[0]!.slice(0, 400)}`);
      process.stderr.write(failed.at(-1) + '\n');
      if (closely)
        process.stderr.write(log.slice(-Number(process.env.LINES ?? 60)).join('\n') + '\n');
    }
  }
  process.stderr.write(`told ${to - from}, failed ${failed.length}\n`);
}, 6e6);
