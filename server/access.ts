import type { Permission } from '../src/lib/records';
import { refuse } from './router';
import {
  type Chat,
  findMessage,
  isPrivateSeq,
  type Member,
  type Message,
  type World,
} from './world';

export const isTeam = (member?: Member) => member?.role === 'owner' || member?.role === 'admin';
export const may = (member: Member | undefined, permission: Permission) =>
  isTeam(member) && member!.perms.includes(permission);

/** Whether the member sees all private messages of the chat. */
export const isPrivateStaff = (chat: Chat, member?: Member) =>
  member?.role === 'owner' || (member?.role === 'admin' && chat.privateTo === 'staff');

/** Whether a member may see a message at all; its content may still be hidden. */
export function sees(chat: Chat, member: Member | undefined, message: Message): boolean {
  if (!member) return false;
  if (!isPrivateSeq(message.seq)) return message.seq > member.cleared;
  if (message.createdAt <= member.clearedAt) return false;
  return isPrivateStaff(chat, member) || message.thread === member.account;
}

export function pollIsOver(world: World, message: Message): boolean {
  const poll = message.poll;
  return !!poll && (poll.closed || (poll.closesAt !== null && poll.closesAt <= world.now()));
}

export function supportIsOpen(world: World, chat: Chat): boolean {
  return !!chat.support && !chat.support.closed && chat.support.closesAt > world.now();
}

export function canPost(world: World, chat: Chat, member?: Member): boolean {
  if (!member) return false;
  if (chat.support) return supportIsOpen(world, chat);
  return chat.format !== 'channel' || chat.kind === 'saved' || may(member, 'post');
}

export function canSignal(chat: Chat, member?: Member): boolean {
  if (!chat.signals || !member) return false;
  if (member.role === 'owner' || chat.signalsWho === 'everyone') return true;
  if (chat.signalsWho === 'list') return chat.signalPosters.includes(member.account);
  return chat.signalsWho === 'admins' && member.role === 'admin';
}

/** Whether messages can't be saved, shared or forwarded. `noSave` alone exempts the team. */
export const isLocked = (chat: Chat, member?: Member): boolean =>
  chat.lockedContent || (chat.noSave && !isTeam(member));

/** The chat and the account's membership. Refuses the call for non-members. */
export function entered(world: World, id: string, account: string): { chat: Chat; member: Member } {
  const chat = world.chats.get(id) ?? refuse(404, 'chat_not_found');
  if (chat.banned.has(account)) refuse(403, 'banned');
  const member = chat.members.get(account) ?? refuse(403, 'not_member');
  return { chat, member };
}

/** Like `entered`, with a message. One that the member may not see counts as missing. */
export function reached(world: World, id: string, seq: string, account: string) {
  const { chat, member } = entered(world, id, account);
  const message = /^\d{1,16}$/.test(seq) ? findMessage(chat, Number(seq)) : undefined;
  if (!message || !sees(chat, member, message)) return refuse(404, 'message_not_found');
  return { chat, member, message };
}

export function demand(member: Member, permission: Permission) {
  if (!may(member, permission)) refuse(403, `no_permission_${permission}`);
}

export function demandTeam(member: Member) {
  if (!isTeam(member)) refuse(403, 'admin_only');
}

export function demandOwner(member: Member) {
  if (member.role !== 'owner') refuse(403, 'owner_only');
}

export function demandPlatformAdmin(world: World, account: string) {
  if (!world.accounts.get(account)?.platformAdmin) refuse(403, 'platform_admin_only');
}

/** Whether the member wrote the message. */
export const isTheirs = (member: Member, message: Message) => message.sender === member.account;
