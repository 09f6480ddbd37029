import { ApiError } from '../api-error';
import type { Deed } from '../deeds';
import { isUnclear, LONGEST_PRESS_MS, pause, unclear } from '../until-heard';

/** Whoever votes or forwards is held no longer than this once the call has failed. */
const LONGEST_LIGHT_MS = 5_000;
/** Between the looks for what became of a call; the server may still be at work on what stands there twice. */
const PAUSES_MS = [500, 1_000, 1_500];
const LONG_PAUSES_MS = [...PAUSES_MS, 2_000, 3_000, 4_000, 4_000, 4_000];

/** It never left the device: whoever sent it may do so again. */
const notDone = () => new ApiError(0, 'not_done');

/** Ends a wait in time: what would have followed is never begun. */
export function limit(ms = LONGEST_PRESS_MS) {
  let isOver = false;
  let isSent = false;
  let end: (error: ApiError) => void = () => undefined;
  const over = new Promise<never>((_, reject) => (end = reject));
  over.catch(() => undefined);
  const timer = setTimeout(() => {
    isOver = true;
    end(isSent ? unclear() : notDone());
  }, ms);
  return {
    isOver: () => isOver,
    within: <Answer>(work: Answer | Promise<Answer>) => Promise.race([work, over]),
    lift: () => clearTimeout(timer),
    /** From now on nobody knows what becomes of it. */
    send: () => {
      isSent = true;
    },
  };
}
export type Limit = ReturnType<typeof limit>;

const isCutOff = (error: unknown) => error instanceof ApiError && error.code === 'offline';

export type Look<Made> = () => Promise<Made | ApiError | null>;
export type Kind = Pick<Deed<unknown, unknown>, 'corrects' | 'twice' | 'light'>;

/** Looks until something is found, or (null) until nobody should wait any longer. */
async function search<Made>(
  look: Look<Made>,
  { twice, light }: Kind,
  isOver: () => boolean,
): Promise<Made | ApiError | null> {
  const pauses = twice && !light ? LONG_PAUSES_MS : PAUSES_MS;
  for (let turn = 0; !isOver(); turn += 1) {
    await pause(pauses[turn] ?? pauses.at(-1)!);
    const isLast = turn >= pauses.length - 1;
    try {
      const found = await look();
      if (found !== null || isLast) return found;
    } catch (error) {
      if (isUnclear(error)) throw error;
      if (isLast && (light || !isCutOff(error))) return null;
    }
  }
  return null;
}

/** Looks for what became of a call that got no answer, for as long as somebody may wait for it. */
export async function lookUp<Made>(
  look: Look<Made>,
  kind: Kind,
  time: Limit,
): Promise<Made | ApiError | null> {
  time.send();
  if (!kind.light) return time.within(search(look, kind, time.isOver));
  const brief = limit(LONGEST_LIGHT_MS);
  brief.send();
  try {
    return await time.within(brief.within(search(look, kind, brief.isOver)));
  } finally {
    brief.lift();
  }
}
