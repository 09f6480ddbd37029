import { ask } from '@/lib/ask';
import type { Dollars } from '@/lib/currency';
import { becoming } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import type {
  CancelRenewalAnswer,
  PaidSettingsRecord,
  PaidSubscriberRecord,
  PlanKind,
} from '@/lib/records';
import { syncIfSoon } from '@/lib/store';

export interface PaidMembership {
  settings: PaidSettingsRecord;
  subscribers: PaidSubscriberRecord[];
}

const loadSubscribers = async (chatId: string) =>
  (await ask('GET /chats/:id/paid/subscribers', { id: chatId })).subscribers;

export async function loadPaid(chatId: string): Promise<PaidMembership> {
  const settings = await ask('GET /chats/:id/paid', { id: chatId });
  if (!settings.plan) return { settings, subscribers: [] };
  return { settings, subscribers: await loadSubscribers(chatId) };
}

/** Offers plans at these prices, or none with null. Returns the server's new state. */
export async function savePlans(
  chatId: string,
  plans: Record<PlanKind, Dollars | null> | null,
): Promise<PaidMembership> {
  const body = plans ? { plans, enabled: true } : { enabled: false };
  await ask('PUT /chats/:id/paid', { id: chatId, body });
  await syncIfSoon(); // other screens read it from the chat
  return loadPaid(chatId);
}

/** A repeated call would be refused, since there is no renewal left to end. */
export const endRenewals = (chatId: string, userIds: string[]): Promise<CancelRenewalAnswer> =>
  once(
    'POST /chats/:id/paid/cancel-renewal',
    { id: chatId, body: { user_ids: userIds } },
    becoming(`renewals of ${chatId}`, async () => {
      const subscribers = await loadSubscribers(chatId);
      const isRenewed = subscribers.some(
        ({ user_id: id, renews }) => renews && !!id && userIds.includes(id),
      );
      return isRenewed ? null : { cancelled: true };
    }),
  );
