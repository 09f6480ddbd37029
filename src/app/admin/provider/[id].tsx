import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/console/verification/ProviderEdit')).ProviderEdit,
);

export default function VerificationPlatform() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body key={id} id={id} />;
}
