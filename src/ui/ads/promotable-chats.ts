import { projectChatList } from '@/lib/store';

/** What the user may have shown to others: what they run, and what is open to everybody. Their own come first. */
export const promotableChats = projectChatList(
  ({ id, kind, role, visibility, title, avatar }) => {
    const isStaff = role === 'owner' || role === 'admin';
    const isPromotable = kind !== 'saved' && kind !== 'dm' && (isStaff || visibility !== 'private');
    return isPromotable ? { id, title, avatar, isOwn: role === 'owner' } : null;
  },
  (a, b) => Number(b.isOwn) - Number(a.isOwn),
);
