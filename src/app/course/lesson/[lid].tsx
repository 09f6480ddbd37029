import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/course/lesson/LessonPlayer')).LessonPlayer,
  'course.lesson.lesson',
);

export default function LessonScreen() {
  const { lid, t } = useLocalSearchParams<{ lid: string; t?: string }>();
  return <Body key={`${lid} ${t}`} lid={lid} at={t} />;
}
