import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { decided, decidedBefore, sameText } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import type {
  MembershipPaymentRecord,
  PayoutTrust,
  StaffKycRecord,
  StaffPayoutRecord,
} from '@/lib/records';

export async function loadWithdrawals(): Promise<StaffPayoutRecord[]> {
  const answer = await ask('GET /admin/payouts');
  return answer.payouts;
}

export async function loadVerifications(): Promise<StaffKycRecord[]> {
  const answer = await ask('GET /admin/kyc');
  return answer.kyc;
}

export async function loadPayments(): Promise<MembershipPaymentRecord[]> {
  const answer = await ask('GET /admin/payments');
  return answer.payments;
}

const isAs = (now: { status: string; note?: string }, status: string, note?: string): boolean =>
  now.status === status && sameText(now.note, note);

/**
 * The transfer is made outside the app. If a colleague confirms it too, both may have paid. So a
 * payout that is found as paid never counts as confirmed by this call.
 */
export function decideWithdrawal(id: string, paid: boolean, note: string) {
  const find = async () => (await loadWithdrawals()).find((one) => one.id === id);
  return once(
    'POST /admin/payouts/:id',
    { id, body: { paid, note } },
    {
      about: id,
      before: find,
      made: async (before, sent) => {
        const now = await find();
        if (now?.status === 'pending') return null;
        if (before?.status !== 'pending') return decidedBefore();
        if (!now) return decided(); // the server may list only pending ones
        const isAsSent = sent.some(({ body }) =>
          isAs(now, body.paid ? 'paid' : 'rejected', body.note),
        );
        return isAsSent ? decided() : decidedBefore();
      },
    },
  );
}

function decideVerification(uid: string, body: { approve: boolean; note?: string }) {
  const find = async () => (await loadVerifications()).find(({ user_id: id }) => id === uid);
  return once(
    'POST /admin/kyc/:uid',
    { uid, body },
    {
      about: `verification ${uid}`,
      before: find,
      made: async (before, sent) => {
        const now = await find();
        if (!now) return decided(); // the server may list only pending ones
        if (body.approve && now.status === 'approved') return true; // by any colleague
        if (before && isAs(now, before.status, before.note)) return null;
        const isAsSent = sent.some((one) =>
          isAs(now, one.body.approve ? 'approved' : 'rejected', one.body.note),
        );
        return isAsSent ? decided() : decidedBefore();
      },
    },
  );
}

export const verifyOwner = (id: string) => decideVerification(id, { approve: true });
export const rejectOwner = (id: string, note: string) =>
  decideVerification(id, { approve: false, note });

/** The name of this change, for all screens that can make it. */
export const trustOf = (owner: string) => `trust ${owner}`;

export const trustOwner = (id: string, trust: PayoutTrust) =>
  carryOut('POST /admin/owners/:uid/trust', { uid: id, body: { trust } });

export const holdPayment = (id: string, hold: boolean) =>
  carryOut('POST /admin/payments/:id', { id, body: { hold } });
