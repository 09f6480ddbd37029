import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/files/ChatFilesList')).ChatFilesList,
  'chat.files.filesAndLinksId',
);

export default function Files() {
  const { id, tab } = useLocalSearchParams<{ id: string; tab?: string }>();
  return <Body key={id} id={id} startTab={tab} />;
}
