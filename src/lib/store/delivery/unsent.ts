import { isStorageElsewhere } from '@/platform/sqlite-tabs';
import { isAnyClaimedElsewhere } from '@/platform/tab-claims';
import { hasPrivateRequestQueue, hasUnsentElsewhere, outboxAll } from '../../db';
import { pendingEdits } from '../pending-edits';

/** Whether signing out would delete something the user wrote, in any tab, that the server lacks. */
export async function hasUnsent(): Promise<boolean> {
  if (outboxAll().length > 0 || pendingEdits().length > 0 || (await isAnyClaimedElsewhere()))
    return true;
  // If a sleeping tab locks the storage, it may hold something unsent.
  const left = [hasUnsentElsewhere(), hasPrivateRequestQueue()];
  return (await Promise.all(left.map((one) => one.catch(isStorageElsewhere)))).includes(true);
}
