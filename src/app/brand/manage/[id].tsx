import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/company/ManageBrand')).ManageBrand,
  'brand.manage',
);

export default function Manage() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
