import { needsJoinForm } from '../api';
import { ApiError } from '../api-error';
import type { JoinResultRecord, JoinRuleRecord } from '../records';

/**
 * What comes of wishing to join, whichever way in was taken. Each screen that lets people join carries out all of
 * these; whatever else goes wrong stays an error, and has decided nothing.
 */
export type JoinOutcome =
  | { kind: 'member' }
  /** Somebody of the team decides. */
  | { kind: 'pending' }
  /** Only subscribers get in. Their address may be known there and not confirmed yet. */
  | { kind: 'needs_access'; isUnconfirmed: boolean }
  /** Accounts elsewhere have to be shown first: one of these, or all. */
  | ({ kind: 'needs_verify' } & Requirements)
  | { kind: 'banned' }
  /** There are questions to answer, or rules to accept. */
  | { kind: 'join_form'; refusal: ApiError }
  /** A word that came into use after this version of the app. */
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

/** Null for a failure, after which one can only try again. */
export function refusedJoin(error: unknown): JoinOutcome | null {
  if (!(error instanceof ApiError)) return null;
  if (needsJoinForm(error)) return { kind: 'join_form', refusal: error };
  return error.code === 'banned' ? { kind: 'banned' } : null;
}

/** What came of a call that lets people in: joining itself, or an invite link. */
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
