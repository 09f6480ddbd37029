import { projectChatList } from '@/lib/store';

/** The communities that the user owns, in the store's order. */
export const ownedCommunities = projectChatList(
  ({ id, kind, role, title, avatar, format, member_count }) =>
    role === 'owner' && kind !== 'saved' ? { id, title, avatar, format, member_count } : null,
);
