import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { path } from '@/lib/api';
import { badAnswer } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { formatUsd } from '@/lib/currency';
import { useFeature } from '@/lib/features';
import type { Cents, ChatRecord, KickCostRecord, MemberRecord } from '@/lib/records';
import { sync } from '@/lib/store';
import { askFirst, showDialog, toast, useChanges, useVisit } from '../../kit';
import { openScreen } from '../../shell/missing-screens';

const SAID = {
  promote: 'chat.info.isNowAnAdminId',
  demote: 'chat.info.isAMemberAgainId',
  unmute: 'chat.info.canWriteAgainId',
} as const;

/** What removing a member costs, who may have paid. An answer that doesn't say so lets nobody be removed. */
async function kickCost(chat: ChatRecord, member: MemberRecord): Promise<KickCostRecord | null> {
  if (!chat.paid) return null;
  const cost = await ask<KickCostRecord | null>(
    'GET',
    path`/chats/${chat.id}/paid/kick-cost/${member.id}`,
  );
  if (typeof cost?.paid !== 'boolean') throw badAnswer();
  return cost;
}

const usd = (amount: Cents) => formatUsd(amount, { unit: 'cents' });

/** Carries out what the team decides about members. `changed` is told after each decision. */
export function useModeration(chat: ChatRecord, changed: () => void) {
  const [, change] = useChanges();
  const hasPayments = useFeature('payments');
  const beginVisit = useVisit();
  const act = (member: MemberRecord, action: string, body?: object) =>
    ask('POST', path`/chats/${chat.id}/members/${member.id}/${action}`, body);

  const openPermissions = (member: MemberRecord) =>
    openScreen('chat/admin', chat.id, { uid: member.id, name: localizeDisplayName(member.name) });

  const moderate = (member: MemberRecord, action: keyof typeof SAID) => {
    const stays = beginVisit();
    return change(member.id, () => act(member, action), {
      done: () => {
        toast(t(SAID[action], { name: localizeDisplayName(member.name) }));
        changed();
        if (action === 'promote' && stays?.()) openPermissions(member);
      },
    });
  };

  const mute = (member: MemberRecord, seconds?: number) =>
    change(
      member.id,
      () => act(member, 'mute', seconds === undefined ? {} : { duration: seconds }),
      {
        done: () => {
          const name = localizeDisplayName(member.name);
          toast(
            seconds === undefined
              ? t('chat.info.isMutedId', { name })
              : t('chat.info.isMutedForTheSelectedDurationId', { name }),
          );
          changed();
        },
      },
    );

  const endRenewal = (member: MemberRecord) =>
    change(
      member.id,
      () => ask('POST', path`/chats/${chat.id}/paid/cancel-renewal`, { user_ids: [member.id] }),
      { done: () => toast(t('chat.info.subscriptionRenewalTurnedOffId')) },
    );

  const offerEndOfRenewal = (name: string, cost: KickCostRecord, end: () => unknown) =>
    showDialog(
      t('chat.info.yourBalanceIsTooLowForTheId'),
      t('chat.info.hasAPaidSubscriptionIfYouRemoveId', { name, arg2: usd(cost.debit) }),
      [
        { text: t('admin.chat.cancelId'), style: 'cancel' },
        ...(hasPayments ? [{ text: t('chat.info.turnOffRenewalId'), onPress: end }] : []),
      ],
    );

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
            arg2: usd(cost.refund),
            arg3: usd(cost.debit),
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
    await change(
      member.id,
      async () => {
        await act(member, 'ban');
        if (!isBan) await act(member, 'unban');
      },
      {
        done: () =>
          toast(
            isBan
              ? t('chat.info.wasBannedFromJoiningTheCommunityId', { name })
              : t('chat.info.wasRemovedFromTheCommunityId', { name }),
          ),
      },
    );
    // Also after a failure: the half of it may have been done.
    changed();
    void sync(true);
  };
  const kick = (member: MemberRecord, isBan: boolean) =>
    change(member.id, () => kickCost(chat, member), {
      done: (cost) => void exclude(member, isBan, cost),
    });

  return { moderate, mute, kick, openPermissions };
}
