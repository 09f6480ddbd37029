import { api, ApiError } from './api';

const LONGEST_WAIT_MS = 30_000;

/**
 * A server call that fails as one without a connection does when no answer comes. On a connection that died
 * silently none ever would, and much in the store waits for the call before it.
 */
export async function ask<Answer = unknown>(...call: Parameters<typeof api>): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const silence = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new ApiError(0, 'offline')), LONGEST_WAIT_MS);
  });
  try {
    return await Promise.race([api<Answer>(...call), silence]);
  } finally {
    clearTimeout(timer);
  }
}
