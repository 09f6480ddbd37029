import { t } from '@/i18n';
import { Empty, Header, Screen } from '../kit';

/** In place of a screen whose feature is switched off for the account. */
export const FeatureOff = ({ title }: { title: string }) => (
  <Screen>
    <Header title={title} />
    <Empty icon="lock" title={t('api.feature_disabled')} />
  </Screen>
);
