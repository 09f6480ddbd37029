import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';
import { pageName } from '@/ui/common/open-page';

const Body = lazyScreen(
  async () => (await import('@/ui/company/BrandPage')).BrandPage,
  ({ handle }) => pageName('brand', handle),
);

export default function Brand() {
  const { handle } = useLocalSearchParams<{ handle: string }>();
  return <Body handle={handle} />;
}
