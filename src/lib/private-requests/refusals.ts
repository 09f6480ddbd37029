import { ApiError } from '../api-error';

/** What the server would say, without asking it. */
export const unavailable = () => new ApiError(403, 'private_request_unavailable');
export const inactive = () => new ApiError(409, 'private_request_inactive');
