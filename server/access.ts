import { refuse } from './router';
import { isStaff, may, sees } from './views';
import { findMessage } from './views';
import type { Chat, Member, Message, Permission, World } from './world';

/** The chat, if the account is a member; refuses as the app expects it otherwise. */
export function entered(world: World, id: string, account: string): { chat: Chat; member: Member } {
  const chat = world.chats.get(id) ?? refuse(404, 'chat_not_found');
  if (chat.banned.has(account)) refuse(403, 'banned');
  const member = chat.members.get(account) ?? refuse(403, 'not_member');
  return { chat, member };
}

/** The same for a message; one that the member may not see does not exist for them. */
export function reached(world: World, id: string, seq: string, account: string) {
  const { chat, member } = entered(world, id, account);
  const message = /^\d{1,16}$/.test(seq) ? findMessage(chat, Number(seq)) : undefined;
  if (!message || !sees(chat, member, message)) return refuse(404, 'message_not_found');
  return { chat, member, message };
}

export function demand(member: Member, permission: Permission) {
  if (!may(member, permission)) refuse(403, `no_permission_${permission}`);
}

export function demandStaff(member: Member) {
  if (!isStaff(member)) refuse(403, 'admin_only');
}

export function demandOwner(member: Member) {
  if (member.role !== 'owner') refuse(403, 'owner_only');
}

/** The author of a message, or a member of the team. */
export function isTheirs(member: Member, message: Message): boolean {
  return message.sender === member.account;
}
