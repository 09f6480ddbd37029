import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/joining/preview/GroupPreview')).GroupPreview,
);

export default function Group() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
