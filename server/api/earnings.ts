import type {
  EarningsBalance,
  EarningsLedgerRecord,
  KycRecord,
  PayoutMethodRecord,
  PayoutRecord,
  PayoutTrust,
  PlanKind,
  TrustRecord,
} from '../../src/lib/records';
import { type Cents, cents, dollars, toCents } from '../../src/lib/records/money';
import { demandPlatformAdmin } from '../access';
import { flag, maybe, number, one, text } from '../checks';
import { refuse, route } from '../router';
import { inWorld, type World } from '../world';

const DAY = 86_400_000;
const NEED_DAYS = 60;
const NEED_PAYERS = 20;
const HOLD_DAYS = { new: 14, trusted: 3 };
/** A year's payment reaches an account that isn't trusted yet in so many parts, a month apart. */
const PARTS = 3;

/** The platform's share of each payment. */
export const FEE_PERCENT = 10;
const MIN_PAYOUT = cents(2000);

const METHODS: PayoutMethodRecord[] = [
  { key: 'bank', name: 'Bank transfer', fee_fixed: cents(300), fee_percent: 0 },
  { key: 'usdt', name: 'USDT', fee_fixed: cents(100), fee_percent: 1 },
  { key: 'spaceremit', name: 'SpaceRemit', fee_fixed: cents(0), fee_percent: 2 },
  {
    key: 'cash',
    name: 'Cash pickup',
    fee_fixed: cents(0),
    fee_percent: 0,
    hint: 'Name, city and phone number',
  },
];

/** What a member has paid for a community. */
interface Payment {
  owner: string;
  chat: string;
  payer: string;
  plan: PlanKind;
  amount: Cents;
  at: number;
  /** Platform staff look into it first. */
  isHeld?: boolean;
  isDisputed?: boolean;
}

interface Payout extends PayoutRecord {
  owner: string;
  details: string;
}

interface Owner {
  ledger: EarningsLedgerRecord[];
  kyc: KycRecord | null;
  trust: PayoutTrust;
}

const paymentsOf = inWorld((): Payment[] => []);
const payoutsOf = inWorld((): Payout[] => []);
const ownersOf = inWorld(() => new Map<string, Owner>());

function ownerOf(world: World, account: string): Owner {
  const owner = ownersOf(world).get(account) ?? { ledger: [], kyc: null, trust: 'auto' };
  ownersOf(world).set(account, owner);
  return owner;
}

const sum = (amounts: number[]): Cents => cents(amounts.reduce((all, amount) => all + amount, 0));
const afterFee = ({ amount }: Payment): Cents =>
  cents(amount - Math.round((amount * FEE_PERCENT) / 100));

const paidTo = (world: World, owner: string) =>
  paymentsOf(world).filter((payment) => payment.owner === owner);

/** Somebody has paid for a community. */
export const earn = (world: World, payment: Payment) => void paymentsOf(world).push(payment);

/** What else changes an owner's balance. */
export function bookEarnings(
  world: World,
  owner: string,
  { at = world.now(), ...line }: Omit<EarningsLedgerRecord, 'at'> & { at?: number },
) {
  const { ledger } = ownerOf(world, owner);
  ledger.push({ ...line, at });
  ledger.sort((a, b) => b.at - a.at);
}

export const hasEarnings = (world: World, account: string): boolean =>
  paidTo(world, account).length > 0;

/** What a community was paid in the last 30 days, before and after the platform's share. */
export function lastMonth(world: World, chat: string): { gross: Cents; net: Cents } {
  const since = world.now() - 30 * DAY;
  const payments = paymentsOf(world).filter((one) => one.chat === chat && one.at > since);
  return { gross: sum(payments.map(({ amount }) => amount)), net: sum(payments.map(afterFee)) };
}

function trustOf(world: World, account: string): TrustRecord {
  const { kyc, trust } = ownerOf(world, account);
  const payments = paidTo(world, account);
  const payers = new Set(payments.map(({ payer }) => payer)).size;
  const first = Math.min(...payments.map(({ at }) => at));
  const checks = {
    kyc: kyc?.status === 'approved',
    age: world.now() - first >= NEED_DAYS * DAY,
    payers: payers >= NEED_PAYERS,
    disputes: payments.filter(({ isDisputed }) => isDisputed).length * 100 <= payments.length,
  };
  const trusted = trust === 'trusted' || (trust === 'auto' && Object.values(checks).every(Boolean));
  return {
    trusted,
    hold_days: trusted ? HOLD_DAYS.trusted : HOLD_DAYS.new,
    blocked: trust === 'blocked',
    kyc: kyc?.status ?? 'none',
    checks,
    need_days: NEED_DAYS,
    need_payers: NEED_PAYERS,
    payers,
  };
}

export function earningsBalance(world: World, account: string): Required<EarningsBalance> {
  const { trusted, hold_days: holdDays } = trustOf(world, account);
  const free = (payment: Payment): number => {
    const days = (world.now() - payment.at) / DAY - holdDays;
    if (days < 0) return 0;
    const parts = payment.plan === 'year' && !trusted ? PARTS : 1;
    const arrived = Math.min(parts, 1 + Math.floor(days / 30));
    return Math.floor((afterFee(payment) * arrived) / parts);
  };
  const payments = paidTo(world, account);
  const counted = payments.filter(({ isHeld }) => !isHeld);
  const freed = sum(counted.map(free));
  return {
    available: cents(freed + sum(ownerOf(world, account).ledger.map(({ amount }) => amount))),
    pending: cents(sum(counted.map(afterFee)) - freed),
    flagged: sum(payments.filter(({ isHeld }) => isHeld).map(afterFee)),
  };
}

const payoutRecord = ({ owner: _, details: __, ...payout }: Payout): PayoutRecord => payout;

/** Takes the amount out of the owner's balance until platform staff have decided. */
export function requestPayout(
  world: World,
  owner: string,
  { amount, method: key, details }: { amount: Cents; method: string; details: string },
  at = world.now(),
): Payout {
  const method = METHODS.find((one) => one.key === key) ?? refuse(400, 'bad_payout_method');
  const fee = method.fee_fixed + Math.round((amount * method.fee_percent) / 100);
  const payout = {
    id: world.newId('po_'),
    owner,
    amount,
    fee: cents(Math.min(amount, fee)),
    method_name: method.name,
    created_at: at,
    note: '',
    status: 'pending',
    details,
  };
  payoutsOf(world).unshift(payout);
  bookEarnings(world, owner, { kind: 'payout', amount: cents(0 - amount), at });
  return payout;
}

export function decidePayout(
  world: World,
  id: string,
  { paid, note = '' }: { paid: boolean; note?: string },
  at = world.now(),
) {
  const payout = payoutsOf(world).find((one) => one.id === id) ?? refuse(404, 'payout_not_found');
  if (payout.status !== 'pending') refuse(409, 'payout_decided');
  Object.assign(payout, { status: paid ? 'paid' : 'rejected', note });
  if (!paid)
    bookEarnings(world, payout.owner, { kind: 'payout_reversed', amount: payout.amount, at });
}

/** Verifies an owner, asks for it, or turns it down. */
export function setKyc(world: World, owner: string, kyc: KycRecord) {
  ownerOf(world, owner).kyc = kyc;
}

const person = (world: World, id: string) => {
  const { name = '', username = '', email = '' } = world.accounts.get(id) ?? {};
  return { name, username, email };
};

export const earningsRoutes = [
  route('GET', '/earnings', {}, ({ world, me }) => ({
    balance: earningsBalance(world, me),
    min_payout: MIN_PAYOUT,
    fee_percent: FEE_PERCENT,
    trust: trustOf(world, me),
    kyc: ownerOf(world, me).kyc,
    methods: METHODS,
    payouts: payoutsOf(world)
      .filter(({ owner }) => owner === me)
      .map(payoutRecord),
    ledger: ownerOf(world, me).ledger,
  })),

  route(
    'POST',
    '/earnings/kyc',
    { body: { full_name: text(0, 120), country: text(0, 60), payout_method: text(0, 300) } },
    ({ world, me, body }) => {
      if (world.features.payments !== true) refuse(403, 'feature_disabled');
      if (ownerOf(world, me).kyc?.status === 'approved') refuse(409, 'kyc_done');
      if (Object.values(body).some((field) => field.trim() === '')) refuse(400, 'bad_kyc');
      setKyc(world, me, { ...body, status: 'pending', note: '' });
      return {};
    },
  ),

  route(
    'POST',
    '/earnings/payout',
    { body: { amount: number(0, 1e9), method: text(1, 40), details: text(0, 400) } },
    ({ world, me, body }) => {
      if (world.features.payments !== true) refuse(403, 'feature_disabled');
      const { blocked, checks } = trustOf(world, me);
      if (blocked) refuse(403, 'payouts_blocked');
      if (!checks.kyc) refuse(403, 'kyc_required');
      const waits = payoutsOf(world).some((one) => one.owner === me && one.status === 'pending');
      if (waits) refuse(409, 'payout_pending');
      if (body.details.trim().length < 5) refuse(400, 'payout_details_required');
      const amount = toCents(dollars(body.amount));
      if (amount < MIN_PAYOUT) refuse(400, 'payout_too_small');
      if (amount > earningsBalance(world, me).available) refuse(400, 'payout_over_balance');
      requestPayout(world, me, { ...body, amount });
      return {};
    },
  ),

  route('GET', '/admin/payouts', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return {
      payouts: payoutsOf(world).map(({ owner, details, ...payout }) => {
        const { full_name = '', country = '' } = ownerOf(world, owner).kyc ?? {};
        return { ...payout, ...person(world, owner), full_name, country, details };
      }),
    };
  }),

  route(
    'POST',
    '/admin/payouts/:id',
    { body: { paid: flag, note: text(0, 300) } },
    ({ world, me, at, body }) => {
      demandPlatformAdmin(world, me);
      decidePayout(world, at.id, body);
      return {};
    },
  ),

  route('GET', '/admin/kyc', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return {
      kyc: [...ownersOf(world)].flatMap(([id, { kyc, trust }]) =>
        kyc ? [{ ...kyc, user_id: id, ...person(world, id), payout_trust: trust }] : [],
      ),
    };
  }),

  route(
    'POST',
    '/admin/kyc/:uid',
    { body: { approve: flag, note: maybe(text(0, 300)) } },
    ({ world, me, at, body: { approve, note = '' } }) => {
      demandPlatformAdmin(world, me);
      const kyc = ownersOf(world).get(at.uid)?.kyc ?? refuse(404, 'user_not_found');
      setKyc(world, at.uid, { ...kyc, status: approve ? 'approved' : 'rejected', note });
      return {};
    },
  ),

  route(
    'POST',
    '/admin/owners/:uid/trust',
    { body: { trust: one('auto', 'trusted', 'blocked') } },
    ({ world, me, at, body }) => {
      demandPlatformAdmin(world, me);
      ownerOf(world, at.uid).trust = body.trust;
      return {};
    },
  ),
];
