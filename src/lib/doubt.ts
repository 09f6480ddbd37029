import { create } from 'zustand';
import { getToken } from './api';
import { ApiError, isRefusal } from './api-error';
import { send } from './ask';
import type { AnswerOf, DoubtfulCall, Given } from './records';
import { sessionMap } from './store/session/session-memory';

/**
 * What was sent once and never answered for: the server may have done it. It is looked up before anything else about the
 * same matter is sent, whatever was changed in between.
 */
const doubts = sessionMap<string, unknown>();

/** How many lost answers are being looked up now: the screen says so, and waits. */
export const useLookingUp = create<{ count: number }>(() => ({ count: 0 }));

const countLookUps = (by: 1 | -1) => useLookingUp.setState(({ count }) => ({ count: count + by }));

const FIRST_PAUSE_MS = 500;
const LONGEST_PAUSE_MS = 15_000;
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

export interface Deed<Before, Made> {
  /** Names the matter and never its content, as "payout" does: whoever corrects a letter still means the same. */
  about: string;
  /** How things stand before the call. What this asks of the server also shows that it can be reached. */
  before: () => Before | Promise<Before>;
  /** What the server has made since, or null; fails when that can't be told. */
  made: (before: Before) => Promise<Made | null>;
}

/** The call was never carried out: whoever sent it may do so again. */
export const notDone = () => new ApiError(0, 'not_done');
/** Nobody can say whether the call was carried out. */
const unclear = () => new ApiError(0, 'unclear');

/** Asks until the server answers; only a refusal to tell ends it. */
async function lookUp<Before, Made>(
  { made }: Deed<Before, Made>,
  before: Before,
  session: string | null,
): Promise<Made | null> {
  countLookUps(1);
  try {
    for (let wait = FIRST_PAUSE_MS; ; wait = Math.min(wait * 2, LONGEST_PAUSE_MS)) {
      await pause(wait);
      if (getToken() !== session) throw unclear();
      try {
        return await made(before);
      } catch (error) {
        if (isRefusal(error)) throw unclear();
      }
    }
  } finally {
    countLookUps(-1);
  }
}

/**
 * Sends what must not be done twice. When its answer is lost, this finds out what became of it as soon as the server can
 * be reached: what was done counts as answered, what wasn't fails with "not_done". A refusal is always thrown as it came.
 */
export async function once<Name extends DoubtfulCall, Before, Made>(
  name: Name,
  given: Given<Name>,
  deed: Deed<Before, Made>,
): Promise<AnswerOf<Name> | Made> {
  const session = getToken();
  const doubt = doubts.get(deed.about) as { before: Before } | undefined;
  // The first may still have been on its way when it was looked up.
  const late = doubt && (await deed.made(doubt.before));
  if (late != null) {
    doubts.delete(deed.about);
    return late;
  }
  const before = doubt ? doubt.before : await deed.before();
  if (getToken() !== session) throw unclear();
  try {
    const answer = await send(name, given);
    doubts.delete(deed.about);
    return answer;
  } catch (error) {
    if (isRefusal(error)) throw error;
    doubts.set(deed.about, { before });
  }
  const found = await lookUp(deed, before, session);
  if (found === null) throw notDone();
  doubts.delete(deed.about);
  return found;
}
