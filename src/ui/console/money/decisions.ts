import { ask } from '@/lib/ask';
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

export const decideWithdrawal = (id: string, paid: boolean, note: string) =>
  ask('POST /admin/payouts/:id', { id, body: { paid, note } });

export const verifyOwner = (id: string) =>
  ask('POST /admin/kyc/:uid', { uid: id, body: { approve: true } });

export const turnOwnerDown = (id: string, note: string) =>
  ask('POST /admin/kyc/:uid', { uid: id, body: { approve: false, note } });

/** Names the matter, wherever it is decided. */
export const trustOf = (owner: string) => `trust ${owner}`;

export const trustOwner = (id: string, trust: PayoutTrust) =>
  ask('POST /admin/owners/:uid/trust', { uid: id, body: { trust } });

export const holdPayment = (id: string, hold: boolean) =>
  ask('POST /admin/payments/:id', { id, body: { hold } });
