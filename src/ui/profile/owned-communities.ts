import { projectChatList } from '@/lib/store';

/** The communities that are the user's own, in the order in which they came. */
export const ownedCommunities = projectChatList(
  ({ id, kind, role, title, avatar, format, member_count }) =>
    role === 'owner' && kind !== 'saved' ? { id, title, avatar, format, member_count } : null,
);
