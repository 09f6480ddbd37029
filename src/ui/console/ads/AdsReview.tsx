/*
 * Lists the campaigns as cards and sends the decision that staff choose on one. Two loads feed the
 * screen: the campaigns themselves, and ad information that only decides whether a note about ads
 * being off stands above them. A decision runs through `change` under the campaign's id, so its
 * card can tell that it is busy, and a success or a refusal then reloads both.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { ConsolePage } from '../../common/ConsolePage';
import { Hint, TextColumn, useChanges, useLoad } from '../../kit';
import { ConsoleList } from '../ConsoleList';
import { decided } from '../decided';
import { CampaignCard } from './CampaignCard';
import { type AdAction, decideAd, loadCampaigns } from './decisions';

/** Where staff approve, pause or reject advertisements. */
export const AdminAds = () => (
  <ConsolePage title={t('settings.adsSettings')} subtitle={t('admin.reviewBeforePublishingAds')}>
    <AdsReview />
  </ConsolePage>
);

const loadInfo = () => ask('GET /ads/info');

const AdsAreOff = () => (
  <TextColumn>
    <View style={styles.hint}>
      <Hint>{t('admin.adsAreCurrentlyOffYouCanEnableAds')}</Hint>
    </View>
  </TextColumn>
);

function AdsReview() {
  const campaigns = useLoad('campaigns', loadCampaigns, { untilDenied: true });
  const info = useLoad('info', loadInfo);
  const [changing, change] = useChanges();
  // Stays false while the information is loading, has failed or has no value, so the note appears
  // only for an explicit `enabled: false`.
  const areOff = info.loaded.kind === 'ready' && info.loaded.value?.enabled === false;

  const reload = () => {
    campaigns.reload();
    info.reload();
  };
  const act = (id: string, action: AdAction) =>
    void change(id, () => decideAd(id, action), decided(t('admin.doneAds'), reload));
  return (
    <ConsoleList
      list={campaigns}
      keyOf={({ id }) => id}
      none={{ icon: 'megaphone', title: t('admin.noAdsAds') }}
      header={areOff ? <AdsAreOff /> : null}
      state={changing}
    >
      {(campaign) => (
        <CampaignCard
          campaign={campaign}
          isChanging={changing.has(campaign.id)}
          onAction={(action) => act(campaign.id, action)}
        />
      )}
    </ConsoleList>
  );
}

const styles = StyleSheet.create({ hint: { marginBottom: 12 } });
