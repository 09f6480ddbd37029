import { t, type TextKey } from '@/i18n';

/** How an account elsewhere can be verified, in the order in which staff choose. */
export const METHODS = [
  ['bio_code', 'admin.provider.codeInContent'],
  ['dm_code', 'admin.provider.codeInADirectMessageId'],
  ['manual', 'admin.provider.manualReviewId'],
  ['page_code', 'admin.provider.codeOnTheUsersPageId'],
] as const satisfies readonly (readonly [string, TextKey])[];

/** A newer server may know more of them. */
export function methodLabel(method: string): string {
  const known = METHODS.find(([one]) => one === method);
  return known ? t(known[1]) : method;
}
