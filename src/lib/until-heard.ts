import { steadyNow } from '@/platform/time';
import { getToken } from './api';
import { ApiError, isRefusal } from './api-error';

/** Nobody is held by a form for longer: the next press goes on from there. */
export const LONGEST_PRESS_MS = 60_000;

const FIRST_PAUSE_MS = 500;
const LONGEST_PAUSE_MS = 8_000;
/** For the last try. */
const LEAST_MS = 1_000;
/** A server that answers, but with a fault of its own, may be over it in a moment; waiting longer helps nobody. */
const LONGEST_FAULT_MS = 3_000;

export const pause = (ms: number) => new Promise<void>((end) => void setTimeout(end, ms));

/** Nobody can say whether it was carried out. */
export const unclear = () => new ApiError(0, 'unclear');
export const isUnclear = (error: unknown) => error instanceof ApiError && error.code === 'unclear';

/** An answer came, but none that says what became of the call. */
export const isFault = (error: unknown): error is ApiError =>
  error instanceof ApiError && error.code !== 'offline' && !isRefusal(error);

interface Patience {
  /** When somebody who waits for the answer is told that there is none, in milliseconds. Others hear it be it late. */
  patience?: number;
  /** Whoever it is said for: once they have signed out, nobody says it any more. */
  session?: string | null;
  /** It was said a moment ago, and its answer got lost. */
  isRepeated?: boolean;
}

/**
 * Says something to the server until there is an answer, which may be a refusal. The pauses between grow. `say` is told
 * what is left of the patience, in milliseconds.
 */
export async function untilHeard<Answer>(
  say: (left: number) => Promise<Answer>,
  { patience = Infinity, session = getToken(), isRepeated = false }: Patience = {},
): Promise<Answer> {
  const begin = steadyNow();
  const left = () => Math.max(patience - (steadyNow() - begin), LEAST_MS);
  let wait = isRepeated ? FIRST_PAUSE_MS : 0;
  for (;;) {
    if (wait > 0) await pause(Math.min(wait, left()));
    if (getToken() !== session) throw unclear();
    try {
      return await say(left());
    } catch (error) {
      if (isRefusal(error) || isUnclear(error)) throw error;
      const passed = steadyNow() - begin;
      if (patience < Infinity && isFault(error) && passed > LONGEST_FAULT_MS) throw error;
      if (passed > patience) throw unclear();
    }
    wait = Math.min(wait * 2 || FIRST_PAUSE_MS, LONGEST_PAUSE_MS);
  }
}
