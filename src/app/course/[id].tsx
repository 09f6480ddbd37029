import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/course/CoursePage')).CoursePage,
  'academy.manage.courseId',
);

export default function CourseScreen() {
  const { id, pick } = useLocalSearchParams<{ id: string; pick?: string }>();
  return <Body key={id} id={id} isPicking={!!pick} />;
}
