import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/access/AccessSettings')).AccessSettings,
  'chat.access.integrationsAndSubscribersId',
);

export default function AccessScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
