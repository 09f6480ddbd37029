import { outboxAll } from '../../db';
import { useOwnPrivateRequestsStore } from '../../private-requests';

/** Whether signing out would delete something that the user wrote and the server doesn't have. */
export const hasUnsent = (): boolean =>
  outboxAll().length > 0 || useOwnPrivateRequestsStore.getState().queue.length > 0;
