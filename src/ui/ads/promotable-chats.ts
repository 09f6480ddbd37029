import { isTeam } from '@/lib/rights';
import { projectChatList } from '@/lib/store';

/** What the user may have shown to others: what they run, and what is open to everybody. Their own come first. */
export const promotableChats = projectChatList(
  (chat) => {
    const { id, kind, role, visibility, title, avatar } = chat;
    const isPromotable =
      kind !== 'saved' && kind !== 'dm' && (isTeam(chat) || visibility !== 'private');
    return isPromotable ? { id, title, avatar, isOwn: role === 'owner' } : null;
  },
  (a, b) => Number(b.isOwn) - Number(a.isOwn),
);
