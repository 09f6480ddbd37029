import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () =>
    (await import('@/ui/requests/settings/PrivateMessagingSettings')).PrivateMessagingSettings,
  'privateSettings.title',
);

export default function PrivateSettings() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
