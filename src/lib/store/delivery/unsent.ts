import { hasPrivateRequestQueue, hasUnsentElsewhere, outboxAll } from '../../db';

/** Whether signing out would delete something that the user wrote, in any tab, and the server doesn't have. */
export async function hasUnsent(): Promise<boolean> {
  if (outboxAll().length > 0) return true;
  const left = [hasUnsentElsewhere(), hasPrivateRequestQueue()];
  return (await Promise.all(left.map((one) => one.catch(() => false)))).includes(true);
}
