import { isPrivateMessage, timelineOrder } from '../../private-messages';
import type { ChatRecord, MessageRecord } from '../../records';
import { sessionMap } from '../session/session-memory';
import { mergeIntoTimeline } from '../window/window-merge';
import { lastPublicSeq } from '../window/window-rules';

/**
 * Accepted messages of the user that the window can't place yet, as it lacks the messages before
 * them, by chat and id. Until their page is loaded, the window shows copies of them at its end,
 * among the unsent ones.
 */
const ahead = sessionMap<string, Map<string, MessageRecord>>();

/** The accepted message behind a copy that waits for its place. */
export const sentAhead = (chatId: string, id: string): MessageRecord | undefined =>
  ahead.get(chatId)?.get(id);

/** Returns the copy to show at the window's end; `writtenAt` sorts it among the unsent ones. */
export function waitAhead(
  chatId: string,
  accepted: MessageRecord,
  writtenAt = accepted.created_at,
): MessageRecord {
  const ofChat = ahead.get(chatId) ?? new Map<string, MessageRecord>();
  ahead.set(chatId, ofChat.set(accepted.id, accepted));
  return { ...accepted, seq: null, created_at: writtenAt };
}

/**
 * For a window that reaches the newest message: removes these copies. Messages accepted after its
 * pages were read are added; the others belong further up or no longer exist.
 */
export function endWaiting(
  chat: ChatRecord,
  messages: MessageRecord[],
  hasOlder: boolean,
  myId: string | undefined,
): MessageRecord[] {
  const ofChat = ahead.get(chat.id);
  ahead.delete(chat.id);
  const isWaiting = ({ seq, id }: MessageRecord) => seq === null && !!ofChat?.has(id);
  const waiting = messages.filter(isWaiting);
  if (waiting.length === 0) return messages;
  const rest = messages.filter((message) => !isWaiting(message));
  const oldest = rest.find(({ seq }) => seq !== null);
  const lastPublic = Math.max(lastPublicSeq(rest), chat.cleared_seq || 0);
  const joins = (accepted: MessageRecord) =>
    isPrivateMessage(accepted)
      ? !hasOlder || !oldest || timelineOrder(accepted, oldest) >= 0
      : accepted.seq! > lastPublic;
  const joining = waiting.map(({ id }) => ofChat!.get(id)!).filter(joins);
  return mergeIntoTimeline(rest, joining, chat, myId);
}
