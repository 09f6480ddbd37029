import { api, ApiError } from './api';
import type { Expected } from './records';

const LONGEST_WAIT_MS = 30_000;

/**
 * What waits for the server fails as it does without a connection when no answer comes. On a connection that died
 * silently none ever would, and much waits for the call before it.
 */
export async function inTime<Answer>(
  work: Promise<Answer>,
  longestWait = LONGEST_WAIT_MS,
): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const silence = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new ApiError(0, 'offline')), longestWait);
  });
  try {
    return await Promise.race([work, silence]);
  } finally {
    clearTimeout(timer);
  }
}

/** A server call with a time limit. */
export const ask = <Answer extends Expected = Expected>(
  ...call: Parameters<typeof api>
): Promise<Answer> => inTime(api<Answer>(...call));
