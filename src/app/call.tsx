import { t } from '@/i18n';
import { useFeature } from '@/lib/features';
import { FeatureOff } from '@/ui/common/FeatureOff';
import { lazyScreen } from '@/ui/common/lazy-screen';
import { useInterrupting } from '@/ui/kit';

const CallScreen = lazyScreen(async () => (await import('@/ui/call/CallScreen')).CallScreen);

export default function CallScreenRoute() {
  useInterrupting();
  const isOn = useFeature('direct_calls');
  return isOn ? <CallScreen /> : <FeatureOff title={t('features.direct_calls')} />;
}
