import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/course/manage/ManageCourse')).ManageCourse,
  'course.manageCourseId',
);

export default function ManageCourse() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
