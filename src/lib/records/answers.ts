/*
 * Checks server answers against descriptions of the fields they must have, looked up by the call's
 * name. The record modules contribute their descriptions to one table. `fit` walks value and
 * description together and passes damage upwards as a marker until a list drops the entry, an
 * optional field becomes null or `readAnswer` throws. The value passed in isn't modified: intact
 * parts are returned as they are, changed ones as copies.
 */
import { badAnswer } from '../api-error';
import { academyAnswers } from './academy';
import { accessAnswers } from './access';
import { accountAnswers } from './account';
import { adAnswers } from './ad';
import { adminPlatformAnswers } from './admin-platform';
import { adminReviewAnswers } from './admin-review';
import { adminVerificationAnswers } from './admin-verification';
import type { AnswerOf, CallName, Calls } from './calls';
import { cardAnswers } from './card';
import { chatAnswers } from './chat';
import { companyAnswers } from './company';
import { isRecord } from './complete';
import { courseAnswers } from './course';
import { courseManagementAnswers } from './course-management';
import { deviceLinkAnswers } from './device-link';
import { earningsAnswers } from './earnings';
import { emojiAnswers } from './emoji';
import { exploreAnswers } from './explore';
import { filterAnswers } from './filter';
import { historyAnswers } from './history';
import { insightsAnswers } from './insights';
import { joiningAnswers } from './joining';
import { logAnswers } from './log';
import { mediaAnswers } from './media';
import { memberAnswers } from './member';
import { messageAnswers } from './message';
import type { Needs } from './needs';
import { paidAnswers } from './paid';
import { pollAnswers } from './poll';
import { pricingAnswers } from './pricing';
import { privateRequestAnswers } from './private-request';
import { reportAnswers } from './report';
import { securityAnswers } from './security';
import { signInAnswers } from './sign-in';
import { signalAnswers } from './signal';
import { storageAnswers } from './storage';
import { userAnswers } from './user';
import { verificationAnswers } from './verification';
import { voiceAnswers } from './voice';
import { walletAnswers } from './wallet';

/** The required fields of each call's answer. */
const NEEDS = {
  ...accessAnswers,
  ...accountAnswers,
  ...chatAnswers,
  ...adAnswers,
  ...adminPlatformAnswers,
  ...pollAnswers,
  ...userAnswers,
  ...signalAnswers,
  ...messageAnswers,
  ...reportAnswers,
  ...adminReviewAnswers,
  ...joiningAnswers,
  ...verificationAnswers,
  ...adminVerificationAnswers,
  ...cardAnswers,
  ...companyAnswers,
  ...courseAnswers,
  ...courseManagementAnswers,
  ...deviceLinkAnswers,
  ...earningsAnswers,
  ...emojiAnswers,
  ...exploreAnswers,
  ...filterAnswers,
  ...historyAnswers,
  ...insightsAnswers,
  ...logAnswers,
  ...mediaAnswers,
  ...memberAnswers,
  ...paidAnswers,
  ...pricingAnswers,
  ...privateRequestAnswers,
  ...securityAnswers,
  ...signInAnswers,
  ...storageAnswers,
  ...voiceAnswers,
  ...walletAnswers,
  ...academyAnswers,
} satisfies Needs<Calls>;

/**
 * A string names a kind in `KINDS`, null accepts anything, and an object lists required fields. An
 * array describes a list, or starts with "perhaps", "or null" or "every".
 */
type AnyNeed = string | null | readonly unknown[] | { readonly [field: string]: unknown };

/**
 * A symbol can't be confused with content: null and undefined are valid results of `fit`, and
 * parsed JSON contains no symbols.
 */
const DAMAGED = Symbol('damaged');

const KINDS: Record<string, string> = {
  text: 'string',
  id: 'string',
  number: 'number',
  flag: 'boolean',
};

/**
 * Returns the value without damaged list entries, or `DAMAGED`; the value itself if it is intact.
 */
function fit(value: unknown, need: AnyNeed): unknown {
  // Must come before the general check, which accepts only strings as ids. 42 becomes "42" here,
  // while 42 in a "text" field is damaged.
  if (need === 'id' && typeof value === 'number') return String(value);
  if (typeof need === 'string') return typeof value === KINDS[need] ? value : DAMAGED;
  if (need === null) return value;
  if (Array.isArray(need)) {
    const [first, second] = need as [AnyNeed, AnyNeed?];
    if (first === 'perhaps') {
      const found = value == null ? value : fit(value, second!);
      // An optional "every" list stays damaged instead of turning into null. As null it would look
      // unset, and saving it back would lose the real entries.
      const isSavedWhole = Array.isArray(second) && second[0] === 'every';
      return found === DAMAGED && !isSavedWhole ? null : found;
    }
    // Stricter than "perhaps": a missing field isn't null, so undefined goes on to the inner
    // check.
    if (first === 'or null') return value === null ? null : fit(value, second!);
    if (!Array.isArray(value)) return DAMAGED;
    const isWhole = first === 'every';
    const read = value.map((item) => fit(item, isWhole ? second! : first));
    // An empty list passes here. The same array is returned unless an item was converted, so the
    // comparison one level up sees no change and copies nothing.
    if (!read.includes(DAMAGED)) return read.every((item, i) => item === value[i]) ? value : read;
    const kept = read.filter((item) => item !== DAMAGED);
    // With ["text"], ["a", 5] becomes ["a"] and [5] is damaged. With ["every", "text"], both are
    // damaged.
    return isWhole || kept.length === 0 ? DAMAGED : kept; // an unreadable list isn't an empty one
  }
  if (!isRecord(value)) return DAMAGED;
  let whole = value;
  for (const [field, inner] of Object.entries(need)) {
    const found = fit(value[field], inner as AnyNeed);
    // One unreadable required field spoils the whole record. Fields that the description doesn't
    // name are left as they were sent.
    if (found === DAMAGED) return DAMAGED;
    if (found === value[field]) continue;
    // Copied once, at the first changed field; later changes go into the same copy.
    if (whole === value) whole = { ...value };
    whole[field] = found;
  }
  return whole;
}

/** Whether the app reads the answer's content. */
export const isRead = (name: CallName): boolean =>
  !!(NEEDS as Partial<Record<CallName, AnyNeed>>)[name];

/** Checks an answer once, on arrival. After that, its required fields exist. */
export function readAnswer<Name extends CallName>(name: Name, answer: unknown): AnswerOf<Name> {
  const need = (NEEDS as Partial<Record<CallName, AnyNeed>>)[name];
  // Without a description the result is undefined, whatever arrived. `isRead` tells such calls
  // apart.
  const read = need === undefined ? undefined : fit(answer, need);
  if (read === DAMAGED) throw badAnswer();
  return read as AnswerOf<Name>;
}
