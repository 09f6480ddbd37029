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

/** Offers the plans for these prices, or with null none any more; gives what the server then has. */
export async function savePlans(
  chatId: string,
  plans: Record<PlanKind, Dollars | null> | null,
): Promise<PaidMembership> {
  const body = plans ? { plans, enabled: true } : { enabled: false };
  await ask('PUT /chats/:id/paid', { id: chatId, body });
  await syncIfSoon(); // other screens read from the chat whether it is paid
  return loadPaid(chatId);
}

/** Asked a second time, the server finds no renewal to end and says so. */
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
