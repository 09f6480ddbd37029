import type { TextKey } from '@/i18n';
import { textNamed } from '@/i18n/server';

const STATUSES: Readonly<Record<string, TextKey>> = {
  pending: 'admin.awaitingYourReviewMoney',
  paid: 'admin.transferredMoney',
  rejected: 'admin.rejectedAds',
  approved: 'admin.verifiedMoney',
};

/** How a withdrawal or a verification stands. */
export const moneyStatus = (status: string): string => textNamed(STATUSES, status);
