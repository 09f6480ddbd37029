import { t } from '@/i18n';
import { Empty, Header, Screen } from '../../kit';

/** In place of a screen about linking devices, where that isn't to be had. */
export const LinkingOff = ({ title }: { title: string }) => (
  <Screen>
    <Header title={title} />
    <Empty icon="devices" title={t('deviceLink.unavailable')} />
  </Screen>
);
