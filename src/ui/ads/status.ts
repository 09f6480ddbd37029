import type { TextKey } from '@/i18n';
import { textNamed } from '@/i18n/server';

/** The texts for the server's `status` of an advertisement. */
export const AD_STATUS: Readonly<Record<string, TextKey>> = {
  pending: 'admin.pendingReview',
  active: 'admin.activeAds',
  paused: 'admin.pausedAds',
  done: 'admin.endedAds',
  rejected: 'admin.rejectedAds',
};

export const adStatus = (status: string): string => textNamed(AD_STATUS, status);

/** Whether the advertisement may still cost something, and can be stopped. */
export const isUnderWay = (status: string): boolean =>
  ['pending', 'active', 'paused'].includes(status);
