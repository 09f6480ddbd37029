import type { ChatKind } from '@/lib/records';
import { isTeam } from '@/lib/rights';
import { projectChatList } from '@/lib/store';

const PRIVATE_KINDS: readonly ChatKind[] = ['saved', 'dm', 'support'];

/**
 * The communities that the user may advertise: those that they run, and all that aren't private.
 * Their own come first.
 */
export const promotableChats = projectChatList(
  (chat) => {
    const { id, kind, role, visibility, title, avatar } = chat;
    const isPromotable =
      !PRIVATE_KINDS.includes(kind) && (isTeam(chat) || visibility !== 'private');
    return isPromotable ? { id, title, avatar, isOwn: role === 'owner' } : null;
  },
  (a, b) => Number(b.isOwn) - Number(a.isOwn),
);
