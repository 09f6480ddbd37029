import { api } from './api';
import type { UsersAnswer } from './records';
import { atSignOut } from './store/session-memory';

const FRESH_MS = 120_000;

/** The people whom the user has blocked. `at`: when the server told; 0 when it has to be asked again. */
export const blockCache: { ids: ReadonlySet<string>; at: number } = { ids: new Set(), at: 0 };

/** To be called after blocking or unblocking somebody. */
export function invalidateBlocks(): void {
  blockCache.at = 0;
}

// The next account has its own.
let account = 0;
atSignOut(() => {
  account += 1;
  Object.assign(blockCache, { ids: new Set(), at: 0 });
});

export const areBlocksFresh = (): boolean => Date.now() - blockCache.at < FRESH_MS;

/** Asks the server. A failure leaves things as they are: the next screen asks again. */
export async function refreshBlocks(): Promise<void> {
  const asked = account;
  try {
    const answer = await api<UsersAnswer | null>('GET', '/blocks');
    if (asked !== account || !Array.isArray(answer?.users)) return;
    Object.assign(blockCache, { ids: new Set(answer.users.map(({ id }) => id)), at: Date.now() });
  } catch {
    // Nobody asked for it.
  }
}
