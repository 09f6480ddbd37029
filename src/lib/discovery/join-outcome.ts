import { needsJoinForm } from '../api';
import { ApiError } from '../api-error';
import type { JoinResultRecord, JoinRuleRecord } from '../records';

/**
 * The result of asking to join, by any way in. Each screen that lets users join handles all of
 * these. Other failures stay errors: nothing was decided.
 */
export type JoinOutcome =
  | { kind: 'member' }
  /** The team has to approve it. */
  | { kind: 'pending' }
  /** Only subscribers may join. `isUnconfirmed`: the user's address may need confirming. */
  | { kind: 'needs_access'; isUnconfirmed: boolean }
  /** The user first has to link accounts of other services: one of these, or all. */
  | ({ kind: 'needs_verify' } & Requirements)
  | { kind: 'banned' }
  /** The user has to answer questions or accept rules. */
  | { kind: 'join_form'; refusal: ApiError }
  /** A status that is newer than this version of the app. */
  | { kind: 'other'; status: string };

export interface Requirements {
  match: 'any' | 'all';
  rules: readonly JoinRuleRecord[];
}

type Answer = Omit<JoinResultRecord, 'status'> & { status: string };

export function answeredJoin({ status, unavailable, match, rules }: Answer): JoinOutcome {
  switch (status) {
    case 'member':
    case 'pending':
    case 'banned':
      return { kind: status };
    case 'needs_verify':
      return { kind: status, match: match === 'any' ? match : 'all', rules: rules ?? [] };
    case 'needs_access':
      return { kind: status, isUnconfirmed: !!unavailable };
    default:
      return { kind: 'other', status };
  }
}

/** Returns null for failures after which the user can only try again. */
export function refusedJoin(error: unknown): JoinOutcome | null {
  if (!(error instanceof ApiError)) return null;
  if (needsJoinForm(error)) return { kind: 'join_form', refusal: error };
  return error.code === 'banned' ? { kind: 'banned' } : null;
}

/** The outcome of a call that joins: directly or through an invite link. */
export async function joinOutcome(call: Promise<Partial<Answer> | null>): Promise<JoinOutcome> {
  try {
    const answer = await call;
    return answeredJoin(answer as Answer);
  } catch (error) {
    const outcome = refusedJoin(error);
    if (outcome) return outcome;
    throw error;
  }
}
