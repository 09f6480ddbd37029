import { t } from '@/i18n';
import { FeatureOff } from '../../common/FeatureOff';

/** In place of a screen about linking devices, where that isn't to be had. */
export const LinkingOff = ({ title }: { title: string }) => (
  <FeatureOff title={title} icon="devices" text={t('deviceLink.unavailable')} />
);
