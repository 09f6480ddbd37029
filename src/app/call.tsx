import { t } from '@/i18n';
import { useFeature } from '@/lib/features';
import { CallScreen } from '@/ui/call/screen';
import { FeatureOff } from '@/ui/common/FeatureOff';
import { useInterrupting } from '@/ui/kit';

export default function CallScreenRoute() {
  useInterrupting();
  const isOn = useFeature('direct_calls');
  return isOn ? <CallScreen /> : <FeatureOff title={t('features.direct_calls')} />;
}
