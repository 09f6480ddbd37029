import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/community/members/ChatMembersList')).ChatMembersList,
  'groupSections.memberList',
);

export default function ChatMembers() {
  const { id, add, role } = useLocalSearchParams<{ id: string; add?: string; role?: string }>();
  return <Body key={id} id={id} startAdding={add === '1'} adminsOnly={role === 'admin'} />;
}
