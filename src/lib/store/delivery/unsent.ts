import { isAnyClaimedElsewhere, isStorageElsewhere } from '@/platform/sqlite-tabs';
import { hasPrivateRequestQueue, hasUnsentElsewhere, outboxAll } from '../../db';
import { pendingEdits } from '../pending-edits';

/** Whether signing out would delete something that the user wrote, in any tab, and the server doesn't have. */
export async function hasUnsent(): Promise<boolean> {
  if (outboxAll().length > 0 || pendingEdits().length > 0 || (await isAnyClaimedElsewhere()))
    return true;
  // A tab that sleeps on the storage keeps it from being read: there may be something then.
  const left = [hasUnsentElsewhere(), hasPrivateRequestQueue()];
  return (await Promise.all(left.map((one) => one.catch(isStorageElsewhere)))).includes(true);
}
