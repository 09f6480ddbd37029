/*
 * Shows the verification flow for the provider named in the path.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(async () => (await import('@/ui/verification/VerifyFlow')).VerifyFlow);

export default function VerifyPlatform() {
  const { provider } = useLocalSearchParams<{ provider: string }>();
  // Switching providers remounts the flow, which drops the state of the previous one.
  return <Body key={provider} platformId={provider} />;
}
