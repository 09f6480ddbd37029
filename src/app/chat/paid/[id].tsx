import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/paid/PaidSettings')).PaidSettings,
  'chat.info.paidSubscriptionId',
);

export default function PaidSettings() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
