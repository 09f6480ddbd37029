/** What a person's role in a chat allows. The team are a chat's owner and admins; the platform's people are `usePlatformStaff`. */
import type { ChatRecord } from './records';

type Role = Pick<ChatRecord, 'role'>;

export const isTeam = (chat: Role | undefined): boolean =>
  chat?.role === 'owner' || chat?.role === 'admin';

/** Whether somebody of the team has been given this permission. */
export const may = (chat: Role & Pick<ChatRecord, 'my_perms'>, permission: string): boolean =>
  isTeam(chat) && chat.my_perms?.includes(permission) === true;
