import { lazyScreen } from '@/ui/common/lazy-screen';

export default lazyScreen(
  async () => (await import('@/ui/community/new/NewCommunity')).NewCommunity,
  'chats.newCommunityChats',
);
