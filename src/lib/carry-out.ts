import { steadyNow } from '@/platform/time';
import { getToken } from './api';
import { isRefusal } from './api-error';
import { LONGEST_SILENCE_MS, send } from './ask';
import { announceCheck } from './checking';
import { isAnswer } from './error-texts';
import { transferred } from './media';
import type { AnswerOf, CallName, Given, RepeatableCall } from './records';
import { isRead } from './records/answers';
import { sessionMap } from './store/session/session-memory';
import { state } from './store/state';
import { LONGEST_PRESS_MS, unclear, untilAnswered } from './until-answered';

/** The error code that means "nothing left to do". Deletions get a 404 instead. */
const NOTHING_LEFT: Partial<Record<CallName, string>> = {
  'POST /chats/:id/leave': 'not_member',
  'POST /chats/:id/room/end': 'room_not_live',
  'POST /chats/:id/members/:uid/demote': 'user_not_found',
  'POST /admin/users/:uid/device-unlock': 'user_not_found',
  'POST /admin/users/:uid/device-link-unlock': 'user_not_found',
};

/** Their first refusal may have another reason, such as "already sent": the caller shows it. */
const HAS_OTHER_REASONS: ReadonlySet<CallName> = new Set<CallName>([
  'DELETE /chats/:id/scheduled/:sid',
  'POST /chats/:id/members/:uid/demote',
  'POST /admin/users/:uid/device-unlock',
  'POST /admin/users/:uid/device-link-unlock',
]);

const isNothingLeft = (name: RepeatableCall, error: unknown): boolean =>
  isRefusal(error) &&
  !isRead(name) &&
  (name.startsWith('DELETE ') ? error.status === 404 : error.code === NOTHING_LEFT[name]);

interface Insistence {
  patience?: number;
  /** Shows no notices: the user hasn't just pressed anything for it. */
  isSilent?: boolean;
}

/**
 * Repeats a call until it is answered. Only for questions, and for forms saved whole that are read
 * anew before each try: others may have changed them. Fails at once without a connection.
 */
export async function insist<Answer>(
  call: () => Promise<Answer>,
  callAgain: (left: number) => Promise<Answer> = call,
  { patience = LONGEST_PRESS_MS, isSilent = false }: Insistence = {},
): Promise<Answer> {
  const session = getToken();
  const isCutOff = patience < Infinity && !state().online;
  const begin = steadyNow();
  try {
    return await call();
  } catch (error) {
    if (isAnswer(error) || isCutOff) throw error;
  }
  const rest = patience - (steadyNow() - begin);
  const answer = untilAnswered(callAgain, { patience: rest, session, isRepeated: true });
  return isSilent ? answer : announceCheck(answer);
}

/** Repeats the upload of a picture until it is answered. Extra copies do no harm. */
export const carryPicture = <Answer>(transfer: () => Promise<Answer>): Promise<Answer> =>
  insist(() => transferred(transfer()));

interface Manner extends Insistence {
  longestSilence?: number;
  /** Fails when nothing is left to do, instead of counting it as done: the caller finds out why. */
  asksWhy?: boolean;
  onRepeat?: () => void;
}

/**
 * Sends a change until it is answered. For changes that stay the same however often they are sent,
 * such as deleting, leaving or marking. Settings that are saved whole go through `ask` or `insist`:
 * a repeat would undo what others have changed meanwhile.
 *
 * "Nothing left to do" counts as done, even at the first try: when a connection breaks, browsers
 * send a call again by themselves and report only the second answer.
 */
export function carryOut<Name extends RepeatableCall>(
  name: Name,
  given: Given<Name>,
  { longestSilence, asksWhy = false, onRepeat, ...insistence }: Manner = {},
): Promise<AnswerOf<Name>> {
  const callOnce = (isTrusted: boolean) => (left?: number) =>
    send(name, given, {
      longestSilence: longestSilence ?? (left && Math.min(left, LONGEST_SILENCE_MS)),
    }).catch((error: unknown) => {
      if (!isTrusted || !isNothingLeft(name, error)) throw error;
      return undefined as AnswerOf<Name>;
    });
  const callAgain = (left: number) => {
    onRepeat?.();
    return callOnce(!asksWhy)(left);
  };
  return insist(callOnce(!asksWhy && !HAS_OTHER_REASONS.has(name)), callAgain, insistence);
}

const latest = sessionMap<string, Promise<unknown>>();

/**
 * Sends the changes of one matter one after another: a repeat after a lost answer must not undo a
 * later change. Those that still wait when the session ends are dropped.
 */
export function inTurn<Answer>(about: string, work: () => Promise<Answer>): Promise<Answer> {
  const session = getToken();
  const begin = () => {
    if (getToken() !== session) throw unclear();
    return work();
  };
  const earlier = latest.get(about);
  const answer = earlier ? earlier.then(begin, begin) : work();
  latest.set(about, answer);
  return answer;
}
