import { setTimeout as wait } from 'node:timers/promises';

/** Half a minute at the least: waiting costs nothing once the check holds, and a busy machine takes its time. */
const TRIES = 6_000;

/** Tries again until the check holds: disk and network take their time. */
export async function eventually(check: () => unknown): Promise<void> {
  for (let tries = 1; ; tries += 1) {
    try {
      await check();
      return;
    } catch (error) {
      if (tries === TRIES) throw error;
    }
    await wait(5);
  }
}
