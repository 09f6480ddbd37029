import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/course/edit/EditLesson')).EditLesson,
  'course.edit.editLessonLid',
);

export default function EditLesson() {
  const { lid, chat = '' } = useLocalSearchParams<{ lid: string; chat?: string }>();
  return <Body lid={lid} chatId={chat} />;
}
