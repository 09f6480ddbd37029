import { t, type TextKey } from '@/i18n';
import { ask } from '@/lib/ask';
import type { AdminVerifyAnswer } from '@/lib/records';

export async function loadPlatforms(): Promise<AdminVerifyAnswer> {
  const answer = await ask('GET /admin/verify');
  return { providers: answer.providers, reviews: answer.reviews };
}

/** The ways to verify an account, in the order of the choices. */
export const METHODS = [
  ['bio_code', 'admin.provider.codeInContent'],
  ['dm_code', 'admin.provider.codeInADirectMessageId'],
  ['manual', 'admin.provider.manualReviewId'],
  ['page_code', 'admin.provider.codeOnTheUsersPageId'],
] as const satisfies readonly (readonly [string, TextKey])[];

/** A newer server may send others, which are shown as they are. */
export function methodLabel(method: string): string {
  const known = METHODS.find(([one]) => one === method);
  return known ? t(known[1]) : method;
}
