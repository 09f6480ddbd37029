/** Putting somebody out of a community, and what that costs its owner. */
import { t } from '@/i18n';
import { ApiError, isRefusal } from '@/lib/api-error';
import { ask, inTime } from '@/lib/ask';
import { formatCents } from '@/lib/currency';
import { carryOut } from '@/lib/doubt';
import type { ChatRecord, KickCostRecord } from '@/lib/records';

/** 'unknown': they may have paid, and nobody can tell what comes back to them. Null: nobody pays here. */
export type RemovalCost = KickCostRecord | 'unknown' | null;

/** For a word about money, nobody waits longer. */
const PATIENCE_MS = 3_000;

/** Only a community that sells memberships now tells what one member costs. Those sold before are still paid for. */
export async function removalCost(
  chat: ChatRecord,
  uid: string,
  hasPayments: boolean,
): Promise<RemovalCost> {
  if (chat.paid) {
    try {
      return await ask('GET /chats/:id/paid/kick-cost/:uid', { id: chat.id, uid });
    } catch (error) {
      const isCutOff = error instanceof ApiError && error.code === 'offline';
      if (isCutOff || isRefusal(error)) throw error;
      return 'unknown';
    }
  }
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

/**
 * Takes a member out, who may join again. It takes a ban, which is lifted however long the line is broken in between.
 * False when they stay banned: somebody else wants them out for good, or the right to lift it has gone.
 */
export async function removeMember(chatId: string, uid: string): Promise<boolean> {
  const member = { id: chatId, uid };
  const { users } = await ask('GET /chats/:id/banned', { id: chatId });
  if (users.some(({ id }) => id === uid)) return false;
  let lost: unknown;
  try {
    await carryOut('POST /chats/:id/members/:uid/ban', member);
  } catch (error) {
    if (isRefusal(error)) throw error;
    lost = error; // they may be out all the same
  }
  try {
    await carryOut('POST /chats/:id/members/:uid/unban', member, Infinity);
  } catch (error) {
    if (isRefusal(error)) return false;
    throw error;
  }
  if (lost) throw lost;
  return true;
}
