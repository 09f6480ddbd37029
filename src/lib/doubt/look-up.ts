import { ApiError } from '../api-error';
import type { Deed } from '../deeds';
import { isUnclear, LONGEST_PRESS_MS, pause, unclear } from '../until-answered';

/** How long a vote or a forwarded message is looked for after its call has failed. */
const LONGEST_LIGHT_MS = 5_000;
/**
 * The pauses before each look. What a second call would duplicate is looked for longer: the server
 * may still be at work.
 */
const PAUSES_MS = [500, 1_000, 1_500];
const LONG_PAUSES_MS = [...PAUSES_MS, 2_000, 3_000, 4_000, 4_000, 4_000];

/** The call never left the device, so it can safely be sent again. */
const notDone = () => new ApiError(0, 'not_done');

/** Ends a press in time, with "not done" or "unclear", and skips its remaining steps. */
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
    /** Call this before sending: from then on, a press that ends has an unknown result. */
    markSent: () => {
      isSent = true;
    },
  };
}
export type Limit = ReturnType<typeof limit>;

const isCutOff = (error: unknown) => error instanceof ApiError && error.code === 'offline';

export type Look<Made> = () => Promise<Made | ApiError | null>;
export type Kind = Pick<Deed<unknown, unknown>, 'corrects' | 'duplicates' | 'light'>;

/** Looks again and again until something is found; null once the user has waited long enough. */
async function search<Made>(
  look: Look<Made>,
  { duplicates, light }: Kind,
  isOver: () => boolean,
): Promise<Made | ApiError | null> {
  const pauses = duplicates && !light ? LONG_PAUSES_MS : PAUSES_MS;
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

/** Looks for what a call without an answer has made, for as long as the user may have to wait. */
export async function lookUp<Made>(
  look: Look<Made>,
  kind: Kind,
  time: Limit,
): Promise<Made | ApiError | null> {
  time.markSent();
  if (!kind.light) return time.within(search(look, kind, time.isOver));
  const brief = limit(LONGEST_LIGHT_MS);
  brief.markSent();
  try {
    return await time.within(brief.within(search(look, kind, brief.isOver)));
  } finally {
    brief.lift();
  }
}
