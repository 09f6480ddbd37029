import type { ListedChatRecord } from '@/lib/records';
import { useStore } from '@/lib/store';

/** As the user's own chats tell it, which are newer than the list; the list knows better before they have come. */
export const useIsMember = ({ id, joined }: Pick<ListedChatRecord, 'id' | 'joined'>): boolean =>
  useStore(({ chats }) => !!chats[id]?.role || joined);
