/*
 * Shows the form for a new signal and hands it the `chat` route parameter, or an empty string
 * without one.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/signals/NewSignal')).NewSignal,
  'signal.newSignalNew',
);

export default function NewSignal() {
  const { chat = '' } = useLocalSearchParams<{ chat?: string }>();
  return <Body chatId={chat} />;
}
