import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { formatCents } from '@/lib/currency';
import { useFeature } from '@/lib/features';
import type { ChatRecord, KickCostRecord, MemberRecord } from '@/lib/records';
import { sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { openScreen } from '../../common/open-screen';
import { askFirst, showDialog, useChanges } from '../../kit';

const SAID = {
  promote: 'chat.info.isNowAnAdminId',
  demote: 'chat.info.isAMemberAgainId',
  unmute: 'chat.info.canWriteAgainId',
  mute: 'chat.info.isMutedId',
  muteForTime: 'chat.info.isMutedForTheSelectedDurationId',
} as const;

/** What removing a member costs, who may have paid. An answer that doesn't say so lets nobody be removed. */
async function kickCost(chat: ChatRecord, member: MemberRecord): Promise<KickCostRecord | null> {
  if (!chat.paid) return null;
  const cost = await ask('GET /chats/:id/paid/kick-cost/:uid', { id: chat.id, uid: member.id });
  return cost;
}

/** Carries out what the team decides about members. `changed` is told after each decision. */
export function useModeration(chat: ChatRecord, changed: () => void) {
  const [changing, change] = useChanges();
  const hasPayments = useFeature('payments');
  const act = (member: MemberRecord, action: 'promote' | 'demote' | 'unmute' | 'ban' | 'unban') =>
    ask(`POST /chats/:id/members/:uid/${action}`, { id: chat.id, uid: member.id });

  const openPermissions = (member: MemberRecord) =>
    openScreen('chat/admin', chat.id, { uid: member.id, name: localizeDisplayName(member.name) });

  /** Says what has become of the member once the server has taken the decision. */
  const decide = (
    member: MemberRecord,
    work: () => Promise<unknown>,
    said: (typeof SAID)[keyof typeof SAID],
    { next, to = said }: { next?: () => void; to?: string } = {},
  ) =>
    change({ of: member.id, to }, work, {
      done: (_, stays) => {
        changed();
        if (!stays()) return;
        toast(t(said, { name: localizeDisplayName(member.name) }));
        next?.();
      },
    });

  const moderate = (member: MemberRecord, action: 'promote' | 'demote' | 'unmute') =>
    decide(
      member,
      () => act(member, action),
      SAID[action],
      action === 'promote' ? { next: () => openPermissions(member) } : {},
    );
  const mute = (member: MemberRecord, seconds?: number) =>
    decide(
      member,
      () =>
        ask('POST /chats/:id/members/:uid/mute', {
          id: chat.id,
          uid: member.id,
          body: { duration: seconds },
        }),
      seconds === undefined ? SAID.mute : SAID.muteForTime,
      { to: `muted ${seconds}` },
    );

  const endRenewal = (member: MemberRecord) =>
    change(
      { of: member.id, to: 'no renewal' },
      () =>
        ask('POST /chats/:id/paid/cancel-renewal', {
          id: chat.id,
          body: { user_ids: [member.id] },
        }),
      {
        done: (_, stays) => {
          if (stays()) toast(t('chat.info.subscriptionRenewalTurnedOffId'));
        },
      },
    );

  const offerEndOfRenewal = (name: string, cost: KickCostRecord, end: () => unknown) =>
    showDialog(
      t('chat.info.yourBalanceIsTooLowForTheId'),
      t('chat.info.hasAPaidSubscriptionIfYouRemoveId', { name, arg2: formatCents(cost.debit) }),
      [
        { text: t('admin.chat.cancelId'), style: 'cancel' },
        ...(hasPayments ? [{ text: t('chat.info.turnOffRenewalId'), onPress: end }] : []),
      ],
    );

  /** It takes a ban, which is lifted even if its answer was lost: the member may be out, and is to find the way back. */
  const remove = async (member: MemberRecord): Promise<void> => {
    const lost = await act(member, 'ban').then(
      () => null,
      (error: unknown) => {
        if (isRefusal(error)) throw error;
        return { error };
      },
    );
    await act(member, 'unban');
    if (lost) throw lost.error;
  };

  /** Who is removed may join again; who is banned may not, until the ban is lifted. */
  const exclude = async (member: MemberRecord, isBan: boolean, cost: KickCostRecord | null) => {
    const name = localizeDisplayName(member.name);
    if (cost?.paid && !cost.enough) {
      await offerEndOfRenewal(name, cost, () => endRenewal(member));
      return;
    }
    const refund = cost?.paid && cost.refund > 0;
    const isSure = await askFirst(
      t(isBan ? 'chat.info.banFromCommunityId' : 'chat.info.removeMemberTheyCanRejoinId'),
      refund
        ? t('chat.info.willReceiveARefundOfInTheirId', {
            name,
            arg2: formatCents(cost.refund),
            arg3: formatCents(cost.debit),
          })
        : isBan
          ? t('chat.info.banTheyWontBeAbleToRejoinId', { name })
          : name,
      {
        text: t(isBan ? 'chat.info.banMemberId' : 'chat.info.removeMemberId'),
        style: 'destructive',
      },
    );
    if (!isSure) return;
    const leave = { of: member.id, to: isBan ? 'banned' : 'removed' };
    await change<unknown>(leave, () => (isBan ? act(member, 'ban') : remove(member)), {
      done: (_, stays) => {
        if (!stays()) return;
        toast(
          isBan
            ? t('chat.info.wasBannedFromJoiningTheCommunityId', { name })
            : t('chat.info.wasRemovedFromTheCommunityId', { name }),
        );
      },
    });
    // Also after a failure: the half of it may have been done.
    changed();
    void sync(true);
  };
  const kick = (member: MemberRecord, isBan: boolean) =>
    change({ of: member.id, to: `cost ${isBan}` }, () => kickCost(chat, member), {
      done: (cost, stays) => {
        if (stays()) void exclude(member, isBan, cost);
      },
    });

  return { changing, moderate, mute, kick, openPermissions };
}
