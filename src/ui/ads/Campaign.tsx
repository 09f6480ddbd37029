import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { commaList, inOnePiece, labelled } from '@/i18n/format';
import { isRefusal } from '@/lib/api-error';
import { tellError } from '@/lib/checking';
import { formatUsd } from '@/lib/currency';
import { isSettledAlready } from '@/lib/error-texts';
import type { AdCampaignRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { askFirst, Button, CutText, Pill, Txt, useChange } from '../kit';
import { useTheme } from '../kit/look/theme';
import { stopCampaign } from './campaigns';
import { adStatus, isUnderWay } from './status';

interface CampaignProps {
  campaign: AdCampaignRecord;
  reload: () => void;
}

/** One of the user's advertisements, with its status and cost. */
export function Campaign({ campaign, reload }: CampaignProps) {
  const theme = useTheme();
  const { title, status, target, views, spent, budget, note } = campaign;
  return (
    <View style={styles.block}>
      <View style={styles.head}>
        <CutText lines={1} w="bold" size={16} style={styles.title}>
          {title}
        </CutText>
        <Pill text={adStatus(status)} />
      </View>
      {!!target?.title && (
        <CutText lines={2} size={14} dim={2}>
          {target.title}
        </CutText>
      )}
      <Txt size={14} dim={2}>
        {t('ads.campaignProgress', {
          views: formatNumber(views),
          spent: formatUsd(spent),
          budget: formatUsd(budget),
        })}
      </Txt>
      {!!note && (
        <Txt size={14} color={theme.danger} textFlow="content">
          {note}
        </Txt>
      )}
      {isUnderWay(status) && <StopButton campaign={campaign} reload={reload} />}
    </View>
  );
}

function StopButton({ campaign: { id, title }, reload }: CampaignProps) {
  const [isStopping, change] = useChange();
  const stop = async () => {
    const isSure = await askFirst(
      labelled(t('ads.stopAdAds'), inOnePiece(title)),
      t('ads.thisPermanentlyStopsTheAdYourUnspentAds'),
      { text: t('ads.stopAd'), style: 'destructive' },
    );
    if (!isSure) return;
    await change(() => stopCampaign(id), {
      done: (_, stays) => {
        if (stays()) toast(t('ads.adStoppedTheRemainingBalanceWasReturnedAds'));
        reload();
      },
      failed: (error, stays) => {
        if (stays()) {
          if (isSettledAlready(error)) toast(t('admin.endedAds'));
          else tellError(error);
        }
        if (isRefusal(error)) reload();
      },
    });
  };
  return (
    <Button
      small
      kind="secondary"
      title={t('ads.stopAd')}
      accessibilityLabel={commaList([t('ads.stopAd'), title])}
      loading={isStopping}
      onPress={() => void stop()}
      style={styles.stop}
    />
  );
}

const styles = StyleSheet.create({
  block: { gap: 4, paddingHorizontal: 16, paddingVertical: 12 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1, minWidth: 0 },
  stop: { alignSelf: 'flex-start', marginTop: 6 },
});
