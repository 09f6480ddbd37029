import { ApiError } from '@/lib/api-error';

const LEFT = 'member_left';

export const hasLeft = (error: unknown): boolean =>
  error instanceof ApiError && error.code === LEFT;

/** For `catch`: a listed member that the server can't find has left. */
export const rethrowAsLeft = (error: unknown): never => {
  const isGone = error instanceof ApiError && error.code === 'user_not_found';
  throw isGone ? new ApiError(error.status, LEFT) : error;
};
