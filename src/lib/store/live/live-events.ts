import { AppState } from 'react-native';
import { usePrefs } from '../../prefs';
import { hasPrivateVisibility, isPrivateMessage } from '../../private-messages';
import { toastUnlessError, untoast } from '../../toast';
import { messagesMissing } from '../events';
import { cachePublicHistory } from '../window/history-cache';
import { liveBuffer, privateArrivals, revision } from '../window/history-revision';
import { type AcceptedMessage, addArrivals, type Arrival } from '../window/window-arrivals';
import { createFrameBatch } from './frame-batch';
import { type LiveBatch, liveBatch } from './live-batch';
import { noteMention, noteMentionIn } from './live-mentions';
import { applyPreview, type ChatPreview, previewOf } from './live-previews';
import { stampChange } from './live-stamps';
import { notifyMessageUpdates } from './message-updates';

type LiveEvent =
  /** The account socket announces a chat's newest message. */
  | { type: 'preview'; data: ChatPreview; mentionsMe: boolean }
  /** The preview of the newest message has changed. */
  | { type: 'head'; data: Required<Pick<ChatPreview, 'seq' | 'rev' | 'preview' | 'sender'>> }
  | { type: 'message' | 'update'; message: AcceptedMessage }
  | { type: 'typing'; name: string; at: number };

/** `epoch`: the chat's history revision as the event arrived. */
export type LiveEventRecord = LiveEvent & { id: string; epoch: number };

/** Events of both sockets wait here, so that a burst causes one state update. */
export const liveEvents = createFrameBatch<LiveEventRecord>(applyLiveBatch);

export const queueLiveEvent = (chatId: string, event: LiveEvent): void =>
  liveEvents.enqueue({ ...event, id: chatId, epoch: revision(chatId) });

/** The notice of a new message, and the chat that has it. */
let told: { chatId: string; text: string } | undefined;

/** Not shown inside the chat itself: it would cover the new message. */
export function hideNoticeOf(chatId: string): void {
  if (told?.chatId === chatId) untoast(told.text);
}

function applyLiveBatch(events: LiveEventRecord[]): void {
  const batch = liveBatch();
  const isSeen = AppState.currentState === 'active';
  const arrivals = new Map<string, Arrival[]>();
  let notice: typeof told;
  for (const event of events) {
    if (event.epoch !== revision(event.id)) continue;
    const text = applyEvent(batch, event, arrivals);
    if (text !== undefined) notice = { chatId: event.id, text };
  }
  const incomplete = [...arrivals].flatMap(([chatId, list]) =>
    receiveMessages(batch, chatId, list) ? [chatId] : [],
  );
  batch.publish();
  incomplete.forEach(messagesMissing.emit);
  if (!notice || !isSeen || !usePrefs.getState().inAppToast) return;
  told = notice;
  toastUnlessError(notice.text);
}

/** Returns the notice to show, if any. Collects messages in `arrivals` for their chat's window. */
function applyEvent(
  batch: LiveBatch,
  event: LiveEventRecord,
  arrivals: Map<string, Arrival[]>,
): string | undefined {
  const chatId = event.id;
  const chat = batch.chat(chatId);
  if (!chat?.role) return undefined;
  const clearedSeq = chat.cleared_seq || 0;
  switch (event.type) {
    case 'preview': {
      const { data, mentionsMe } = event;
      if (data.seq <= clearedSeq) return undefined;
      const notice = applyPreview(batch, chat, data, 'account');
      const knownSeq = batch.before.chats[chatId]?.last_seq ?? 0;
      if (mentionsMe) noteMention(batch, chatId, data.seq, true, data.seq <= knownSeq);
      return notice;
    }
    case 'head': {
      const { seq, rev, preview, sender } = event.data;
      if (seq !== chat.last_seq || seq <= clearedSeq || rev < (chat.preview_rev ?? 0))
        return undefined;
      batch.setChat({ ...chat, last_text: preview, last_sender: sender, preview_rev: rev });
      stampChange(chatId, 'preview');
      return undefined;
    }
    case 'typing':
      batch.set('typing', chatId, { name: event.name, at: event.at });
      return undefined;
    default: {
      const { message } = event;
      const isPrivate = isPrivateMessage(message);
      if (!hasPrivateVisibility(chat, message, batch.before.me?.id)) return undefined;
      if (!isPrivate && message.seq <= clearedSeq) return undefined;
      const arrival = { message, isNew: event.type === 'message' };
      const ofChat = arrivals.get(chatId);
      if (ofChat) ofChat.push(arrival);
      else arrivals.set(chatId, [arrival]);

      let notice: string | undefined;
      if (arrival.isNew) {
        if (batch.get('typing', chatId)) batch.set('typing', chatId, undefined);
        if (isPrivate) privateArrivals.set(chatId, message);
        else notice = applyPreview(batch, chat, previewOf(message), 'chat');
      }
      noteMentionIn(batch, chatId, arrival);
      return notice;
    }
  }
}

/**
 * Passes a chat's messages to the cache, listeners and window. Returns whether the window lacks
 * messages before them.
 */
function receiveMessages(batch: LiveBatch, chatId: string, arrivals: Arrival[]): boolean {
  const chat = batch.chat(chatId);
  if (!chat) return false;
  const changes = arrivals.filter((arrival) => !arrival.isNew).map((arrival) => arrival.message);
  cachePublicHistory(
    chat,
    arrivals.map((arrival) => arrival.message),
  );
  notifyMessageUpdates(chatId, changes);
  const { openingWindow, openChatId } = batch.before;
  if (!openingWindow || chatId !== openChatId) return addArrivals(batch, chat, arrivals);
  holdForOpening(chatId, changes);
  return false;
}

/**
 * Keeps changed messages for the window being loaded, whose copies may be older. New messages are
 * in it anyway.
 */
function holdForOpening(chatId: string, changes: AcceptedMessage[]): void {
  for (const message of changes) {
    if (message.rev === undefined) continue;
    const buffer = liveBuffer.get(chatId) ?? new Map<number, AcceptedMessage>();
    liveBuffer.set(chatId, buffer);
    if ((buffer.get(message.seq)?.rev ?? -1) <= message.rev) buffer.set(message.seq, message);
  }
}
