import type { ChatRecord, MessageRecord } from '../../records';
import { publish, forChat, state } from '../state';
import { heldMessage, mergeTimeline, newerCopies } from './timeline-merge';

/** Merges copies into a window; a lower revision never replaces a higher one. */
export const mergeIntoTimeline = (
  held: MessageRecord[],
  incoming: readonly MessageRecord[],
  chat: ChatRecord | undefined,
  myId: string | null | undefined,
): MessageRecord[] => mergeTimeline(held, newerCopies(held, incoming), chat, myId);

/** Updates messages that the window holds, and adds unsent ones. Never adds accepted ones. */
export function mergeMessages(chatId: string, messages: readonly MessageRecord[]): void {
  const { chats, me, msgs } = state();
  const chat = chats[chatId];
  if (!chat?.role) return;
  const held = msgs[chatId] ?? [];
  const known = messages.filter(({ seq }) => seq == null || heldMessage(held, seq));
  const merged = mergeIntoTimeline(held, known, chat, me?.id);
  if (merged !== held) publish(forChat(chatId, { msgs: merged }));
}
