import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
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
  const decision = paid ? 'paid' : 'rejected';
  return once(
    'POST /admin/payouts/:id',
    { id, body: { paid, note } },
    {
      about: id,
      before: loadWithdrawals,
      made: async () => {
        const status = (await loadWithdrawals()).find((payout) => payout.id === id)?.status;
        if (status === 'pending') return null;
        if (status !== decision) return new ApiError(409, 'payout_decided');
        return status;
      },
    },
  );
}

const decideVerification = (uid: string, body: { approve: boolean; note?: string }) =>
  once(
    'POST /admin/kyc/:uid',
    { uid, body },
    {
      about: `verification ${uid}`,
      before: loadVerifications,
      made: async () => {
        const now = (await loadVerifications()).find(({ user_id: id }) => id === uid);
        const isDecided = now?.status === (body.approve ? 'approved' : 'rejected');
        return isDecided && (now.note ?? '') === (body.note ?? '') ? now : null;
      },
    },
  );

export const verifyOwner = (id: string) => decideVerification(id, { approve: true });
export const turnOwnerDown = (id: string, note: string) =>
  decideVerification(id, { approve: false, note });

/** Names the matter, wherever it is decided. */
export const trustOf = (owner: string) => `trust ${owner}`;

export const trustOwner = (id: string, trust: PayoutTrust) =>
  carryOut('POST /admin/owners/:uid/trust', { uid: id, body: { trust } });

export const holdPayment = (id: string, hold: boolean) =>
  carryOut('POST /admin/payments/:id', { id, body: { hold } });
