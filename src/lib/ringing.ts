import { steadyNow } from '@/platform/time';
import { ApiError } from './api-error';
import { ask } from './ask';
import { sessionMap } from './store/session/session-memory';

/** The user needs at least this long to answer on another device. */
export const REACH_MS = 5_000;
/** For calls that are repeated: another device may answer while one waits. */
export const SOON = { longestSilence: REACH_MS };
/** Nobody answers a call within this time. */
const SOONEST_ANSWER_MS = 500;

/**
 * Whether a call still rings. 'untold': the server doesn't name this call. 'unclear': it names
 * calls, but hasn't been seen to name this one.
 */
export type Ringing = 'yes' | 'no' | 'untold' | 'unclear';

/**
 * For each call, whether the server named it while it rang. The server may name all calls, some or
 * none, and names one at a time: "no call" ends only a call that it has named before.
 */
const named = sessionMap<string, boolean>();

const look = async (callId: string, announcedAt: number): Promise<Ringing> => {
  const { call } = await ask('GET /calls/incoming', undefined, SOON);
  if (call) {
    named.set(call.call_id, true);
    return call.call_id === callId ? 'yes' : 'untold';
  }
  if (!named.has(callId) && steadyNow() < announcedAt + SOONEST_ANSWER_MS) named.set(callId, false);
  const isNamed = named.get(callId);
  if (isNamed !== undefined) return isNamed ? 'no' : 'untold';
  return [...named.values()].includes(true) ? 'unclear' : 'untold';
};

/** Asks the server. Pass `announcedAt` when the call has just begun to ring. */
export const isRinging = (callId: string, announcedAt = -Infinity): Promise<Ringing> =>
  look(callId, announcedAt).catch((error: unknown) => {
    const isAnswered = error instanceof ApiError && error.code !== 'offline';
    if (isAnswered && !named.get(callId)) return 'untold';
    throw error;
  });
