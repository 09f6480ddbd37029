import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/transfer/Transfer')).Transfer,
  'chat.info.transferOwnershipId',
);

export default function Transfer() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
