import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/members/AdminPermissions')).AdminPermissions,
  'chat.admin.adminPermissionsId',
);

export default function AdminPerms() {
  const {
    id,
    uid = '',
    name,
  } = useLocalSearchParams<{ id: string; uid?: string; name?: string }>();
  return <Body id={id} adminId={uid} name={name} />;
}
