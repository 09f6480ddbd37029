/** What it costs a community's owner to put somebody out. */
import { t } from '@/i18n';
import { ask, inTime } from '@/lib/ask';
import { formatCents } from '@/lib/currency';
import type { ChatRecord, KickCostRecord } from '@/lib/records';

/** 'unknown': they may have paid, and nobody can tell what comes back to them. Null: nobody pays here. */
export type RemovalCost = KickCostRecord | 'unknown' | null;

/** For a word about money, nobody waits longer. */
const PATIENCE_MS = 3_000;

/**
 * Only a community that sells memberships now tells what one member costs; where it can't, nobody is removed. Memberships
 * that were sold before are still paid for.
 */
export async function removalCost(
  chat: ChatRecord,
  uid: string,
  hasPayments: boolean,
): Promise<RemovalCost> {
  if (chat.paid) return ask('GET /chats/:id/paid/kick-cost/:uid', { id: chat.id, uid });
  if (!hasPayments || chat.role !== 'owner') return null;
  const settings = ask('GET /chats/:id/paid', { id: chat.id });
  const known = await inTime(settings, PATIENCE_MS).catch(() => null);
  return known?.plan ? 'unknown' : null;
}

/** What is said about money before somebody is put out; null where there is nothing to say. */
export function costWords(cost: RemovalCost, name: string, isOwner = true): string | null {
  if (cost === 'unknown') return t('chat.info.mayReceiveARefund', { name });
  if (!cost?.paid || cost.refund <= 0) return null;
  return t(
    isOwner
      ? 'chat.info.willReceiveARefundOfInTheirId'
      : 'chat.info.willReceiveARefundFromTheOwner',
    { name, arg2: formatCents(cost.refund), arg3: formatCents(cost.debit) },
  );
}
