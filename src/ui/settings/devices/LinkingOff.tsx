import { t } from '@/i18n';
import { FeatureOff } from '../../common/FeatureOff';

/** Shown in place of a screen about linking devices while that is unavailable. */
export const LinkingOff = ({ title }: { title: string }) => (
  <FeatureOff title={title} icon="devices" text={t('deviceLink.unavailable')} />
);
