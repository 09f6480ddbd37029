import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () =>
    (await import('@/ui/requests/blocks/PrivateRequestBlocksScreen')).PrivateRequestBlocksScreen,
  'privateRequests.blocksTitle',
);

export default function PrivateRequestBlocks() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body id={id} />;
}
