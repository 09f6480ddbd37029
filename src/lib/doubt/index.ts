import { t } from '@/i18n';
import { steadyNow } from '@/platform/time';
import { getToken } from '../api';
import { ApiError, isRefusal } from '../api-error';
import { inTime, send } from '../ask';
import { saying } from '../checking';
import type { Deed } from '../deeds';
import { errText, isAnswer } from '../error-texts';
import { tellDoubt } from '../look-again';
import type { AnswerOf, DoubtfulCall, Given } from '../records';
import { sessionMap } from '../store/session/session-memory';
import { state } from '../store/state';
import { toast, toastWhile } from '../toast';
import { isUnclear, pause, unclear } from '../until-heard';
import { keepDoubt, type KeptDoubt, keptDoubt, LONGEST_WORK_MS } from './kept-doubts';
import { type Kind, type Limit, limit, type Look, lookUp } from './look-up';

interface Doubt extends KeptDoubt {
  since: number;
  /** When the user was told that it went through after all. */
  toldAt?: number;
}

/**
 * What was sent once and never answered for: the server may have done it, or may still do it. It is looked up before
 * anything else about the same matter is sent, whatever was changed in between.
 */
const doubts = sessionMap<string, Doubt>();

function forget(about: string): void {
  doubts.delete(about);
  keepDoubt(about, null);
}

/** Whoever leaves a screen and comes back finds its form free, though the call from before may not be over. */
const underWay = sessionMap<string, { content: string; outcome: Promise<unknown> }>();

/** Something like it was carried out by an earlier press, perhaps with other words: its user has to see which. */
export const doneBefore = () => new ApiError(0, 'done_before');
export const isDoneBefore = (error: unknown): boolean =>
  error instanceof ApiError && error.code === 'done_before';

/** Whoever votes or forwards waits no longer for an answer. */
const LIGHT_SILENCE_MS = 10_000;
/** After a refusal, which the user waits for. */
const SHORT_LOOK_MS = 3_000;

const FOLLOWING_PAUSE_MS = 8_000;
/** Who was told that an earlier try went through may have looked away; after that, the same again is another wish. */
const REMEMBERED_MS = 5 * 60_000;

/** The user was told that nobody knows, and goes on. As soon as it is known they hear it. */
async function follow(about: string, doubt: Doubt, look: Look<unknown>, kind: Kind) {
  const { corrects, twice } = kind;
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
    if (underWay.has(about)) continue; // it may be what the next press has made, which looks for itself
    if (found === null) {
      if (steadyNow() - doubt.since > LONGEST_WORK_MS) forget(about);
      continue;
    }
    // A form that stands there still means what it has made: its next press corrects that.
    const isOver = found instanceof ApiError || (corrects && !twice);
    if (isOver) doubts.delete(about);
    else doubt.toldAt = steadyNow();
    keepDoubt(about, null);
    const went = twice && !corrects ? t('api.done_before') : t('api.went_through');
    toast(found instanceof ApiError ? errText(found) : went);
    return tellDoubt();
  }
}

function openDoubt(about: string): Doubt | undefined {
  const doubt = doubts.get(about);
  const isOver = doubt?.toldAt !== undefined && steadyNow() - doubt.toldAt > REMEMBERED_MS;
  if (isOver) doubts.delete(about);
  return isOver ? undefined : doubt;
}

async function press<Name extends DoubtfulCall, Before, Made>(
  name: Name,
  given: Given<Name>,
  deed: Deed<Before, Made, Given<Name>>,
  time: Limit,
): Promise<AnswerOf<Name> | Made> {
  const { about } = deed;
  const session = getToken();
  const look = async (before: Before, sent: readonly Given<Name>[], isOwn: boolean) => {
    if (getToken() !== session) throw unclear();
    try {
      return await deed.made(before, sent, isOwn);
    } catch (error) {
      const isTold = isUnclear(error) || (isRefusal(error) && error.status !== 429);
      if (!isTold) throw error;
      forget(about); // the look was refused, not the call: the user decides from here on
      throw unclear();
    }
  };
  const take = (found: Made | ApiError): Made => {
    forget(about);
    if (found instanceof ApiError) throw found;
    return found;
  };

  const closedOver = deed.spends && !doubts.has(about) ? keptDoubt(about) : undefined;
  const earlier = openDoubt(about) ?? closedOver;
  const tried = (earlier?.sent ?? []) as readonly Given<Name>[];
  if (earlier) {
    const lookForEarlier = () => look(earlier.before as Before, tried, false);
    let late = await time.within(lookForEarlier());
    if (late === null && deed.twice && !earlier.wasSought)
      late = await toastWhile(t('api.looking_up'), lookUp(lookForEarlier, deed, time));
    if (late !== null) {
      const found = take(late);
      if (!deed.corrects) throw doneBefore();
      return found;
    }
  }
  const before = await time.within(deed.before());
  if (getToken() !== session) throw unclear();
  const lookForOwn = () => look(before, [given], true);
  const doubt: Doubt = {
    before: earlier?.before ?? before,
    sent: [...tried, given],
    since: steadyNow(),
  };
  time.send();
  if (deed.spends) keepDoubt(about, doubt);
  try {
    const longestSilence = deed.light && LIGHT_SILENCE_MS;
    const answer = await time.within(send(name, given, { longestSilence }));
    forget(about);
    return answer;
  } catch (error) {
    if (getToken() !== session) throw unclear();
    if (isAnswer(error)) {
      // Browsers send a call again by themselves when its connection ends: this may be what the second one was told.
      const own = await inTime(lookForOwn(), SHORT_LOOK_MS).catch(() => null);
      if (own !== null) return take(own);
      if (deed.spends) keepDoubt(about, doubts.get(about) ?? null);
      throw error;
    }
  }
  doubts.set(about, doubt);
  const settle = async () => {
    const found = await lookUp(lookForOwn, deed, time);
    doubt.wasSought = !time.isOver();
    if (found === null) throw unclear();
    return take(found);
  };
  return saying(settle()).finally(
    () => void follow(about, doubt, () => look(before, [given], false), deed),
  );
}

/**
 * Sends what must not be done twice. When its answer is lost, this finds out what became of it:
 * - It succeeds only when what this press has sent is found, new since then and alike in all that can be seen of it.
 * - It says "not done" only of what has never left the device; a refusal is thrown as it came.
 * - What an earlier press has sent, and is found by this one, fails with "done before": nothing else is sent.
 * - Otherwise nobody knows ("unclear"), since the server may still be at work. That is told after a minute at the latest;
 *   the next press looks again before it sends anything.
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
    // Whoever left while it was looked up, and presses again, has to be told anew what takes so long.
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
