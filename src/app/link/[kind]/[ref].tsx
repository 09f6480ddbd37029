import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(async () => (await import('@/ui/joining/OpenLink')).OpenLink);

export default function Link() {
  const { kind, ref, chat } = useLocalSearchParams<{ kind: string; ref: string; chat?: string }>();
  return <Body key={`${kind}/${ref}`} kind={kind === 'u' ? 'u' : 'c'} name={ref} chatId={chat} />;
}
