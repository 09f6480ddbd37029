import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(async () => (await import('@/ui/academy/AcademyPage')).AcademyPage);

export default function Academy() {
  const { handle } = useLocalSearchParams<{ handle: string }>();
  return <Body handle={handle} />;
}
