import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/reports/ChatReports')).ChatReports,
  'chat.info.memberReportsId',
);

export default function ChatReports() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
