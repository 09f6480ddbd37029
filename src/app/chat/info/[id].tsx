import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/info/ChatInfo')).ChatInfo,
  'chat.info.groupInformationId',
);

export default function ChatInfo() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
