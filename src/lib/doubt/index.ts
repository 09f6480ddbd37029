import { t } from '@/i18n';
import { steadyNow } from '@/platform/time';
import { getToken } from '../api';
import { ApiError, isRefusal } from '../api-error';
import { inTime, send } from '../ask';
import { announceCheck } from '../checking';
import type { Deed } from '../deeds';
import { errText, isAnswer } from '../error-texts';
import type { AnswerOf, DoubtfulCall, Given } from '../records';
import { reloadViews } from '../reload-views';
import { sessionMap } from '../store/session/session-memory';
import { state } from '../store/state';
import { toast, toastWhile } from '../toast';
import { isUnclear, pause, unclear } from '../until-answered';
import { keepDoubt, type KeptDoubt, keptDoubt, LONGEST_WORK_MS } from './kept-doubts';
import { type Kind, type Limit, limit, type Look, lookUp } from './look-up';

interface Doubt extends KeptDoubt {
  since: number;
  /** When the user was told that it went through after all. */
  toldAt?: number;
}

/**
 * The calls that got no answer, by matter: the server may have done them, or may still do them. The
 * next press about the same matter looks for them before it sends anything, even if the form has
 * been changed since.
 */
const doubts = sessionMap<string, Doubt>();

/**
 * Presses in progress, by matter. Their screen may be closed, so that the form can be sent again.
 */
const underWay = sessionMap<string, { content: string; outcome: Promise<unknown> }>();

/** An earlier press went through, perhaps with other words: the user has to look at the result. */
export const doneBefore = () => new ApiError(0, 'done_before');
export const isDoneBefore = (error: unknown): boolean =>
  error instanceof ApiError && error.code === 'done_before';

/** How long a vote or a forwarded message waits for its answer. */
const LIGHT_SILENCE_MS = 10_000;
/** How long the look after a refusal may take: the user is waiting. */
const SHORT_LOOK_MS = 3_000;

const FOLLOWING_PAUSE_MS = 8_000;
/**
 * For this long after the user was told that it went through, the same press counts as a repeat.
 */
const REMEMBERED_MS = 5 * 60_000;

function forget(about: string): void {
  doubts.delete(about);
  keepDoubt(about, null);
}

/** The doubt about this matter, also one from before the app was closed. */
function openDoubt({ about, spends }: { about: string; spends?: true }): KeptDoubt | undefined {
  const doubt = doubts.get(about);
  if (!doubt) return spends ? keptDoubt(about) : undefined;
  const isOver = doubt.toldAt !== undefined && steadyNow() - doubt.toldAt > REMEMBERED_MS;
  if (isOver) doubts.delete(about);
  return isOver ? undefined : doubt;
}

/**
 * Ends the doubt about a matter with what was found: the result, or the reason why there never will
 * be one.
 */
function settle<Made>(about: string, found: Made | ApiError): Made {
  forget(about);
  if (found instanceof ApiError) throw found;
  return found;
}

/**
 * `made`, for the account that pressed. Ends the doubt if the server refuses to show the result.
 */
function lookFor<Before, Made, Sent>({ about, made }: Deed<Before, Made, Sent>) {
  const session = getToken();
  return async (...given: Parameters<typeof made>): Promise<Made | ApiError | null> => {
    if (getToken() !== session) throw unclear();
    try {
      return await made(...given);
    } catch (error) {
      const isFinal = isUnclear(error) || (isRefusal(error) && error.status !== 429);
      if (!isFinal) throw error;
      forget(about);
      throw unclear();
    }
  };
}

/**
 * Looks for the result of an earlier press, for longer if the server may still be working on it.
 */
async function findEarlier<Made>(
  look: Look<Made>,
  { wasSought }: KeptDoubt,
  kind: Kind,
  time: Limit,
): Promise<Made | ApiError | null> {
  const found = await time.within(look());
  if (found !== null || !kind.duplicates || wasSought) return found;
  return toastWhile(t('api.looking_up'), lookUp(look, kind, time));
}

/** After an "unclear" result, keeps looking and tells the user as soon as the result is known. */
async function follow(about: string, doubt: Doubt, look: Look<unknown>, kind: Kind): Promise<void> {
  const { corrects, duplicates } = kind;
  const session = getToken();
  const isOpen = () => doubts.get(about) === doubt && getToken() === session;
  while (isOpen()) {
    await pause(FOLLOWING_PAUSE_MS);
    if (!isOpen() || underWay.has(about) || !state().online) continue;
    const found = await look().catch((error: unknown) =>
      isUnclear(error) ? unclear() : undefined,
    );
    const isSettled = !isOpen() && !isUnclear(found); // by another press
    if (getToken() !== session || isSettled || found === undefined) continue;
    if (underWay.has(about)) continue; // a new press may have made this, and looks for itself
    if (found === null) {
      if (steadyNow() - doubt.since > LONGEST_WORK_MS) forget(about);
      continue;
    }
    // If the form is still open, its next press is about the same thing, and corrects it.
    const isOver = found instanceof ApiError || (corrects && !duplicates);
    if (isOver) doubts.delete(about);
    else doubt.toldAt = steadyNow();
    keepDoubt(about, null);
    const success = duplicates && !corrects ? t('api.done_before') : t('api.went_through');
    toast(found instanceof ApiError ? errText(found) : success);
    return reloadViews();
  }
}

async function press<Name extends DoubtfulCall, Before, Made>(
  name: Name,
  given: Given<Name>,
  deed: Deed<Before, Made, Given<Name>>,
  time: Limit,
): Promise<AnswerOf<Name> | Made> {
  const { about } = deed;
  const session = getToken();
  const look = lookFor(deed);

  // 1. Look for an earlier try.
  const earlier = openDoubt(deed);
  const tried = (earlier?.sent ?? []) as readonly Given<Name>[];
  if (earlier) {
    const lookForEarlier = () => look(earlier.before as Before, tried, false);
    const found = await findEarlier(lookForEarlier, earlier, deed, time);
    if (found !== null) {
      const made = settle(about, found);
      if (!deed.corrects) throw doneBefore();
      return made;
    }
  }

  // 2. Note how things stand.
  const before = await time.within(deed.before());
  if (getToken() !== session) throw unclear();
  const doubt: Doubt = {
    before: earlier?.before ?? before,
    sent: [...tried, given],
    since: steadyNow(),
  };
  const lookForOwn = () => look(before, [given], true);

  // 3. Send.
  time.markSent();
  if (deed.spends) keepDoubt(about, doubt);
  try {
    const longestSilence = deed.light && LIGHT_SILENCE_MS;
    const answer = await time.within(send(name, given, { longestSilence }));
    forget(about);
    return answer;
  } catch (error) {
    if (getToken() !== session) throw unclear();
    if (isAnswer(error)) {
      // 4. Refused: this may answer the browser's own repeat, sent when a connection broke.
      const found = await inTime(lookForOwn(), SHORT_LOOK_MS).catch(() => null);
      if (found !== null) return settle(about, found);
      if (deed.spends) keepDoubt(about, doubts.get(about) ?? null);
      throw error;
    }
  }

  // 5. No answer: look for the result, and keep following it afterwards.
  doubts.set(about, doubt);
  const findOwn = async () => {
    const found = await lookUp(lookForOwn, deed, time);
    doubt.wasSought = !time.isOver();
    if (found === null) throw unclear();
    return settle(about, found);
  };
  return announceCheck(findOwn()).finally(
    () => void follow(about, doubt, () => look(before, [given], false), deed),
  );
}

/**
 * Sends a call that must not be done twice. If its answer is lost, it finds out what came of it:
 * - Succeeds only if it finds what this press has sent: new since then and equal in all that shows.
 * - Throws "not done" only if the call never left the device. A refusal is thrown as it came.
 * - Throws "done before", and sends nothing, if it finds what an earlier press has sent.
 * - Otherwise throws "unclear" after a minute at most: the server may still be working on it.
 *   The next press looks again before it sends anything.
 */
export async function once<Name extends DoubtfulCall, Before, Made>(
  name: Name,
  given: Given<Name>,
  deed: Deed<Before, Made, Given<Name>>,
): Promise<AnswerOf<Name> | Made> {
  const { about } = deed;
  const content = JSON.stringify(given);
  const earlier = underWay.get(about);
  const time = limit();
  const afterEarlier = async () => {
    if (!earlier) return press(name, given, deed, time);
    const first = earlier.outcome as Promise<AnswerOf<Name> | Made>;
    // The notice of the first check went with its screen: the user has to hear again
    // why it takes so long.
    const answer = doubts.has(about) ? toastWhile(t('api.looking_up'), first) : first;
    if (earlier.content === content) return answer;
    const failure = await answer.then(
      () => null,
      (error: unknown) => error,
    );
    if (!deed.corrects && failure === null) throw doneBefore();
    if (!deed.corrects && isUnclear(failure)) throw failure;
    return press(name, given, deed, time);
  };
  const outcome = afterEarlier();
  underWay.set(about, { content, outcome });
  try {
    return await outcome;
  } finally {
    time.lift();
    if (underWay.get(about)?.outcome === outcome) underWay.delete(about);
  }
}
