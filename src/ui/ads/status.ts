import { t, type TextKey } from '@/i18n';

/** How an advertisement stands. */
export const AD_STATUS: Readonly<Record<string, TextKey>> = {
  pending: 'admin.pendingReview',
  active: 'admin.activeAds',
  paused: 'admin.pausedAds',
  done: 'admin.endedAds',
  rejected: 'admin.rejectedAds',
};

export function adStatus(status: string): string {
  const key = Object.hasOwn(AD_STATUS, status) ? AD_STATUS[status] : undefined;
  return key ? t(key) : status;
}

/** It may still cost something, and can be stopped. */
export const isUnderWay = (status: string): boolean =>
  ['pending', 'active', 'paused'].includes(status);
