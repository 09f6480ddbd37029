import { getToken } from './api';
import { ApiError, isRefusal } from './api-error';
import { send } from './ask';
import { LONGEST_LOOK_UP_MS } from './carry-out';
import { saying } from './checking';
import type { AnswerOf, DoubtfulCall, Given } from './records';
import { sessionMap } from './store/session/session-memory';
import { state } from './store/state';
import { isUnclear, unclear, untilHeard } from './until-heard';

interface Doubt {
  before: unknown;
  /** Each call that got no answer, as it was given. */
  sent: readonly object[];
}

/**
 * What was sent once and never answered for: the server may have done it, or may still do it. It is looked up before
 * anything else about the same matter is sent, whatever was changed in between.
 */
const doubts = sessionMap<string, Doubt>();

/** Whoever leaves a screen and comes back finds its form free, though the call from before may not be over. */
const underWay = sessionMap<string, { content: string; outcome: Promise<unknown> }>();

export interface Deed<Before, Made, Sent = unknown> {
  /**
   * Names the matter and never its content, as "payout" does: whoever corrects a letter still means the same. What may
   * be done side by side needs names of its own.
   */
  about: string;
  /** How things stand before the call. What this asks of the server also shows that it can be reached. */
  before: () => Before | Promise<Before>;
  /**
   * What the server has made since of what was `sent`, or null. An error that is given back is why it never will be
   * made; one that is thrown, that it can't be told.
   */
  made: (before: Before, sent: readonly Sent[]) => Promise<Made | ApiError | null>;
  /** `made` brings what it finds to what is written by now, and knows what belongs to something else. */
  corrects?: true;
}

/** For `before`, where the call itself tells what was: without a connection the look fails, and nothing sets out. */
export const unlessCutOff = (look: () => Promise<unknown>) => async () => {
  if (!state().online) await look();
};

type Entries<Entry> = () => Promise<readonly (Entry & { id: string })[]>;

/**
 * A deed that adds an entry to a list: it is known by being new there, and by `isIt` where others add to the list too.
 * When all that is new is otherwise, only the user can tell whose it is. Texts may come back a little changed.
 */
export const addition = <Entry, Sent>(
  about: string,
  list: Entries<Entry>,
  isIt: (entry: Entry, sent: Sent) => boolean = () => true,
): Deed<string[], Entry & { id: string }, Sent> => ({
  about,
  before: async () => (await list()).map(({ id }) => id),
  made: async (before, sent) => {
    const added = (await list()).filter(({ id }) => !before.includes(id));
    const found = added.find((entry) => sent.some((one) => isIt(entry, one)));
    if (!found && added.length > 0) throw unclear();
    return found ?? null;
  },
});

/** A deed after which an entry has left its list, as the decisions about what waits for one. */
export const departure = (id: string, list: Entries<unknown>): Deed<unknown, true> => ({
  about: id,
  before: list,
  made: async () => ((await list()).some((entry) => entry.id === id) ? null : true),
});

/** The call was never carried out: whoever sent it may do so again. */
export const notDone = () => new ApiError(0, 'not_done');
/** Something like it was carried out, but with other words: whoever sent both has to see which. */
export const doneBefore = () => new ApiError(0, 'done_before');

const isServerFault = (error: unknown) => error instanceof ApiError && error.status >= 500;

async function sendAndSettle<Name extends DoubtfulCall, Before, Made>(
  name: Name,
  given: Given<Name>,
  deed: Deed<Before, Made, Given<Name>>,
  content: string,
): Promise<AnswerOf<Name> | Made> {
  const { about, corrects = false } = deed;
  const session = getToken();
  const doubt = doubts.get(about);
  const sent = (doubt?.sent ?? []) as readonly Given<Name>[];
  const isSame = sent.every((one) => JSON.stringify(one) === content);
  const made = async (those: readonly Given<Name>[]) => {
    try {
      return await deed.made(before, those);
    } catch (error) {
      if (!isRefusal(error) && !isUnclear(error)) throw error;
      // The look was refused, not the call. Unless the server only wants to be left alone, the user decides from here on.
      if (!isRefusal(error) || error.status !== 429) doubts.delete(about);
      throw unclear();
    }
  };
  const take = (found: Made | ApiError): Made => {
    doubts.delete(about);
    if (found instanceof ApiError) throw found;
    if (!isSame && !corrects) throw doneBefore();
    return found;
  };
  const before = doubt ? (doubt.before as Before) : await deed.before();
  // The first may still have been on its way when it was looked up.
  const late = doubt ? await made(sent) : null;
  if (getToken() !== session) throw unclear();
  if (late !== null) return take(late);
  let failure: unknown;
  try {
    const answer = await send(name, given);
    doubts.delete(about);
    return answer;
  } catch (error) {
    if (isRefusal(error)) throw error;
    failure = error;
    if (getToken() !== session) throw unclear();
    doubts.set(about, { before, sent: [...sent, given] });
  }
  const look = untilHeard(() => made([...sent, given]), {
    patience: LONGEST_LOOK_UP_MS,
    session,
    isRepeated: true,
  });
  const found = await saying(
    look.catch(() => {
      throw unclear();
    }),
  );
  if (found === null) throw isServerFault(failure) ? failure : notDone();
  return take(found);
}

/**
 * Sends what must not be done twice. When its answer is lost, this finds out what became of it as soon as the server can
 * be reached: what was done counts as answered, what wasn't fails with "not_done", and what was changed and sent again
 * after all with "done_before". A refusal is always thrown as it came.
 */
export async function once<Name extends DoubtfulCall, Before, Made>(
  name: Name,
  given: Given<Name>,
  deed: Deed<Before, Made, Given<Name>>,
): Promise<AnswerOf<Name> | Made> {
  const { about } = deed;
  const content = JSON.stringify(given);
  const earlier = underWay.get(about);
  const inTurn = async () => {
    const settled = earlier?.outcome.then(
      () => true,
      () => false,
    );
    // Whoever left while it was looked up, and presses again, has to be told anew what takes so long.
    const isDone = settled && doubts.has(about) ? await saying(settled) : await settled;
    const isSame = earlier?.content === content;
    if (earlier && isDone && isSame) return earlier.outcome as Promise<AnswerOf<Name> | Made>;
    if (earlier && isDone && !deed.corrects) throw doneBefore();
    return sendAndSettle(name, given, deed, content);
  };
  const outcome = inTurn();
  underWay.set(about, { content, outcome });
  try {
    return await outcome;
  } finally {
    if (underWay.get(about)?.outcome === outcome) underWay.delete(about);
  }
}
