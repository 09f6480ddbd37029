/*
 * Supplies the sections of the management screen, each a list of rows chosen by the user's rights.
 * Rows that open a screen are mostly made by way, which also uses the title as the React key, so
 * two such rows in one section need different titles. The sections change nothing themselves:
 * settings are edited on the screens they lead to, and only deleting and leaving go straight to
 * act. The small texts beside a row summarise the chat record, so they follow it on the next
 * render.
 */
import type { ReactElement } from 'react';
import { ActivityIndicator, Linking } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { isolateLtr } from '@/i18n/text';
import { API } from '@/lib/api';
import { useAssistant } from '@/lib/assistant';
import { openChatScreen } from '@/lib/navigation';
import { type OwnedScreen } from '@/lib/screens';
import { openScreen } from '../../common/open-screen';
import { Row, RowCard, type RowProps, Section } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { CoachPrivateRequestsRow } from '../../requests/shortcuts/CoachPrivateRequestsRow';
import { ChatCompanyRow } from './ChatCompanyRow';
import type { ManageProps } from './ManageMode';
import { permissionNotes, permissionSummary, reactionSummary, signalSummary } from './summaries';

/** A row that opens a screen. */
const way = (
  screen: OwnedScreen,
  id: string,
  row: RowProps,
  params?: Record<string, string>,
): ReactElement => <Row key={row.title} {...row} onPress={() => openScreen(screen, id, params)} />;

/** Members and what they may do. */
export function Staff({ chat, rights }: ManageProps) {
  // Reactions and permissions need canEditInfo on top of the right that opens the card.
  // Administrators and members lead to the same screen, told apart by the role parameter. The
  // member count is compared with undefined, so a count of 0 is still displayed and only an
  // unknown one is left out.
  const { id } = chat;
  // One right guards the whole card, so without it not even an empty card is drawn.
  if (!rights.canRunTeamTools) return null;
  return (
    <RowCard>
      {rights.canEditInfo &&
        way('chat/reactions', id, {
          icon: 'heart',
          title: t('chat.audit.reactionsId'),
          value: reactionSummary(chat),
        })}
      {rights.canEditInfo &&
        way('chat/permissions', id, {
          icon: 'lock',
          title: t('chat.audit.memberPermissionsId'),
          sub: permissionNotes(chat),
          value: permissionSummary(chat),
          chevron: false,
        })}
      {way('chat/invites', id, {
        icon: 'link',
        title: t('chat.info.inviteLinksId'),
        sub: t('chat.info.setAUsageLimitAndExpirationId'),
        chevron: false,
      })}
      {way(
        'chat/members',
        id,
        { icon: 'shield', title: t('groupSections.administrators') },
        { role: 'admin' },
      )}
      {way('chat/members', id, {
        icon: 'users',
        title: t('chatErgonomics.members'),
        value: chat.member_count === undefined ? undefined : formatNumber(chat.member_count),
      })}
    </RowCard>
  );
}

/**
 * An existing course is shown to every member who gets here. Without one, the row appears only
 * with canEditInfo and leads to the set-up screen instead: a member without that right sees no
 * course row until chat.course is set. The academy row is opened by the academy's handle, not by
 * the chat's id like the others.
 */
export function Content({ chat, rights, academy }: ManageProps) {
  const { id, course } = chat;
  // Unlike the value of the same name in infoMenu, this one doesn't exclude managers, as this
  // section is where they find these rows.
  const isInside = rights.isCommunity && rights.isMember;
  return (
    <Section title={t('groupSections.content')}>
      {academy &&
        way('academy', academy.handle, {
          icon: 'academy',
          title: academy.name,
          sub: isolateLtr(`@${academy.handle}`),
        })}
      {isInside &&
        (!!course || rights.canEditInfo) &&
        way(course ? 'course' : 'course/manage', id, {
          icon: 'grad',
          title: t('academy.manage.courseId'),
          sub: t(
            course ? 'chat.info.lessonsAndVideosId' : 'chat.info.offTurnOnTheCourseAndUploadId',
          ),
        })}
      {isInside &&
        way('chat/files', id, {
          icon: 'image',
          title: t('groupSections.sharedContent'),
          sub: t('groupSections.sharedContentHint'),
        })}
      {rights.canPost &&
        way('chat/scheduled', id, {
          icon: 'calendar',
          title: t('chat.scheduledMessagesId'),
          sub: t('chat.info.messagesSentAutomaticallyAtTheScheduledTimeId'),
        })}
    </Section>
  );
}

/**
 * Each row has its own condition, and several need data as well as a right: the updates channel
 * must have an id, and the signal history needs chat.signals. The signal settings depend on
 * canRunCommunity alone, so signals can be configured before there are any. The private messaging
 * settings are for the owner only, and only where the chat has private messaging.
 */
export function Communication({ chat, rights }: ManageProps) {
  const { id, updates_channel_id: updates } = chat;
  // Hooks must run on every render, so a missing right is expressed by passing null and not by
  // skipping the call. The settings row appears once a bot is returned. Its openStudio is a
  // constant declared further down, which works because it is read only at the press.
  const bot = useAssistant(rights.canRunCommunity ? id : null);
  return (
    <Section title={t('groupSections.communication')}>
      {rights.hasPrivateMessaging &&
        rights.isOwner &&
        way('chat/private-settings', id, {
          icon: 'lock',
          title: t('privateSettings.title'),
          sub: t('privateSettings.groupHelp'),
        })}
      {rights.canOpenUpdates && !!updates && (
        <Row
          icon="megaphone"
          title={t('privateSettings.openChannel')}
          onPress={() => openChatScreen(updates)}
        />
      )}
      {rights.canReview && <CoachPrivateRequestsRow chatId={id} />}
      {rights.canSetJoinForm &&
        way('chat/join-form', id, {
          icon: 'form',
          title: t('chat.info.joinQuestionsAndRulesId'),
          sub: t(chat.join_form ? 'chat.onId' : 'chat.info.askAQuestionOrRequireAgreementToId'),
        })}
      {rights.isCommunity &&
        rights.isMember &&
        !!chat.signals &&
        way('chat/signals', id, {
          icon: 'signal',
          title: t('chat.info.signalHistoryId'),
          sub: t('chat.info.successRateAndLatestResultsId'),
        })}
      {rights.canRunCommunity &&
        way('chat/signals-settings', id, {
          icon: 'signal',
          title: t('chat.audit.signalsId'),
          sub: signalSummary(chat),
        })}
      {bot && (
        <Row
          icon="chats"
          title={t('chat.info.supportBotSettingsId')}
          sub={bot.name}
          onPress={() => void openStudio(id)}
        />
      )}
    </Section>
  );
}

/** The support bot has a web page for its settings. */
const openStudio = (id: string) =>
  Linking.openURL(`${API}/studio/?chat=${encodeURIComponent(id)}`).catch(() => undefined);

/**
 * Security, reports and the activity log share canRunTeamTools, while filters need canRunCommunity
 * and the access criteria need canSetAccessRules, so a user may see any part of this list. The on
 * or off text of the criteria comes from chat.official.
 */
export function Safety({ chat, rights }: ManageProps) {
  const { id } = chat;
  return (
    <Section title={t('groupSections.safety')}>
      {rights.canRunTeamTools &&
        way('chat/security', id, {
          icon: 'shield',
          title: t('security.title'),
          sub: t('groupSections.securityHint'),
        })}
      {rights.canRunCommunity &&
        way('chat/filters', id, {
          icon: 'shield',
          title: t('chat.filters.messageFiltersId'),
          sub: t('chat.info.wordsNumbersEmailAddressesAndLinksId'),
        })}
      {rights.canRunTeamTools &&
        way('chat/reports', id, {
          icon: 'flag',
          title: t('chat.info.memberReportsId'),
          sub: t('chat.info.contentReportedByYourCommunityMembersId'),
        })}
      {rights.canRunTeamTools &&
        way('chat/audit', id, {
          icon: 'history',
          title: t('chat.audit.activityLogId'),
          sub: t('chat.info.seeWhoEditedOrDeletedMessagesAndId'),
        })}
      {rights.canSetAccessRules &&
        way('admin/rules', id, {
          icon: 'verified',
          title: t('chat.info.automaticAccessCriteriaId'),
          sub: t(chat.official ? 'chat.onId' : 'chat.info.off'),
        })}
    </Section>
  );
}

/**
 * The paid subscription row depends on the right to sell, not on chat.paid, so it is also there
 * before any plan exists; chat.paid only switches the text below the title. The company row is a
 * component of its own because it does more than open a screen with the chat's id.
 */
export function Business({ chat, rights }: ManageProps) {
  const { id } = chat;
  return (
    <Section title={t('groupSections.business')}>
      {rights.canRunTeamTools &&
        way('chat/insights', id, {
          icon: 'chart',
          title: t('settings.statisticsSettings'),
          sub: t('chat.info.membersActivityAndPeakTimesId'),
        })}
      {rights.canSellMembership &&
        way('chat/paid', id, {
          icon: 'chart',
          title: t('chat.info.paidSubscriptionId'),
          sub: t(
            chat.paid
              ? 'chat.info.onPlansSubscribersAndEarningsId'
              : 'chat.info.monthlyYearlyOrOneTimePaymentId',
          ),
        })}
      {rights.canRunCommunity &&
        way('chat/access', id, {
          icon: 'shield',
          title: t('chat.access.integrationsAndSubscribersId'),
        })}
      {rights.canLinkCompany && <ChatCompanyRow chat={chat} />}
    </Section>
  );
}

/**
 * Transferring opens a screen of its own, while deleting and leaving start at the press through
 * act. Both of those report their progress through act.ending.
 */
export function DangerZone({ chat, rights, act }: ManageProps) {
  const theme = useTheme();
  const isChannel = chat.format === 'channel';
  // Gives a row its spinner and busy state from the one action that is running. With act.ending at
  // 'delete', the delete row gets the spinner and busy true, while the leave row gets false for
  // both. Taking the parameter's type from act.ending makes a misspelt action name a type error.
  const waiting = (what: typeof act.ending) => ({
    right: act.ending === what && <ActivityIndicator color={theme.danger} />,
    accessibilityState: { busy: act.ending === what },
  });
  return (
    <Section title={t('groupSections.danger')}>
      {rights.canTransfer &&
        way('chat/transfer', chat.id, {
          icon: 'user',
          title: t('chat.info.transferOwnershipId'),
          sub: t('chat.info.transferToAnotherMemberUsingACodeId'),
        })}
      {rights.canDelete && (
        <Row
          danger
          icon="trash"
          title={t(isChannel ? 'chat.info.deleteChannelId' : 'chat.info.deleteGroupId')}
          chevron={false}
          {...waiting('delete')}
          onPress={act.remove}
        />
      )}
      {rights.canLeave && (
        <Row
          danger
          icon="logout"
          title={t('chat.leave')}
          chevron={false}
          {...waiting('leave')}
          onPress={act.leave}
        />
      )}
    </Section>
  );
}
