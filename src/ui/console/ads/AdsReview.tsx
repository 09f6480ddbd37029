import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { becoming } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import type { StaffCampaignRecord } from '@/lib/records';
import { ConsolePage } from '../../common/ConsolePage';
import { Hint, TextColumn, useChanges, useLoad } from '../../kit';
import { ConsoleList } from '../ConsoleList';
import { decided } from '../decided';
import { type AdAction, CampaignCard } from './CampaignCard';

/** Where advertisements are let through, stopped for a while, or turned down. */
export const AdminAds = () => (
  <ConsolePage title={t('settings.adsSettings')} subtitle={t('admin.reviewBeforePublishingAds')}>
    <AdsReview />
  </ConsolePage>
);

async function loadCampaigns(): Promise<StaffCampaignRecord[]> {
  const answer = await ask('GET /admin/ads');
  return answer.campaigns;
}

const BECOMES = { approve: 'active', pause: 'paused', reject: 'rejected' } as const;

/** The same decision is refused the second time. */
const decide = (id: string, action: AdAction) =>
  once(
    'POST /admin/ads/:id',
    { id, body: { action } },
    becoming(`ad ${id}`, async () => {
      const now = (await loadCampaigns()).find((campaign) => campaign.id === id);
      return now?.status === BECOMES[action] || null;
    }),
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
  const areOff = info.loaded.kind === 'ready' && info.loaded.value?.enabled === false;

  const reload = () => {
    campaigns.reload();
    info.reload();
  };
  const act = (id: string, action: AdAction) =>
    void change(id, () => decide(id, action), decided(t('admin.doneAds'), reload));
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
