/*
 * Shows a user's ad campaigns with the price of views and a way to write a new ad. The outer
 * component handles the feature switch and the header, the inner one the data. Two separate loads
 * feed it: the general info must be ready before anything is drawn, while the campaigns may still
 * be loading inside the page. The campaigns and the sheet for a new ad share one reload that
 * refreshes both.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { dollars, formatUsd, precisionOf } from '@/lib/currency';
import { useFeature } from '@/lib/features';
import { router } from '@/lib/navigation';
import { FeatureOff } from '../common/FeatureOff';
import {
  Button,
  Empty,
  Header,
  HeaderAction,
  Hint,
  ListAwaited,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  Section,
  useFailureNotice,
  useLoad,
} from '../kit';
import { Campaign } from './Campaign';
import { fetchCampaigns } from './campaigns';
import { NewAdSheet } from './NewAdSheet';

/** Where users pay to have a community shown in other channels. */
export function Ads() {
  const title = t('settings.advertiseOnKelvorSettings');
  // With the feature off, Advertising isn't mounted, so neither of its requests is made.
  if (!useFeature('ads')) return <FeatureOff title={title} />;
  return (
    <Screen>
      <Header
        title={title}
        right={
          <HeaderAction
            title={t('settings.walletSettings')}
            onPress={() => router.push('/wallet')}
          />
        }
      />
      <Advertising />
    </Screen>
  );
}

function Advertising() {
  const { loaded: known, reload: reloadInfo } = useLoad('info', () => ask('GET /ads/info'));
  const { loaded, reload: reloadCampaigns } = useLoad('campaigns', fetchCampaigns);
  const [isWriting, setIsWriting] = useState(false);
  // Covers the info only. A failed load of the campaigns is handed to ListAwaited further down,
  // with its own retry, and leaves the rest of the page usable.
  useFailureNotice(known);
  if (known.kind !== 'ready') return <ScreenAwaited loaded={known} retry={reloadInfo} />;

  const info = known.value;
  // Null stands for campaigns that aren't loaded, as opposed to an empty array for a user who has
  // none. The conditions below depend on that difference.
  const campaigns = loaded.kind === 'ready' ? loaded.value : null;
  // Needs a list that is known to be empty. While campaigns is null, the optional length is
  // undefined and not 0, so the page goes on to the waiting list. A user with 2 campaigns still
  // sees them when ads are disabled, only without the button for a new one.
  if (!info.enabled && campaigns?.length === 0) {
    return (
      <Empty
        icon="megaphone"
        title={t('ads.adsComingSoonAds')}
        sub={t('ads.youllBeAbleToPromoteYourCommunityAds')}
      />
    );
  }
  // Refreshes both loads, since a change to a campaign goes through this one callback; the retries
  // above and below each repeat just their own request.
  const reload = () => {
    reloadInfo();
    reloadCampaigns();
  };
  // A missing price hides the hint and reaches the sheet as zero dollars, whereas a price of 0
  // would still be shown.
  const { cpm_usd: perThousand } = info;
  return (
    <SafeScrollView contentContainerStyle={styles.page}>
      {perThousand != null && (
        <Hint>
          {t('ads.viewPricing', {
            price: formatUsd(perThousand, { precision: precisionOf(perThousand) }),
          })}
        </Hint>
      )}
      {info.enabled && (
        <Button
          icon="plus"
          title={t('ads.newAdAds')}
          onPress={() => setIsWriting(true)}
          style={styles.begin}
        />
      )}
      {!campaigns ? (
        <ListAwaited loaded={loaded} retry={reloadCampaigns} />
      ) : campaigns.length === 0 ? (
        <Empty icon="megaphone" title={t('ads.youDontHaveAnyAdsYetAds')} />
      ) : (
        <Section ofWords title={t('ads.myAdsAds')}>
          {campaigns.map((campaign) => (
            <Campaign key={campaign.id} campaign={campaign} reload={reload} />
          ))}
        </Section>
      )}
      <NewAdSheet
        open={isWriting}
        perThousand={perThousand ?? dollars(0)}
        onClose={() => setIsWriting(false)}
        reload={reload}
      />
    </SafeScrollView>
  );
}

const styles = StyleSheet.create({
  page: { paddingTop: 8 },
  begin: { marginHorizontal: 16, marginTop: 14 },
});
