/*
 * Shows the form for a new poll and hands it the `chat` route parameter, or an empty string
 * without one.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/polls/NewPoll')).NewPoll,
  'poll.newPollNew',
);

export default function NewPoll() {
  const { chat = '' } = useLocalSearchParams<{ chat?: string }>();
  return <Body chatId={chat} />;
}
