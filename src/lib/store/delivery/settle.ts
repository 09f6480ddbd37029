import { storedMediaPreview } from '@/i18n/server';
import { outboxAccepted } from '../../db';
import { isPrivateMessage, timelineOrder } from '../../private-messages';
import type { ChatRecord, MessageRecord } from '../../records';
import { patchChat } from '../chats/chats';
import { markRead } from '../chats/read-receipts';
import { isChatSocketOpen } from '../live/chat-socket';
import { stampChange } from '../live/live-stamps';
import { forChat, publish, state } from '../state';
import { logStorageFailure } from '../storage-failure';
import { usesMixedHistory, writeHistoryCache } from '../window/history-cache';
import { provenEnds } from '../window/history-revision';
import { loadNewer, outdatedWindows } from '../window/paging';
import { heldMessage } from '../window/timeline-merge';
import { retryChatWindow } from '../window/window';
import { wholeUpTo } from '../window/window-arrivals';
import { mergeIntoTimeline } from '../window/window-merge';
import { trimChatWindow } from '../window/window-rules';
import { shownMessage } from './local-message';
import { leavesNoFiles, releaseOutgoing } from './outgoing-files';
import { waitAhead } from './sent-ahead';
import { releaseSentFiles } from './sent-files';

/**
 * Replaces an unsent message in its chat's window by the accepted one, or removes it if there is
 * none. If the accepted one belongs beyond the loaded history, a copy stays at the end until its
 * page is loaded.
 */
export function settleOutgoing(chatId: string, id: string, accepted?: MessageRecord): void {
  const { chats, msgs, hasNewer, hasOlder, me, openChatId, openingWindow, windowError } = state();
  const chat = chats[chatId];
  const held = msgs[chatId];
  if (!chat?.role || !held) return;
  const unsent = held.find((message) => message.id === id && message.seq === null);
  const before = unsent ? held.filter((message) => message !== unsent) : held;

  const seq = accepted?.seq ?? null;
  const isHeld = seq !== null && !!heldMessage(before, seq);
  const oldest = before.find((message) => message.seq !== null);
  // The message may be older than the window, if the answer to an earlier attempt was lost.
  const isAbove =
    !!hasOlder[chatId] && !!accepted && !!oldest && timelineOrder(accepted, oldest) < 0;
  const isBeyond = !isHeld && (!!hasNewer[chatId] || isAbove);
  const leavesGap =
    !!accepted &&
    seq !== null &&
    !isHeld &&
    !isBeyond &&
    !isPrivateMessage(accepted) &&
    seq > wholeUpTo(chat, before) + 1;
  const joins = !!accepted && !isBeyond && !leavesGap;
  if (joins && !isHeld) noteProvenEnd(chat, before);
  const waits = !!accepted && !joins && !isAbove && !!unsent;
  const merged = waits
    ? mergeIntoTimeline(held, [waitAhead(chatId, accepted, unsent.created_at)], chat, me?.id)
    : mergeIntoTimeline(before, joins ? [accepted] : [], chat, me?.id);
  const { messages, trimmed } = trimChatWindow(merged, false);
  if (messages === held && !leavesGap) return;
  publish(
    forChat(chatId, {
      msgs: messages,
      ...(leavesGap && { hasNewer: true }),
      ...(trimmed && { hasOlder: true }),
    }),
  );
  if (chatId !== openChatId) return;
  // The server can be reached again.
  if (accepted && openingWindow && windowError[chatId]) void retryChatWindow(chatId);
  else if (leavesGap) void loadNewer(chatId);
}

function noteProvenEnd(chat: ChatRecord, before: readonly MessageRecord[]): void {
  const isListening = isChatSocketOpen(chat.id) && !outdatedWindows.has(chat.id);
  if (isListening || !usesMixedHistory(chat) || provenEnds.has(chat.id)) return;
  const last = before.findLast((message) => message.seq !== null);
  if (last?.seq) provenEnds.set(chat.id, last.seq);
}

/** The chat list's preview of a message, worded as the server does. */
function previewText({ kind, text, media }: MessageRecord): string {
  switch (kind) {
    case 'image':
    case 'voice':
    case 'video':
      return storedMediaPreview(kind) ?? text;
    case 'file':
      return media?.name ? `📎 ${media.name}` : (storedMediaPreview(kind) ?? text);
    case 'lesson':
      return `🎓 ${text || media?.title || ''}`;
    default:
      return text;
  }
}

/** Shows the user's own message as the chat's newest, unless a newer message or copy is known. */
function showInChatList(chat: ChatRecord, message: MessageRecord & { seq: number }): void {
  const { seq, rev, sender } = message;
  if (seq < chat.last_seq) return;
  if (seq === chat.last_seq && chat.preview_rev != null && (rev ?? -1) < chat.preview_rev) return;
  stampChange(chat.id, 'preview');
  patchChat(chat.id, {
    last_seq: seq,
    preview_rev: rev,
    last_text: previewText(message),
    last_sender: sender.title || sender.name,
    last_at: message.created_at,
  });
}

/** A processed video may reach the chat before the answer that calls it "processing". */
const isReadyVideo = ({ seq, media }: MessageRecord) =>
  seq !== null && (media?.video_state === 'ready' || media?.video_state === 'original');

/** Moves a message that the server has accepted from the outbox to the history. */
export function acceptOutgoing(chatId: string, sent: MessageRecord, answered: MessageRecord): void {
  const shown = shownMessage(chatId, sent.id);
  const keepsFile = sent.kind !== 'video' && !leavesNoFiles(sent, chatId);
  const local_uri = keepsFile ? shown?.local_uri : undefined;

  const chat = state().chats[chatId];
  const isOutdated = answered.media?.video_state === 'processing' && shown && isReadyVideo(shown);
  const accepted = isOutdated ? shown : answered;
  const { seq } = accepted;
  const isCleared = seq !== null && !isPrivateMessage(accepted) && seq <= (chat?.cleared_seq || 0);
  const stored = writeHistoryCache(chatId, isCleared ? [] : [accepted]).catch(logStorageFailure);
  // Files are deleted last: while the outbox row exists, the next start may need them.
  outboxAccepted(sent.id, stored)
    .then(() => releaseOutgoing(sent, chatId, local_uri))
    .catch(logStorageFailure);
  if (!chat?.role) return;
  if (isCleared) {
    settleOutgoing(chatId, sent.id); // cleared on another device meanwhile
    return;
  }
  settleOutgoing(chatId, sent.id, local_uri ? { ...accepted, local_uri } : accepted);
  if (state().openChatId !== chatId) releaseSentFiles(chatId);
  if (seq === null || isPrivateMessage(sent) || isPrivateMessage(accepted)) return;
  if (seq === chat.last_read_seq + 1) markRead(chatId, seq);
  showInChatList(state().chats[chatId] ?? chat, { ...accepted, seq });
}
