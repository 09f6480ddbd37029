import { steadyNow } from '@/platform/time';
import { getToken } from './api';
import { ApiError, isRefusal } from './api-error';

/** Forms wait no longer than this; the next press continues from there. */
export const LONGEST_PRESS_MS = 60_000;

const FIRST_PAUSE_MS = 500;
const LONGEST_PAUSE_MS = 8_000;
/** The last try gets at least this long. */
const LEAST_MS = 1_000;
/** A server error may pass within a moment; waiting longer than this rarely helps. */
const LONGEST_FAULT_MS = 3_000;

export const pause = (ms: number) => new Promise<void>((end) => void setTimeout(end, ms));

/** The error for a call of which nobody knows whether it was carried out. */
export const unclear = () => new ApiError(0, 'unclear');
export const isUnclear = (error: unknown) => error instanceof ApiError && error.code === 'unclear';

/** A response came, but it doesn't tell whether the call was carried out. */
export const isFault = (error: unknown): error is ApiError =>
  error instanceof ApiError && error.code !== 'offline' && !isRefusal(error);

interface Patience {
  /** Milliseconds until the caller is told that there is no answer; by default never. */
  patience?: number;
  /** The token of the session that asked: retries end when it has signed out. */
  session?: string | null;
  /** The call was sent just before and its answer was lost, so the first try waits a little. */
  isRepeated?: boolean;
}

/**
 * Repeats a call until the server answers; a refusal counts as an answer. The pauses grow. `call`
 * receives the milliseconds that are left.
 */
export async function untilAnswered<Answer>(
  call: (left: number) => Promise<Answer>,
  { patience = Infinity, session = getToken(), isRepeated = false }: Patience = {},
): Promise<Answer> {
  const begin = steadyNow();
  const left = () => Math.max(patience - (steadyNow() - begin), LEAST_MS);
  let wait = isRepeated ? FIRST_PAUSE_MS : 0;
  for (;;) {
    if (wait > 0) await pause(Math.min(wait, left()));
    if (getToken() !== session) throw unclear();
    try {
      return await call(left());
    } catch (error) {
      if (isRefusal(error) || isUnclear(error)) throw error;
      const passed = steadyNow() - begin;
      if (patience < Infinity && isFault(error) && passed > LONGEST_FAULT_MS) throw error;
      if (passed > patience) throw unclear();
    }
    wait = Math.min(wait * 2 || FIRST_PAUSE_MS, LONGEST_PAUSE_MS);
  }
}
