import { steadyNow } from '@/platform/time';
import { getToken } from './api';
import { isRefusal } from './api-error';
import { LONGEST_SILENCE_MS, send } from './ask';
import { saying } from './checking';
import { isAnswer } from './error-texts';
import { transferred } from './media';
import type { AnswerOf, CallName, Given, RepeatableCall } from './records';
import { isRead } from './records/answers';
import { sessionMap } from './store/session/session-memory';
import { state } from './store/state';
import { LONGEST_PRESS_MS, unclear, untilHeard } from './until-heard';

/** What a call is refused with when nothing is left to do. What was deleted just isn't found. */
const NOTHING_LEFT: Partial<Record<CallName, string>> = {
  'POST /chats/:id/leave': 'not_member',
  'POST /chats/:id/room/end': 'room_not_live',
  'POST /chats/:id/members/:uid/demote': 'user_not_found',
  'POST /admin/users/:uid/device-unlock': 'user_not_found',
  'POST /admin/users/:uid/device-link-unlock': 'user_not_found',
};

/** Here the first refusal may have another reason, which the caller tells: the message was sent, the admin has left. */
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
  /** Nobody has pressed anything for it just now, so nobody is told how it goes. */
  isSilent?: boolean;
}

/**
 * Says what may be said again until there is an answer: a question about what has just been changed, or a form that is
 * saved whole, if each time what others have made of it is read first. Without a connection nobody waits for it.
 */
export async function insist<Answer>(
  say: () => Promise<Answer>,
  sayAgain: (left: number) => Promise<Answer> = say,
  { patience = LONGEST_PRESS_MS, isSilent = false }: Insistence = {},
): Promise<Answer> {
  const session = getToken();
  const isCutOff = patience < Infinity && !state().online;
  const begin = steadyNow();
  try {
    return await say();
  } catch (error) {
    if (isAnswer(error) || isCutOff) throw error;
  }
  const rest = patience - (steadyNow() - begin);
  const answer = untilHeard(sayAgain, { patience: rest, session, isRepeated: true });
  return isSilent ? answer : saying(answer);
}

/** Hands a picture over until there is an answer. One that arrives twice harms nobody: what counts is which one is used. */
export const carryPicture = <Answer>(transfer: () => Promise<Answer>): Promise<Answer> =>
  insist(() => transferred(transfer()));

interface Manner extends Insistence {
  longestSilence?: number;
  /** That nothing is left to do is thrown, however late: the caller finds out why. */
  asksWhy?: boolean;
  /** Called before it is sent once more. */
  onRepeat?: () => void;
}

/**
 * For what is done by one press and stays done however often it is sent, as deleting, leaving or marking: whose answer
 * was lost has not failed, and is sent until there is one. What others may change meanwhile, as settings that are saved
 * whole, goes out through `ask`, or `insist`: repeated as it is, it would undo their change.
 *
 * That nothing is left to do counts as done from the first try on: when a line breaks, browsers send a call again by
 * themselves and tell only what became of the second.
 */
export function carryOut<Name extends RepeatableCall>(
  name: Name,
  given: Given<Name>,
  { longestSilence, asksWhy = false, onRepeat, ...insistence }: Manner = {},
): Promise<AnswerOf<Name>> {
  const say = (isTrusted: boolean) => (left?: number) =>
    send(name, given, {
      longestSilence: longestSilence ?? (left && Math.min(left, LONGEST_SILENCE_MS)),
    }).catch((error: unknown) => {
      if (!isTrusted || !isNothingLeft(name, error)) throw error;
      return undefined as AnswerOf<Name>;
    });
  const sayAgain = (left: number) => {
    onRepeat?.();
    return say(!asksWhy)(left);
  };
  return insist(say(!asksWhy && !HAS_OTHER_REASONS.has(name)), sayAgain, insistence);
}

const latest = sessionMap<string, Promise<unknown>>();

/**
 * Has the changes of one matter go out one after another: one that is sent again after a lost answer must not undo those
 * that follow. What still waits when the session ends is given up.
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
