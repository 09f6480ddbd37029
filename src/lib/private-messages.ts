import type { ChatRecord, MessageRecord } from './records';

/** Private messages are numbered from here on, so that they never collide with ordinary ones. */
export const PRIVATE_SEQUENCE_START = 2 ** 52;

type Markers = Pick<MessageRecord, 'private' | 'private_thread' | 'seq' | 'reply_to'>;

export const isPrivateSequence = (value: unknown): boolean =>
  typeof value === 'number' && value >= PRIVATE_SEQUENCE_START;

export const isPrivateMessage = (message: Partial<Markers>): boolean =>
  !!message.private ||
  !!message.private_thread ||
  isPrivateSequence(message.seq) ||
  isPrivateSequence(message.reply_to);

/** Whether the message is part of the history that all members see. */
export const isPublicMessage = (message: MessageRecord): boolean =>
  message.seq != null && !isPrivateMessage(message);

/** Members of the team see every private message of the chat. */
export const isPrivateStaff = (chat: Pick<ChatRecord, 'role' | 'private_to'>): boolean =>
  chat.role === 'owner' || (chat.role === 'admin' && (chat.private_to ?? 'staff') === 'staff');

export function hasPrivateVisibility(
  chat: Pick<ChatRecord, 'role' | 'private_to'> | null | undefined,
  message: Partial<Markers> & Pick<MessageRecord, 'sender'>,
  myId: string | null | undefined,
): boolean {
  if (!chat?.role) return false;
  if (!isPrivateMessage(message) || isPrivateStaff(chat)) return true;
  if (!myId) return false;
  if (message.private_thread) return message.private_thread === myId;
  return message.seq == null && message.sender?.id === myId; // the user's own, not accepted yet
}

export type PrivateFields = { private?: true; private_thread?: string };

/** The fields of a private reply: its target is private, or the user wants it (`force`). */
export function privateReply(target?: MessageRecord | null, force = false): PrivateFields {
  if (!force && !(target && isPrivateMessage(target))) return {};
  return {
    private: true,
    ...(target?.private_thread ? { private_thread: target.private_thread } : {}),
  };
}

/** Whether it is a private chat between a member and someone of a group's team. */
export const isSupportChat = (chatId: string): boolean => chatId.startsWith('sup_');

/** Protected chats leave no history on the device. */
export const isProtectedChat = (
  chat: Pick<ChatRecord, 'support' | 'parent'> | null | undefined,
  chatId: string,
): boolean => isSupportChat(chatId) || !!chat?.support || !!chat?.parent;

export function timelineOrder(a: MessageRecord, b: MessageRecord): number {
  const time = a.created_at - b.created_at;
  if (time !== 0) return time;
  if (isPrivateMessage(a) || isPrivateMessage(b)) return 0; // their numbers can't be compared
  return (a.seq ?? 0) - (b.seq ?? 0);
}
