import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/rules/MemberPermissions')).MemberPermissions,
  'chat.audit.memberPermissionsId',
);

export default function Permissions() {
  const { id } = useLocalSearchParams<{ id: string }>();
  return <Body key={id} id={id} />;
}
