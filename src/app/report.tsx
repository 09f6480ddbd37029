/*
 * Shows the report form for the target named in the route parameters.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(async () => (await import('@/ui/report/Report')).Report);

const KINDS = ['message', 'user'] as const;

export default function Report() {
  const { kind, target = '', chat } = useLocalSearchParams<Record<string, string>>();
  // Only the listed kinds pass through: `user` stays `user`, while an unknown or missing kind
  // becomes `chat`.
  return <Body kind={KINDS.find((one) => one === kind) ?? 'chat'} target={target} chat={chat} />;
}
