import { hasPrivateVisibility } from './private-messages';
import { isSupportClosed } from './private-requests/rules';
import type { ChatRecord, MessageRecord } from './records';

const modeOf = (chat: ChatRecord | null | undefined) => chat?.reactions?.mode ?? 'all';

/** `closed`: the support chat has ended by the caller's own clock. */
export function canReactInChat(chat: ChatRecord | null | undefined, closed = false): boolean {
  if (!chat?.role || closed || modeOf(chat) === 'none') return false;
  if (modeOf(chat) === 'some' && !chat.reactions?.allowed?.length) return false;
  const { support } = chat;
  return !support || !isSupportClosed(support);
}

export const isReactableMessage = (message: MessageRecord): boolean =>
  message.seq != null && !message.status && message.kind !== 'deleted' && message.kind !== 'system';

export const canReactToMessage = (
  chat: ChatRecord | null | undefined,
  message: MessageRecord,
  closed = false,
  myId?: string | null,
): boolean =>
  canReactInChat(chat, closed) &&
  isReactableMessage(message) &&
  hasPrivateVisibility(chat, message, myId);

/** Removing a reaction (null) is allowed wherever reactions are. */
export function isAllowedReaction(
  chat: ChatRecord | null | undefined,
  emoji: string | null,
): boolean {
  const mode = modeOf(chat);
  if (mode === 'none') return false;
  return emoji === null || mode === 'all' || !!chat?.reactions?.allowed?.includes(emoji);
}

const RED_HEART = '\u2764\uFE0F';
const PLAIN_HEART = '\u2764';

/** The reaction that a double tap gives. `limited`: the chat allows only those `offered`. */
export function preferredDoubleReaction(offered: readonly string[], limited: boolean): string {
  if (!limited || offered.includes(RED_HEART)) return RED_HEART;
  return offered.includes(PLAIN_HEART) ? PLAIN_HEART : offered[0]!;
}
