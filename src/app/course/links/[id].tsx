import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/course/links/LinkLessons')).LinkLessons,
  'course.links.add',
);

export default function LinkLessons() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
