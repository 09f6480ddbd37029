import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/rules/JoinQuestions')).JoinQuestions,
  'chat.joinform.joinQuestionsId',
);

export default function JoinFormSettings() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body key={id} id={id} />;
}
