import { steadyNow } from '@/platform/time';
import { ask } from './ask';
import { carryOut } from './carry-out';
import { atSignOut } from './store/session/session-memory';

const FRESH_MS = 120_000;

/** Users blocked by this user. `at`: when the server sent the list; 0 if it is outdated. */
export const blockCache: { ids: ReadonlySet<string>; at: number } = { ids: new Set(), at: 0 };

/** Counts changes: responses to requests from before the latest one are outdated. */
let changes = 0;

export function invalidateBlocks(): void {
  changes += 1;
  blockCache.at = 0;
}

atSignOut(() => {
  invalidateBlocks();
  blockCache.ids = new Set();
});

export const areBlocksFresh = (): boolean => steadyNow() - blockCache.at < FRESH_MS;

/** Fetches the list. After a failure the old one stays, and the next screen tries again. */
export async function refreshBlocks(): Promise<void> {
  const asked = changes;
  try {
    const { users } = await ask('GET /blocks');
    if (asked !== changes) return;
    Object.assign(blockCache, { ids: new Set(users.map(({ id }) => id)), at: steadyNow() });
  } catch {
    // Not started by the user, so no error is shown.
  }
}

/** Blocks or unblocks a user. Chats read the new list when they are next opened, even offline. */
export async function setBlocked(userId: string, isBlocked: boolean): Promise<void> {
  try {
    if (isBlocked) await carryOut('POST /blocks', { body: { user_id: userId } });
    else await carryOut('DELETE /blocks/:id', { id: userId });
    const ids = new Set(blockCache.ids);
    if (isBlocked) ids.add(userId);
    else ids.delete(userId);
    blockCache.ids = ids;
  } finally {
    invalidateBlocks(); // after a refusal or a lost answer too: it may have changed anyway
  }
}
