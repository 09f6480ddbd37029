import { setTimeout as wait } from 'node:timers/promises';

/** At least 30 seconds: a busy machine may need them, and a check that holds ends the wait. */
const TRIES = 6_000;

/** Repeats the check until it holds, since disk and network take their time. */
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
