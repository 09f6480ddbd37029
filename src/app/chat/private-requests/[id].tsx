import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/requests/inbox/PrivateRequestsInbox')).PrivateRequestsInbox,
  'privateRequests.title',
);

export default function GroupPrivateRequestsScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body groupId={id} />;
}
