import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/console/search/AdminChat')).AdminChat,
  'admin.chat.communityReviewId',
);

export default function ReviewedChat() {
  const { id, seq } = useLocalSearchParams<{ id: string; seq?: string }>();
  const target = Number(seq);
  return (
    <Body
      key={`${id} ${seq}`}
      id={id}
      seq={Number.isSafeInteger(target) && target > 0 ? target : undefined}
    />
  );
}
