import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/settings/devices/ApproveLink')).ApproveLink,
  'deviceLink.approval',
);

export default function DeviceLink() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body key={id} id={id} />;
}
