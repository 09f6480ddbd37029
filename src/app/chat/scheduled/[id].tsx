import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/scheduled/ScheduledMessages')).ScheduledMessages,
  'chat.scheduledMessagesId',
);

export default function ScheduledList() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
