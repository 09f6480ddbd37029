/** What the removal of a member costs a community's owner. */
import { t } from '@/i18n';
import { ask, inTime } from '@/lib/ask';
import { formatCents } from '@/lib/currency';
import type { ChatRecord, KickCostRecord } from '@/lib/records';

/** 'unknown': the member may have paid, but the refund is unknown. Null: nobody has to pay. */
export type RemovalCost = KickCostRecord | 'unknown' | null;

/** The longest wait for a warning about money. */
const PATIENCE_MS = 3_000;

/**
 * The cost of removing a member. A community that sells memberships can tell it; if that call
 * fails, nobody is removed. One that used to sell them may still have paying members.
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

/** The warning about a refund before a removal; null if none is needed. */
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
