import type { TextKey } from '@/i18n';
import { textNamed } from '@/i18n/server';

const STATUSES: Readonly<Record<string, TextKey>> = {
  pending: 'admin.awaitingYourReviewMoney',
  paid: 'admin.transferredMoney',
  rejected: 'admin.rejectedAds',
  approved: 'admin.verifiedMoney',
};

/** The status of a withdrawal or a verification as a text. */
export const moneyStatus = (status: string): string => textNamed(STATUSES, status);
