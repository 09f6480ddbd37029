/*
 * Tells one story for each seed of a range and writes the outcomes to a file, whose folder must
 * exist. The environment sets the range and the steps; the log is included when asked for or when
 * there are complaints.
 */
import { planOf, tell } from './model/tell';

const first = Number(process.env.KELVOR_MODEL_SEED ?? 1);
const count = Number(process.env.N ?? 1);
test('try', async () => {
  const out: string[] = [];
  for (let seed = first; seed < first + count; seed++) {
    const t = process.uptime();
    const { log, complaints } = await tell(
      seed,
      planOf(seed, Number(process.env.STEPS ?? 30)),
      !!process.env.LOG,
    );
    out.push(
      `seed ${seed} ${(process.uptime() - t).toFixed(1)} s\n` +
        (complaints.length || process.env.LOG
          ? `${log.join('\n')}\n!!! ${complaints.join('\n!!! ')}`
          : 'well'),
    );
  }
  require('fs').writeFileSync(process.env.OUT ?? '/tmp/model/out.txt', out.join('\n\n') + '\n');
}, 600_000);
