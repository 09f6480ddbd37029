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

/** Whoever has transferred the money must know whether somebody else has turned the request down meanwhile. */
export function decideWithdrawal(id: string, paid: boolean, note: string) {
  const wanted = paid ? 'paid' : 'rejected';
  return once(
    'POST /admin/payouts/:id',
    { id, body: { paid, note } },
    {
      about: id,
      before: loadWithdrawals,
      made: async () => {
        const payout = (await loadWithdrawals()).find((one) => one.id === id);
        if (payout?.status === 'pending') return null;
        const isSo = payout?.status === wanted && sameText(payout.note, note);
        return isSo || decidedBefore();
      },
    },
  );
}

function decideVerification(uid: string, body: { approve: boolean; note?: string }) {
  const look = async () => (await loadVerifications()).find(({ user_id: id }) => id === uid);
  return once(
    'POST /admin/kyc/:uid',
    { uid, body },
    {
      about: `verification ${uid}`,
      before: look,
      made: async (before) => {
        const now = await look();
        if (!now) return decided(); // the list may hold only those that wait
        const isSo = now.status === (body.approve ? 'approved' : 'rejected');
        if (isSo && sameText(now.note, body.note)) return now;
        return now.status === before?.status && sameText(now.note, before.note)
          ? null
          : decidedBefore();
      },
    },
  );
}

export const verifyOwner = (id: string) => decideVerification(id, { approve: true });
export const turnOwnerDown = (id: string, note: string) =>
  decideVerification(id, { approve: false, note });

/** Names the matter, wherever it is decided. */
export const trustOf = (owner: string) => `trust ${owner}`;

export const trustOwner = (id: string, trust: PayoutTrust) =>
  carryOut('POST /admin/owners/:uid/trust', { uid: id, body: { trust } });

export const holdPayment = (id: string, hold: boolean) =>
  carryOut('POST /admin/payments/:id', { id, body: { hold } });
