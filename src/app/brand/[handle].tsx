import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/company/BrandPage')).BrandPage,
  'brand.companies',
);

export default function Brand() {
  const { handle } = useLocalSearchParams<{ handle: string }>();
  return <Body handle={handle} />;
}
