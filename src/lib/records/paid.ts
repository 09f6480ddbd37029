import type { Done } from './contract';
import { earningsBalanceNeeds, type EarningsBalance } from './earnings';
import type { Cents, Dollars } from './money';
import type { Need, Needs } from './needs';

export type PlanKind = 'month' | 'year' | 'once';

/** A community's paid membership, for its owner. */
export interface PaidSettingsRecord {
  /** False: payments aren't possible for now. */
  configured?: boolean;
  /** Null when it was never set up. */
  plan: { enabled: boolean; plans: { kind: PlanKind; amount: Cents }[] } | null;
  /** The platform's share of each payment. */
  fee_percent: number;
  /** Where people outside the app choose a plan and pay. */
  share_url: string;
  stats: { subscribers: number; gross_30d: Cents; net_30d: Cents };
  balance: EarningsBalance;
}

export interface PaidSubscriberRecord {
  /** Without it, the subscription can't be managed. */
  user_id?: string | null;
  name: string;
  plan: string;
  renews: boolean;
  ends_at?: number | null;
}

export interface PaidSubscribersAnswer {
  subscribers: PaidSubscriberRecord[];
}

/** What it costs the owner to remove somebody who has paid. */
export interface KickCostRecord {
  paid: boolean;
  /** Whether the owner's balance covers it. */
  enough: boolean;
  debit: Cents;
  refund: Cents;
}

export interface CancelRenewalAnswer {
  /** Whether any renewal was turned off, or how many. */
  cancelled: number | boolean;
}

export interface PaidCalls {
  'GET /chats/:id/paid': { answer: PaidSettingsRecord };
  'PUT /chats/:id/paid': {
    body: { plans?: { [Kind in PlanKind]?: Dollars | null }; enabled: boolean };
    answer: Done;
    repeat: 'freely';
  };
  'GET /chats/:id/paid/subscribers': { answer: PaidSubscribersAnswer };
  'POST /chats/:id/paid/cancel-renewal': {
    body: { user_ids: string[] };
    answer: CancelRenewalAnswer;
    repeat: 'after a look';
  };
  'GET /chats/:id/paid/kick-cost/:uid': { answer: KickCostRecord };
}

const paidSettingsNeeds = {
  plan: ['or null', { enabled: 'flag', plans: ['every', { kind: 'text', amount: 'number' }] }],
  fee_percent: 'number',
  share_url: 'text',
  stats: { subscribers: 'number', gross_30d: 'number', net_30d: 'number' },
  balance: earningsBalanceNeeds,
} satisfies Need<PaidSettingsRecord>;

const paidSubscriberNeeds = {
  name: 'text',
  plan: 'text',
  ends_at: ['perhaps', 'number'],
} satisfies Need<PaidSubscriberRecord>;

const paidSubscribersNeeds = {
  subscribers: [paidSubscriberNeeds],
} satisfies Need<PaidSubscribersAnswer>;

const kickCostNeeds = {
  paid: 'flag',
  enough: 'flag',
  debit: 'number',
  refund: 'number',
} satisfies Need<KickCostRecord>;

export const paidAnswers = {
  'GET /chats/:id/paid': paidSettingsNeeds,
  'GET /chats/:id/paid/subscribers': paidSubscribersNeeds,
  'POST /chats/:id/paid/cancel-renewal': {},
  'GET /chats/:id/paid/kick-cost/:uid': kickCostNeeds,
} satisfies Needs<PaidCalls>;
