import { t } from '@/i18n';
import { getToken } from './api';
import { ApiError, isRefusal } from './api-error';
import { send } from './ask';
import type { AnswerOf, DoubtfulCall, Given } from './records';
import { sessionMap } from './store/session/session-memory';
import { toastWhile } from './toast';

interface Doubt {
  before: unknown;
  since: number;
}

/**
 * What was sent once and never answered for: the server may have done it. It is looked up before anything else about the
 * same matter is sent, whatever was changed in between.
 */
const doubts = sessionMap<string, Doubt>();

/** No call is on its way for longer. What is there later may have come from somewhere else. */
const LATEST_ARRIVAL_MS = 300_000;

function openDoubt(about: string): Doubt | undefined {
  const doubt = doubts.get(about);
  if (!doubt || performance.now() - doubt.since < LATEST_ARRIVAL_MS) return doubt;
  doubts.delete(about);
  return undefined;
}

const FIRST_PAUSE_MS = 500;
const LONGEST_PAUSE_MS = 8_000;
const LONGEST_LOOK_UP_MS = 60_000;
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

/** Asks until the server answers. Nobody is held by a form for longer than a minute: the next press looks again. */
async function lookUp<Before, Made>(
  { made }: Deed<Before, Made>,
  before: Before,
  session: string | null,
): Promise<Made | null> {
  const begin = performance.now();
  for (let wait = FIRST_PAUSE_MS; ; wait = Math.min(wait * 2, LONGEST_PAUSE_MS)) {
    await pause(wait);
    if (getToken() !== session) throw unclear();
    try {
      return await made(before);
    } catch (error) {
      if (isRefusal(error) || performance.now() - begin > LONGEST_LOOK_UP_MS) throw unclear();
    }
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
  const doubt = openDoubt(deed.about);
  // The first may still have been on its way when it was looked up.
  const late = doubt && (await deed.made(doubt.before as Before));
  if (late != null) {
    doubts.delete(deed.about);
    return late;
  }
  const before = doubt ? (doubt.before as Before) : await deed.before();
  if (getToken() !== session) throw unclear();
  try {
    const answer = await send(name, given);
    doubts.delete(deed.about);
    return answer;
  } catch (error) {
    if (isRefusal(error)) throw error;
    doubts.set(deed.about, { before, since: performance.now() });
  }
  const found = await toastWhile(t('api.looking_up'), lookUp(deed, before, session));
  if (found === null) throw notDone();
  doubts.delete(deed.about);
  return found;
}
