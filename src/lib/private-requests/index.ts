/** Requests that members write privately to a group's team. */
export * from './rules';
export * from './calls';
export { invalidatePrivateRequests, subscribePrivateRequests } from './invalidation';
export { privateRequestError } from './error-texts';
export { takeReturned, takeUnsent } from './unsent';
export type { PrivateRequestQueueRecord } from './session';
export {
  privateRequestQueueFor,
  startPrivateRequestSession,
  stopPrivateRequestSession,
  useOwnPrivateRequestsStore,
} from './own-requests';
export {
  refreshPrivateRequestsAfterReconnect,
  setPrivateRequestAccess,
  settlePrivateRequestEvent,
} from './access';
