import { t } from '@/i18n';
import { useFeature } from '@/lib/features';
import { FeatureOff } from '@/ui/shell/FeatureOff';
import { lazyScreen } from '@/ui/shell/lazy-screen';

const CallScreen = lazyScreen(async () => (await import('@/ui/call/CallScreen')).CallScreen);

export default function CallScreenRoute() {
  const isOn = useFeature('direct_calls');
  return isOn ? <CallScreen /> : <FeatureOff title={t('features.direct_calls')} />;
}
