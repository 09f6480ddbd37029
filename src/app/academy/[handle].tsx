import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';
import { pageName } from '@/ui/common/open-page';

const Body = lazyScreen(
  async () => (await import('@/ui/academy/AcademyPage')).AcademyPage,
  ({ handle }) => pageName('academy', handle),
);

export default function Academy() {
  const { handle } = useLocalSearchParams<{ handle: string }>();
  return <Body handle={handle} />;
}
