import { t, type TextKey } from '@/i18n';
import { ask } from '@/lib/ask';
import type { AdminVerifyAnswer } from '@/lib/records';

export async function loadPlatforms(): Promise<AdminVerifyAnswer> {
  const answer = await ask('GET /admin/verify');
  return { providers: answer.providers, reviews: answer.reviews };
}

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
