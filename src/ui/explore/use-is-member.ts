import type { ListedChatRecord } from '@/lib/records';
import { useStore } from '@/lib/store';

/** Whether the user is a member. Their own chats are newer than the list, once loaded. */
export const useIsMember = ({ id, joined }: Pick<ListedChatRecord, 'id' | 'joined'>): boolean =>
  useStore(({ chats }) => !!chats[id]?.role || joined);
