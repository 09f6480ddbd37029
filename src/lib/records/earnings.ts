import type { Done, YesNo } from './contract';
import type { AnyId } from './ids';
import type { Cents, Dollars } from './money';
import type { Need, Needs } from './needs';

export interface EarningsBalance {
  /** Below 0 after a refund or a dispute. */
  available: Cents;
  pending: Cents;
  /** Held back until the platform has checked it. */
  flagged?: Cents | null;
}

/** Whether an account is trusted, and which conditions it meets. */
export interface TrustRecord {
  trusted: boolean;
  /** Days for which a payment is held. */
  hold_days?: number | null;
  /** Withdrawals are suspended. */
  blocked: boolean;
  /** "approved", "pending" or "rejected"; anything else means never requested. */
  kyc: string;
  checks: Partial<Record<'kyc' | 'age' | 'payers' | 'disputes', boolean>>;
  need_days?: number | null;
  need_payers?: number | null;
  payers?: number | null;
}

export interface KycRecord {
  full_name?: string | null;
  country?: string | null;
  payout_method?: string | null;
  status: string;
  note?: string;
}

export interface PayoutMethodRecord {
  key: string;
  name: string;
  fee_fixed: Cents;
  fee_percent: number;
  hint?: string;
}

/** A request for a withdrawal. The transfer is `amount` less `fee`. */
export interface PayoutRecord {
  id: string;
  amount: Cents;
  fee?: Cents | null;
  method_name?: string;
  created_at?: number | null;
  note?: string;
  /** "pending", "paid" or "rejected", which returns the amount to the balance. */
  status: string;
}

export interface EarningsLedgerRecord {
  /**
   * "payout", "payout_reversed", "refund", "dispute_fee", "adjust"; others are shown as they are.
   */
  kind: string;
  at?: number | null;
  amount: Cents;
}

export interface EarningsRecord {
  balance: EarningsBalance;
  min_payout: Cents;
  /** The platform's share, already deducted. */
  fee_percent?: number | null;
  trust: TrustRecord;
  kyc?: KycRecord | null;
  methods: PayoutMethodRecord[];
  payouts: PayoutRecord[];
  ledger: EarningsLedgerRecord[];
}

/** The recipient. A deleted account may have lost any of these. */
export interface StaffOwnerRecord {
  name?: string;
  username?: string;
  email?: string;
}

/** A withdrawal as platform staff see it. */
export interface StaffPayoutRecord extends PayoutRecord, StaffOwnerRecord {
  full_name?: string | null;
  country?: string | null;
  details?: string;
}

export type PayoutTrust = 'auto' | 'trusted' | 'blocked';

/** An owner's verification as platform staff see it. */
export interface StaffKycRecord extends KycRecord, StaffOwnerRecord {
  user_id: string;
  /** Absent counts as "auto". */
  payout_trust?: PayoutTrust;
}

/** What a member has paid for a community, as platform staff see it. */
export interface MembershipPaymentRecord {
  id: AnyId;
  amount: Cents;
  /** "year", "once"; any other is a month. */
  kind?: string;
  disputed?: YesNo;
  created_at?: number | null;
  /** Empty or absent once the community is deleted. */
  chat_title?: string;
  owner_name?: string;
  owner_id?: string;
  /** Reasons for suspicion, separated by commas. */
  flags?: string | null;
  /** Kept back from the owner's balance. */
  hold: boolean;
}

export interface EarningsCalls {
  'GET /earnings': { answer: EarningsRecord };
  'POST /earnings/kyc': {
    body: { full_name: string; country: string; payout_method: string };
    answer: Done;
    repeat: 'after a look';
  };
  'POST /earnings/payout': {
    body: { amount: Dollars; method: string; details: string };
    answer: Done;
    repeat: 'after a look';
  };
  'GET /admin/payouts': { answer: { payouts: StaffPayoutRecord[] } };
  'POST /admin/payouts/:id': {
    body: { paid: boolean; note: string };
    answer: Done;
    repeat: 'after a look';
  };
  'GET /admin/kyc': { answer: { kyc: StaffKycRecord[] } };
  'POST /admin/kyc/:uid': {
    body: { approve: boolean; note?: string };
    answer: Done;
    repeat: 'after a look';
  };
  'POST /admin/owners/:uid/trust': {
    body: { trust: 'blocked' | 'auto' | 'trusted' };
    answer: Done;
    repeat: 'until answered';
  };
  'GET /admin/payments': { answer: { payments: MembershipPaymentRecord[] } };
  'POST /admin/payments/:id': { body: { hold: boolean }; answer: Done; repeat: 'until answered' };
}

export const earningsBalanceNeeds = {
  available: 'number',
  pending: 'number',
  flagged: ['perhaps', 'number'],
} satisfies Need<EarningsBalance>;

const trustNeeds = {
  checks: {},
  hold_days: ['perhaps', 'number'],
  need_days: ['perhaps', 'number'],
  need_payers: ['perhaps', 'number'],
  payers: ['perhaps', 'number'],
} satisfies Need<TrustRecord>;

const payoutMethodNeeds = {
  key: 'text',
  name: 'text',
  fee_fixed: 'number',
  fee_percent: 'number',
} satisfies Need<PayoutMethodRecord>;

const payoutNeeds = {
  id: 'text',
  amount: 'number',
  fee: ['perhaps', 'number'],
  created_at: ['perhaps', 'number'],
  status: 'text',
} satisfies Need<PayoutRecord>;

const earningsLedgerNeeds = {
  at: ['perhaps', 'number'],
  amount: 'number',
} satisfies Need<EarningsLedgerRecord>;

const kycNeeds = {
  full_name: ['perhaps', 'text'],
  country: ['perhaps', 'text'],
  payout_method: ['perhaps', 'text'],
} satisfies Need<KycRecord>;

const earningsNeeds = {
  balance: earningsBalanceNeeds,
  min_payout: 'number',
  fee_percent: ['perhaps', 'number'],
  trust: trustNeeds,
  kyc: ['perhaps', kycNeeds],
  methods: [payoutMethodNeeds],
  payouts: [payoutNeeds],
  ledger: [earningsLedgerNeeds],
} satisfies Need<EarningsRecord>;

const staffKycNeeds = { user_id: 'text', status: 'text' } satisfies Need<StaffKycRecord>;

const membershipPaymentNeeds = {
  id: 'id',
  amount: 'number',
  created_at: ['perhaps', 'number'],
  flags: ['perhaps', 'text'],
} satisfies Need<MembershipPaymentRecord>;

export const earningsAnswers = {
  'GET /earnings': earningsNeeds,
  'GET /admin/payouts': { payouts: [payoutNeeds] },
  'GET /admin/kyc': { kyc: [staffKycNeeds] },
  'GET /admin/payments': { payments: [membershipPaymentNeeds] },
} satisfies Needs<EarningsCalls>;
