import { path } from '@/lib/api';
import { ask } from '@/lib/ask';
import type { Dollars } from '@/lib/currency';
import type {
  CancelRenewalAnswer,
  PaidSettingsRecord,
  PaidSubscriberRecord,
  PaidSubscribersAnswer,
  PlanKind,
} from '@/lib/records';
import { syncIfSoon } from '@/lib/store';

export interface PaidMembership {
  settings: PaidSettingsRecord;
  subscribers: PaidSubscriberRecord[];
}

export async function loadPaid(chatId: string): Promise<PaidMembership> {
  const settings = await ask<PaidSettingsRecord>('GET', path`/chats/${chatId}/paid`);
  if (!settings.plan) return { settings, subscribers: [] };
  const answer = await ask<PaidSubscribersAnswer>('GET', path`/chats/${chatId}/paid/subscribers`);
  return { settings, subscribers: answer.subscribers };
}

/** Offers the plans for these prices, or with null none any more; gives what the server then has. */
export async function savePlans(
  chatId: string,
  plans: Record<PlanKind, Dollars | null> | null,
): Promise<PaidMembership> {
  const body = plans ? { plans, enabled: true } : { enabled: false };
  await ask('PUT', path`/chats/${chatId}/paid`, body);
  await syncIfSoon(); // other screens read from the chat whether it is paid
  return loadPaid(chatId);
}

export const endRenewals = (chatId: string, userIds: string[]): Promise<CancelRenewalAnswer> =>
  ask('POST', path`/chats/${chatId}/paid/cancel-renewal`, { user_ids: userIds });
