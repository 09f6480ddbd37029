import { ApiError } from '../api-error';

/** Errors that the server would return, thrown without a request. */
export const unavailable = () => new ApiError(403, 'private_request_unavailable');
export const inactive = () => new ApiError(409, 'private_request_inactive');

/** The first message may have arrived; only the server's list can tell. */
export const UNCONFIRMED = 'private_request_reconcile_pending';
export const unconfirmed = () => new ApiError(409, UNCONFIRMED);
