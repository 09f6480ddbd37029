import { api } from './api';
import { ApiError } from './api-error';
import type { Expected } from './records';

const LONGEST_WAIT_MS = 30_000;

/**
 * What waits for the server fails as it does without a connection when no answer comes. On a connection that died
 * silently none ever would, and much waits for the call before it.
 */
export async function inTime<Answer>(
  work: Promise<Answer>,
  longestWait = LONGEST_WAIT_MS,
  giveUp?: () => void,
): Promise<Answer> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const silence = new Promise<never>((_, reject) => {
    timer = setTimeout(() => {
      reject(new ApiError(0, 'offline'));
      giveUp?.();
    }, longestWait);
  });
  try {
    return await Promise.race([work, silence]);
  } finally {
    clearTimeout(timer);
  }
}

/**
 * A server call with a time limit. One that took too long is called off: a phone has five connections to a server, and
 * as many calls without an answer would keep all others waiting for good.
 */
export function ask<Answer extends Expected = Expected>(
  ...[method, pathAndQuery, body, names]: Parameters<typeof api>
): Promise<Answer> {
  const call = new AbortController();
  return inTime(api<Answer>(method, pathAndQuery, body, names, call.signal), LONGEST_WAIT_MS, () =>
    call.abort(),
  );
}
