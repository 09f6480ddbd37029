import type { Done } from './contract';
import type { Need, Needs } from './needs';

/** A place on an outside platform where its user may put a code. */
export interface VerifyLocationRecord {
  key: string;
  label: string;
  instruction: string;
  /** The user must name the post or video that contains it. */
  needs_url: boolean;
  url_hint: string;
}

/** Newer servers may send others: then the user posts the code somewhere and has it checked. */
type VerifyMethod = 'dm_code' | 'bio_code' | 'manual' | (string & {});

/** An outside platform on which people can show that an account is theirs. */
export interface VerifyProviderRecord {
  id: string;
  name: string;
  method: VerifyMethod;
  /** Our account there that reads messages, without "@"; "" when there is none. */
  inbox: string;
  /** The user has to name the account first. */
  needs_target: boolean;
  target_label: string;
  target_hint: string;
  steps: string;
  /** What is counted there, such as followers; "" when nothing is. */
  metric_label: string;
  /** The first is the usual one. */
  locations: VerifyLocationRecord[];
}

export interface VerifiedAccountRecord {
  id: string;
  provider_id: string;
  handle: string;
  metric: number | null;
}

export interface VerifyAttemptRecord {
  id: string;
  code: string;
  /** "review": staff decide. */
  status: 'pending' | 'verified' | 'review' | 'declined';
  /** The values that apply to this attempt. */
  provider: Pick<VerifyProviderRecord, 'method' | 'inbox'>;
}

export interface VerifyProvidersAnswer {
  providers: VerifyProviderRecord[];
  accounts: VerifiedAccountRecord[];
}

export interface VerifyAttemptAnswer {
  attempt: VerifyAttemptRecord;
}

/** May hold only the attempt's status. */
export interface VerifyNewsAnswer {
  attempt: Pick<VerifyAttemptRecord, 'status'> & {
    id?: string;
    code?: string | null;
    provider?: VerifyAttemptRecord['provider'] | null;
  };
}

export interface VerificationCalls {
  'GET /verify/providers': { answer: VerifyProvidersAnswer };
  'POST /verify/start': {
    body: { provider: string; target: string; location: string };
    answer: VerifyAttemptAnswer;
    repeat: 'until answered';
  };
  'GET /verify/attempts/:id': { answer: VerifyNewsAnswer };
  'POST /verify/attempts/:id/check': {
    body: { location: string; content_url: string };
    answer: VerifyNewsAnswer;
    repeat: 'until answered';
  };
  'DELETE /verify/accounts/:id': { answer: Done; repeat: 'until answered' };
}

/** `completeVerification` fills in the other fields. */
const verifyProvidersNeeds = {
  providers: [{ id: 'text' }],
  accounts: [{ id: 'text', provider_id: 'text' }],
} satisfies Need<VerifyProvidersAnswer>;

const verifyNewsNeeds = {
  attempt: { status: 'text', code: ['perhaps', 'text'], provider: ['perhaps', {}] },
} satisfies Need<VerifyNewsAnswer>;

export const verificationAnswers = {
  'GET /verify/providers': verifyProvidersNeeds,
  'POST /verify/start': {
    attempt: { id: 'text', code: 'text', status: 'text', provider: {} },
  },
  'GET /verify/attempts/:id': verifyNewsNeeds,
  'POST /verify/attempts/:id/check': verifyNewsNeeds,
} satisfies Needs<VerificationCalls>;
