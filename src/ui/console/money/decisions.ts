import { path } from '@/lib/api';
import { badAnswer } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import type {
  Done,
  MembershipPaymentRecord,
  PayoutTrust,
  StaffKycRecord,
  StaffPayoutRecord,
} from '@/lib/records';

export async function loadWithdrawals(): Promise<StaffPayoutRecord[]> {
  const answer = await ask<{ payouts?: StaffPayoutRecord[] } | null>('GET', '/admin/payouts');
  if (!answer?.payouts) throw badAnswer();
  return answer.payouts;
}

export async function loadVerifications(): Promise<StaffKycRecord[]> {
  const answer = await ask<{ kyc?: StaffKycRecord[] } | null>('GET', '/admin/kyc');
  if (!answer?.kyc) throw badAnswer();
  return answer.kyc;
}

export async function loadPayments(): Promise<MembershipPaymentRecord[]> {
  const answer = await ask<{ payments?: MembershipPaymentRecord[] } | null>(
    'GET',
    '/admin/payments',
  );
  if (!answer?.payments) throw badAnswer();
  return answer.payments;
}

export const decideWithdrawal = (id: string, paid: boolean, note: string) =>
  ask<Done>('POST', path`/admin/payouts/${id}`, { paid, note });

export const verifyOwner = (id: string) =>
  ask<Done>('POST', path`/admin/kyc/${id}`, { approve: true });

export const turnOwnerDown = (id: string, note: string) =>
  ask<Done>('POST', path`/admin/kyc/${id}`, { approve: false, note });

export const trustOwner = (id: string, trust: PayoutTrust) =>
  ask<Done>('POST', path`/admin/owners/${id}/trust`, { trust });

export const holdPayment = (id: string, hold: boolean) =>
  ask<Done>('POST', path`/admin/payments/${id}`, { hold });
