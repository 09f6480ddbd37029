import { t } from '@/i18n';
import { getToken } from './api';
import { ApiError, isRefusal } from './api-error';
import { send } from './ask';
import type { AnswerOf, DoubtfulCall, Given } from './records';
import { sessionMap } from './store/session/session-memory';
import { state } from './store/state';
import { toastWhile } from './toast';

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

const FIRST_PAUSE_MS = 500;
const LONGEST_PAUSE_MS = 8_000;
const LONGEST_LOOK_UP_MS = 60_000;
/** A server that answers, but with a fault of its own, may be over it in a moment; waiting longer helps nobody. */
const LONGEST_FAULT_MS = 3_000;
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

export interface Deed<Before, Made, Sent = unknown> {
  /**
   * Names the matter and never its content, as "payout" does: whoever corrects a letter still means the same. What may
   * be done side by side needs names of its own.
   */
  about: string;
  /** How things stand before the call. What this asks of the server also shows that it can be reached. */
  before: () => Before | Promise<Before>;
  /** What the server has made since of what was `sent`, or null; fails when that can't be told. */
  made: (before: Before, sent: readonly Sent[]) => Promise<Made | null>;
  /** `made` brings what it finds to what is written by now, and knows what belongs to something else. */
  corrects?: true;
}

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
/** Nobody can say whether the call was carried out. */
const unclear = () => new ApiError(0, 'unclear');
const isUnclear = (error: unknown) => error instanceof ApiError && error.code === 'unclear';
/** Something like it was carried out, but with other words: whoever sent both has to see which. */
const doneBefore = () => new ApiError(0, 'done_before');

const isFault = (error: unknown): error is ApiError =>
  error instanceof ApiError && error.status >= 500;

/** Asks until the server answers. Nobody is held by a form for longer than a minute: the next press looks again. */
async function untilHeard<Answer>(
  call: () => Promise<Answer>,
  session: string | null,
  patience = LONGEST_LOOK_UP_MS,
): Promise<Answer> {
  const begin = performance.now();
  for (let wait = FIRST_PAUSE_MS; ; wait = Math.min(wait * 2, LONGEST_PAUSE_MS)) {
    await pause(wait);
    if (getToken() !== session) throw unclear();
    try {
      return await call();
    } catch (error) {
      if (isRefusal(error) || isUnclear(error)) throw error;
      const passed = performance.now() - begin;
      if (isFault(error) && patience !== Infinity && passed > LONGEST_FAULT_MS) throw error;
      if (passed > patience) throw unclear();
    }
  }
}

/** Says so for as long as the answer is being looked for. */
const saying = <Answer>(look: Promise<Answer>) => toastWhile(t('api.looking_up'), look);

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
      if (isUnclear(error)) doubts.delete(about); // the user decides from here on
      throw error;
    }
  };
  const take = (found: Made): Made => {
    doubts.delete(about);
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
  const look = untilHeard(() => made([...sent, given]), session).catch((error: unknown) => {
    // `made` itself may find that it was refused; that the server wants to be left alone says nothing about it.
    throw isRefusal(error) && error.status !== 429 ? error : unclear();
  });
  const found = await saying(look);
  if (found === null) throw isFault(failure) ? failure : notDone();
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

/**
 * Repeats what may be repeated freely until the server answers: whose answer was lost has not failed. Without a
 * connection nobody waits for one, unless the patience has no end.
 */
export async function untilAnswered<Answer>(
  call: () => Promise<Answer>,
  patience?: number,
): Promise<Answer> {
  const session = getToken();
  const isCutOff = patience !== Infinity && !state().online;
  try {
    return await call();
  } catch (error) {
    if (isRefusal(error) || isCutOff) throw error;
  }
  return saying(untilHeard(call, session, patience));
}
