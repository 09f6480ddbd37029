import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/security/DeviceWatch')).DeviceWatch,
  'chat.devices.trackDeviceChanges',
);

export default function DeviceWatch() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body key={id} id={id} />;
}
