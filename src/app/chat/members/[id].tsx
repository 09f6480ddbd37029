import { useLocalSearchParams } from 'expo-router';
import { t } from '@/i18n';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/members/ChatMembersList')).ChatMembersList,
  ({ adminsOnly }) => t(adminsOnly ? 'groupSections.administrators' : 'chatErgonomics.members'),
);

export default function ChatMembers() {
  const { id, add, role } = useLocalSearchParams<{ id: string; add?: string; role?: string }>();
  return <Body key={id} id={id} startAdding={add === '1'} adminsOnly={role === 'admin'} />;
}
