/*
 * Draws one campaign with its advertiser, spending and destination, and offers the buttons that
 * fit its status. The status is looked up in one table for the possible actions, and each action
 * in another for its text and look. The card sends nothing itself: a press hands the action to
 * `onAction`, and the parent answers through `isChanging`.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t, type TextKey } from '@/i18n';
import { dayLabel, joinFacts, members } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { formatUsd } from '@/lib/currency';
import type { StaffCampaignRecord } from '@/lib/records';
import { adStatus } from '../../ads/status';
import { openScreen } from '../../common/open-screen';
import { Button, type ButtonKind, Pill, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { ConsoleCard } from '../ConsoleCard';
import type { AdAction } from './decisions';

/**
 * Keyed by `AdAction`, so an action added to that type doesn't compile until it has a text and a
 * look here.
 */
const ACTIONS: Record<AdAction, readonly [text: TextKey, kind: ButtonKind]> = {
  approve: ['admin.approveAndActivateAds', 'primary'],
  pause: ['admin.pauseAds', 'secondary'],
  reject: ['admin.rejectAndRefundTheRemainingBalanceAds', 'ghost'],
};

/** The possible actions by an advertisement's status. */
const POSSIBLE = new Map<string, readonly AdAction[]>([
  ['pending', ['approve', 'reject']],
  ['active', ['pause', 'reject']],
  ['paused', ['approve', 'reject']],
]);

interface CampaignCardProps {
  campaign: StaffCampaignRecord;
  /**
   * Disables all the card's buttons, not just the pressed one, so no second decision can start
   * from this card meanwhile.
   */
  isChanging: boolean;
  onAction: (action: AdAction) => void;
}

export function CampaignCard({ campaign, isChanging, onAction }: CampaignCardProps) {
  const theme = useTheme();
  const { title, body, status, budget, spent, views, target, created_at: madeAt } = campaign;
  // Either part may be missing: no advertiser gives an empty name, no time gives `false`. The line
  // is left out below when nothing remains after joining.
  const handedIn = joinFacts([
    localizeDisplayName(campaign.advertiser ?? ''),
    madeAt != null && dayLabel(madeAt),
  ]);
  // A status outside the map, such as 'done' or 'rejected', gives an empty list and so a card
  // without buttons. For 'paused' the card offers approval and rejection.
  const actions = POSSIBLE.get(status) ?? [];
  return (
    <ConsoleCard
      isSettled={status === 'done' || status === 'rejected'}
      actions={actions.map((action) => {
        const [text, kind] = ACTIONS[action];
        return (
          <Button
            key={action}
            small
            kind={kind}
            title={t(text)}
            about={title}
            disabled={isChanging}
            onPress={() => onAction(action)}
          />
        );
      })}
    >
      <View style={styles.head}>
        <Txt w="bold" size={16} style={styles.title}>
          {title}
        </Txt>
        <Pill text={adStatus(status)} />
      </View>
      {!!body && <Txt>{body}</Txt>}
      {handedIn !== '' && (
        <Txt size={14} dim={2}>
          {`${t('admin.advertiserAds')} ${handedIn}`}
        </Txt>
      )}
      <Txt size={14} dim={2}>
        {t('admin.campaignProgress', {
          budget: formatUsd(budget),
          spent: formatUsd(spent),
          views: formatNumber(views),
        })}
      </Txt>
      {!!target?.title && (
        <Press
          accessibilityRole="link"
          onPress={() => openScreen('admin/chat', target.id)}
          style={styles.target}
        >
          <Txt size={14} color={theme.accent}>
            {`${t('admin.destinationAds')} ${joinFacts([target.title, target.member_count != null && members(target.member_count)])}`}
          </Txt>
        </Press>
      )}
    </ConsoleCard>
  );
}

/**
 * `flex: 1` with `minWidth: 0` lets a long title wrap within the row instead of pushing the status
 * pill out.
 */
const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 8 },
  title: { flex: 1, minWidth: 0 },
  target: { minHeight: 32, justifyContent: 'center' },
});
