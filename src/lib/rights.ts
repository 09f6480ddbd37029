/** What a role in a chat allows. For the platform's staff, see `usePlatformStaff`. */
import type { ChatRecord } from './records';

type Role = Pick<ChatRecord, 'role'>;

export const isTeam = (chat: Role | undefined): boolean =>
  chat?.role === 'owner' || chat?.role === 'admin';

/** Whether the user is in the team and has this permission. */
export const may = (chat: Role & Pick<ChatRecord, 'my_perms'>, permission: string): boolean =>
  isTeam(chat) && chat.my_perms?.includes(permission) === true;
