/*
 * Turns the team's decisions about a chat member into server calls and shows their results in the
 * list and in notices. Role changes and mutes share one helper, which sends the request and, on
 * success, applies the matching entry of `DECISIONS`. Removing or banning takes longer: the cost
 * is looked up first, then a dialog asks, and the request follows only if the user agrees. Every
 * request goes through `change` under the member's id. Its callbacks update the list in any case,
 * but show notices or open screens only while `stays()` is true.
 */
import { t, type TextKey } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { carryOut } from '@/lib/carry-out';
import { formatCents } from '@/lib/currency';
import { errText } from '@/lib/error-texts';
import { useFeature } from '@/lib/features';
import type { ChatRecord, KickCostRecord, MemberRecord } from '@/lib/records';
import { removeMember, sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { openScreen } from '../../common/open-screen';
import { askFirst, showDialog, useChanges } from '../../kit';
import { endRenewals } from '../paid/paid-calls';
import { hasLeft, rethrowAsLeft } from './has-left';
import type { MemberChange } from './member-changes';
import { costWords, removalCost, type RemovalCost } from './removal-cost';

/** What each decision changes about a member, and the notice for it. */
const DECISIONS = {
  promote: [{ role: 'admin' }, 'chat.info.isNowAnAdminId'],
  demote: [{ role: 'member', title: '' }, 'chat.info.isAMemberAgainId'],
  unmute: [{ muted: false }, 'chat.info.canWriteAgainId'],
  mute: [{ muted: true }, 'chat.info.isMutedId'],
  muteForTime: [{ muted: true }, 'chat.info.isMutedForTheSelectedDurationId'],
} as const satisfies Record<string, readonly [MemberChange, TextKey]>;

/**
 * The way back to the list on screen. A change of `null` is passed for a member who is no longer
 * in the chat.
 */
interface ShownMembers {
  /** Shows a decision in the list. */
  changed: (id: string, change: MemberChange) => void;
  /**
   * Used when a removal or ban didn't report success, so that the list can't be corrected by a
   * single change.
   */
  reload: () => void;
}

/** Carries out the team's decisions about members. */
export function useModeration(chat: ChatRecord, { changed, reload }: ShownMembers) {
  const [changing, change] = useChanges();
  const hasPayments = useFeature('payments');
  // The action becomes the end of the path, so 'ban' is sent to `/chats/:id/members/:uid/ban`.
  // Errors pass through `rethrowAsLeft` before `decide` tests them with `hasLeft`.
  const act = (member: MemberRecord, action: 'promote' | 'demote' | 'unmute' | 'ban') =>
    carryOut(`POST /chats/:id/members/:uid/${action}`, { id: chat.id, uid: member.id }).catch(
      rethrowAsLeft,
    );

  const openPermissions = (member: MemberRecord) =>
    openScreen('chat/admin', chat.id, { uid: member.id, name: localizeDisplayName(member.name) });

  /** Sends a decision, then shows it in the list and in a notice. */
  const decide = (
    member: MemberRecord,
    work: () => Promise<unknown>,
    decision: keyof typeof DECISIONS,
    to: string = decision,
  ) =>
    change({ of: member.id, to }, work, {
      done: (_, stays) => {
        const [made, said] = DECISIONS[decision];
        changed(member.id, made);
        // The list is already updated at this point, since the decision holds even if the user has
        // moved on. Only the notice and the permissions screen depend on `stays()`.
        if (!stays()) return;
        toast(t(said, { name: localizeDisplayName(member.name) }));
        if (decision === 'promote') openPermissions(member);
      },
      failed: (error, stays) => {
        if (hasLeft(error)) changed(member.id, null);
        if (stays()) toast(errText(error), 'err');
      },
    });

  const moderate = (member: MemberRecord, action: 'promote' | 'demote' | 'unmute') =>
    decide(member, () => act(member, action), action);
  // The label contains the length, so 3600 seconds gives `muted 3600` and a mute without an end
  // gives `muted undefined`. Both set the same flag on the member and differ only in the notice.
  const mute = (member: MemberRecord, seconds?: number) =>
    decide(
      member,
      () =>
        carryOut('POST /chats/:id/members/:uid/mute', {
          id: chat.id,
          uid: member.id,
          body: { duration: seconds },
        }).catch(rethrowAsLeft),
      seconds === undefined ? 'mute' : 'muteForTime',
      `muted ${seconds}`,
    );

  const endRenewal = (member: MemberRecord) =>
    change({ of: member.id, to: 'no renewal' }, () => endRenewals(chat.id, [member.id]), {
      done: (_, stays) => {
        if (stays()) toast(t('chat.info.subscriptionRenewalTurnedOffId'));
      },
    });

  const isOwner = chat.role === 'owner';
  // Offered in place of a removal that the balance can't cover. With payments switched off, only
  // the cancel button is left.
  const offerEndOfRenewal = (name: string, { debit }: KickCostRecord, end: () => unknown) =>
    showDialog(
      t(isOwner ? 'chat.info.yourBalanceIsTooLowForTheId' : 'chat.info.ownersBalanceIsTooLow'),
      t(
        isOwner
          ? 'chat.info.hasAPaidSubscriptionIfYouRemoveId'
          : 'chat.info.hasAPaidSubscriptionWithTheOwner',
        { name, arg2: formatCents(debit) },
      ),
      [
        { text: t('admin.chat.cancelId'), style: 'cancel' },
        ...(hasPayments ? [{ text: t('chat.info.turnOffRenewalId'), onPress: end }] : []),
      ],
    );

  /** Asks, then removes or bans a member. Removed members may join again, banned ones can't. */
  const exclude = async (member: MemberRecord, isBan: boolean, cost: RemovalCost) => {
    const name = localizeDisplayName(member.name);
    // Only a known, paid cost that the balance doesn't cover stops here, with nothing removed. An
    // unknown cost goes on to the question, where its words are added below rather than replacing
    // it.
    if (cost !== 'unknown' && cost?.paid && !cost.enough) {
      await offerEndOfRenewal(name, cost, () => endRenewal(member));
      return;
    }
    const question = isBan ? t('chat.info.banTheyWontBeAbleToRejoinId', { name }) : name;
    const words = costWords(cost, name, isOwner);
    const isSure = await askFirst(
      t(isBan ? 'chat.info.banFromCommunityId' : 'chat.info.removeMemberTheyCanRejoinId'),
      cost === 'unknown' ? `${question}\n\n${words}` : (words ?? question),
      {
        text: t(isBan ? 'chat.info.banMemberId' : 'chat.info.removeMemberId'),
        style: 'destructive',
      },
    );
    if (!isSure) return;
    // Resolves to whether the success notice is due. A ban gives true; a removal passes on the
    // answer of `removeMember`, and a false one has already led to the notice about the remaining
    // ban.
    const work = async () => {
      if (isBan) {
        await act(member, 'ban');
        return true;
      }
      const mayRejoin = await removeMember(chat.id, member.id).catch(rethrowAsLeft);
      if (!mayRejoin) toast(t('chat.info.isStillBanned', { name }), 'err');
      return mayRejoin;
    };
    // Set only by `done`, so that after the wait it tells whether the list was already corrected
    // or must be loaded again.
    let isOut = false;
    await change({ of: member.id, to: isBan ? 'banned' : 'removed' }, work, {
      done: (isDone, stays) => {
        isOut = true;
        changed(member.id, null);
        if (isDone && stays())
          toast(
            isBan
              ? t('chat.info.wasBannedFromJoiningTheCommunityId', { name })
              : t('chat.info.wasRemovedFromTheCommunityId', { name }),
          );
      },
    });
    if (!isOut) reload(); // a part of it may have been done
    void sync(true);
  };
  // The first of two rounds: it looks up the cost under a label of its own, such as `cost true`
  // for a ban. `done` doesn't wait for `exclude`, which starts its own change only after the user
  // has answered.
  const kick = (member: MemberRecord, isBan: boolean) =>
    change(
      { of: member.id, to: `cost ${isBan}` },
      () => removalCost(chat, member.id, hasPayments),
      {
        done: (cost, stays) => {
          if (stays()) void exclude(member, isBan, cost);
        },
      },
    );

  return { changing, moderate, mute, kick, openPermissions };
}
