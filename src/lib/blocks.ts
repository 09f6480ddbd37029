import { steadyNow } from '@/platform/time';
import { ask } from './ask';
import { carryOut } from './carry-out';
import { atSignOut } from './store/session/session-memory';

const FRESH_MS = 120_000;

/** The people whom the user has blocked. `at`: when the server told; 0 when it has to be asked again. */
export const blockCache: { ids: ReadonlySet<string>; at: number } = { ids: new Set(), at: 0 };

/** Answers to what was asked before the last change tell of how things were. */
let changes = 0;

/** To be called after blocking or unblocking somebody. */
export function invalidateBlocks(): void {
  changes += 1;
  blockCache.at = 0;
}

// The next account has its own.
atSignOut(() => {
  invalidateBlocks();
  blockCache.ids = new Set();
});

export const areBlocksFresh = (): boolean => steadyNow() - blockCache.at < FRESH_MS;

/** Asks the server. A failure leaves things as they are: the next screen asks again. */
export async function refreshBlocks(): Promise<void> {
  const asked = changes;
  try {
    const { users } = await ask('GET /blocks');
    if (asked !== changes) return;
    Object.assign(blockCache, { ids: new Set(users.map(({ id }) => id)), at: steadyNow() });
  } catch {
    // Nobody asked for it.
  }
}

/** Blocks somebody, or ends that. Chats know it at their next opening, whether or not they reach the server. */
export async function setBlocked(userId: string, isBlocked: boolean): Promise<void> {
  try {
    if (isBlocked) await carryOut('POST /blocks', { body: { user_id: userId } });
    else await carryOut('DELETE /blocks/:id', { id: userId });
    const ids = new Set(blockCache.ids);
    if (isBlocked) ids.add(userId);
    else ids.delete(userId);
    blockCache.ids = ids;
  } finally {
    invalidateBlocks(); // a refusal or a lost answer: it may be so already
  }
}
