/*
 * Keeps the money side of paid communities: payments received, each owner's ledger of other
 * changes, verification data and payout requests. A balance isn't stored but worked out on
 * request, from the payments after the platform's share and a holding time, plus the signed sum of
 * the ledger. The trust rules set that holding time and decide whether a yearly payment arrives in
 * parts. A payout request takes its amount out through the ledger at once, and a rejection books
 * it back. Sums are done in cents, so dollars from the pricing and the payout form are converted
 * first.
 */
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
import { number, text } from '../checks';
import { refuse, route } from '../router';
import { inWorld, type World } from '../world';
import { payoutText } from '../world/pricing';

const DAY = 86_400_000;
/** An account that isn't trusted yet gets a yearly payment in this many monthly parts. */
const PARTS = 3;

/** The payout methods on offer. */
const methodsOf = (world: World, lang?: unknown): PayoutMethodRecord[] =>
  world.pricing.payout_methods
    .filter(({ enabled }) => enabled)
    .map(({ key, name, hint, fee_fixed_usd: fixed, fee_percent }) => ({
      key,
      name: payoutText(name, lang),
      fee_fixed: toCents(fixed),
      fee_percent,
      ...(hint !== '' && { hint: payoutText(hint, lang) }),
    }));

/** What a member has paid for a community. */
export interface Payment {
  id: string;
  owner: string;
  chat: string;
  payer: string;
  plan: PlanKind;
  /**
   * The full price paid, before the platform's share; afterFee derives what the owner gets.
   */
  amount: Cents;
  at: number;
  /** The platform's share at that time. */
  feePercent: number;
  /** Held until staff have checked it. */
  isHeld?: boolean;
  isDisputed?: boolean;
  /** Reasons for suspicion, for the staff. */
  flags?: string[];
}

/**
 * The two extra fields stay on the server: payoutRecord drops them before a payout goes to the
 * client.
 */
interface Payout extends PayoutRecord {
  owner: string;
  details: string;
}

interface Owner {
  /**
   * Signed changes, newest first: a payout is negative, its reversal positive. Payments don't
   * belong here, or the balance would count them twice.
   */
  ledger: (EarningsLedgerRecord & { at: number })[];
  kyc: KycRecord | null;
  trust: PayoutTrust;
}

export const paymentsOf = inWorld((): Payment[] => []);
/** Newest first. */
export const payoutsOf = inWorld((): Payout[] => []);
export const ownersOf = inWorld(() => new Map<string, Owner>());

/**
 * Stores the default entry on first use, so callers get the live object and may change its ledger
 * or verification in place.
 */
export function ownerOf(world: World, account: string): Owner {
  const owner = ownersOf(world).get(account) ?? { ledger: [], kyc: null, trust: 'auto' };
  ownersOf(world).set(account, owner);
  return owner;
}

const sum = (amounts: number[]): Cents => cents(amounts.reduce((all, amount) => all + amount, 0));
/**
 * Rounds the fee and not the net, so that the two add up to the amount: 999 cents at 10% give a
 * fee of 100 and a net of 899.
 */
const afterFee = ({ amount, feePercent }: Payment): Cents =>
  cents(amount - Math.round((amount * feePercent) / 100));

const paidTo = (world: World, owner: string) =>
  paymentsOf(world).filter((payment) => payment.owner === owner);

/** Records a payment for a community. */
export const earn = (world: World, payment: Omit<Payment, 'id' | 'feePercent'>) =>
  void paymentsOf(world).push({
    id: world.newId('pm_'),
    feePercent: world.pricing.platform_fee_percent,
    ...payment,
  });

/** Records any other change of an owner's balance. */
export function bookEarnings(
  world: World,
  owner: string,
  { at = world.now(), ...line }: Omit<EarningsLedgerRecord, 'at'> & { at?: number },
) {
  const { ledger } = ownerOf(world, owner);
  ledger.push({ ...line, at });
  // An entry may carry an earlier time than those already booked, so appending alone wouldn't keep
  // the order. Entries with equal times stay in the order of booking.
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

function trustOf(world: World, account: string) {
  const { kyc, trust } = ownerOf(world, account);
  const { pricing } = world;
  const payments = paidTo(world, account);
  const payers = new Set(payments.map(({ payer }) => payer)).size;
  // Without payments this is Infinity, which makes the age below minus infinity, so a new account
  // fails the age check.
  const first = Math.min(...payments.map(({ at }) => at));
  // At most 1% of the payments may be disputed: one dispute fails with 99 payments and passes with
  // 100. Without payments, 0 <= 0 passes.
  const checks = {
    kyc: kyc?.status === 'approved',
    age: world.now() - first >= pricing.trusted_min_days * DAY,
    payers: payers >= pricing.trusted_min_payers,
    disputes: payments.filter(({ isDisputed }) => isDisputed).length * 100 <= payments.length,
  };
  // A trust of 'trusted' overrides the checks and 'blocked' rules trust out; only 'auto' depends
  // on the checks, all of which must pass. The payout route still asks for approved verification,
  // even with 'trusted'.
  const trusted = trust === 'trusted' || (trust === 'auto' && Object.values(checks).every(Boolean));
  return {
    trusted,
    hold_days: trusted ? pricing.payout_hold_trusted_days : pricing.payout_hold_new_days,
    blocked: trust === 'blocked',
    kyc: kyc?.status ?? 'none',
    checks,
    need_days: pricing.trusted_min_days,
    need_payers: pricing.trusted_min_payers,
    payers,
  } satisfies TrustRecord;
}

export function earningsBalance(world: World, account: string): Required<EarningsBalance> {
  const { trusted, hold_days: holdDays } = trustOf(world, account);
  // The cents of one payment that have left the holding time. A part is free as soon as the hold
  // ends, and another after each further 30 days. A yearly payment with a net of 1000 cents gives
  // an untrusted owner 333, then 666 after 30 days and 1000 after 60.
  const free = (payment: Payment): number => {
    const days = (world.now() - payment.at) / DAY - holdDays;
    if (days < 0) return 0;
    const parts = payment.plan === 'year' && !trusted ? PARTS : 1;
    // Capped at the number of parts, so an old payment never yields more than its net.
    const arrived = Math.min(parts, 1 + Math.floor(days / 30));
    return Math.floor((afterFee(payment) * arrived) / parts);
  };
  const payments = paidTo(world, account);
  // Held payments count neither as available nor as pending; they show up only as flagged.
  const counted = payments.filter(({ isHeld }) => !isHeld);
  const freed = sum(counted.map(free));
  // Pending is the counted net minus what is free, so cents lost to rounding down in a part stay
  // pending until the last part. Ledger entries have no holding time and act on the available sum
  // at once.
  return {
    available: cents(freed + sum(ownerOf(world, account).ledger.map(({ amount }) => amount))),
    pending: cents(sum(counted.map(afterFee)) - freed),
    flagged: sum(payments.filter(({ isHeld }) => isHeld).map(afterFee)),
  };
}

const payoutRecord = (
  { owner: _, details: __, ...payout }: Payout,
  lang: unknown,
): PayoutRecord => ({
  ...payout,
  method_name: payoutText(payout.method_name ?? '', lang),
});

/** Takes the amount out of the owner's balance until platform staff have decided. */
export function requestPayout(
  world: World,
  owner: string,
  { amount, method: key, details }: { amount: Cents; method: string; details: string },
  at = world.now(),
): Payout {
  const method =
    methodsOf(world).find((one) => one.key === key) ?? refuse(400, 'bad_payout_method');
  // The fee is for information and is capped at the amount in the record: with 100 cents fixed and
  // 2%, a payout of 5000 has a fee of 200. The ledger is charged the amount alone, without the fee
  // on top.
  const fee = method.fee_fixed + Math.round((amount * method.fee_percent) / 100);
  const payout = {
    id: world.newId('po_'),
    owner,
    amount,
    ...(fee > 0 && { fee: cents(Math.min(amount, fee)) }),
    method_name: method.name,
    created_at: at,
    note: '',
    status: 'pending',
    details,
  };
  // At the front, which keeps the list newest first.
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
  // A payout is decided once; otherwise a second rejection would book the amount back again.
  if (payout.status !== 'pending') refuse(409, 'payout_decided');
  Object.assign(payout, { status: paid ? 'paid' : 'rejected', note });
  // A paid one needs no entry, since the request has already taken the amount out.
  if (!paid)
    bookEarnings(world, payout.owner, { kind: 'payout_reversed', amount: payout.amount, at });
}

/** Sets the state of an owner's verification. */
export function setKyc(world: World, owner: string, kyc: KycRecord) {
  ownerOf(world, owner).kyc = kyc;
}

export const earningsRoutes = [
  route('GET', '/earnings', {}, ({ world, me, request: { headers } }) => ({
    balance: earningsBalance(world, me),
    min_payout: toCents(world.pricing.payout_min_usd),
    fee_percent: world.pricing.platform_fee_percent,
    trust: trustOf(world, me),
    kyc: ownerOf(world, me).kyc,
    methods: methodsOf(world, headers['x-lang']),
    payouts: payoutsOf(world)
      .filter(({ owner }) => owner === me)
      .map((payout) => payoutRecord(payout, headers['x-lang'])),
    ledger: ownerOf(world, me).ledger,
  })),

  route(
    'POST',
    '/earnings/kyc',
    { body: { full_name: text(0, 120), country: text(0, 60), payout_method: text(0, 300) } },
    ({ world, me, body }) => {
      if (world.features.payments !== true) refuse(403, 'feature_disabled');
      if (ownerOf(world, me).kyc?.status === 'approved') refuse(409, 'kyc_done');
      // The body rules let empty fields through, so blank ones are turned away here. A pending or
      // rejected application may be sent again and replaces the earlier one.
      if (Object.values(body).some((field) => field.trim() === '')) refuse(400, 'bad_kyc');
      setKyc(world, me, { ...body, status: 'pending', note: '' });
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
      // One open request per owner at a time.
      const waits = payoutsOf(world).some((one) => one.owner === me && one.status === 'pending');
      if (waits) refuse(409, 'payout_pending');
      if (body.details.trim().length < 5) refuse(400, 'payout_details_required');
      // The form sends dollars; the minimum and the balance are compared in cents.
      const amount = toCents(dollars(body.amount));
      if (amount < toCents(world.pricing.payout_min_usd)) refuse(400, 'payout_too_small');
      if (amount > earningsBalance(world, me).available) refuse(400, 'payout_over_balance');
      // The amount in cents must come after the spread, to replace the dollars in the body.
      requestPayout(world, me, { ...body, amount });
    },
  ),
];
