import { clearMessages, kvGet, kvSet, purgePrivateHistory } from '../../db';
import { rememberProtectedChannel } from '../../media';
import {
  hasPrivateVisibility,
  isPrivateMessage,
  isPrivateStaff,
  isProtectedChat,
} from '../../private-messages';
import type { ChatRecord } from '../../records';
import { sentAhead } from '../delivery/sent-ahead';
import { historyPurged } from '../events';
import { forChat, publish, state } from '../state';
import { logStorageFailure } from '../storage-failure';
import { forgetMixedHistory, orderHistoryStorage } from '../window/history-cache';
import { invalidateHistory, publicEdge, privateArrivals } from '../window/history-revision';
import { forgetMentions } from './unread-mentions';

/** Channels derived from a group have protected media, which the media keys don't show. */
export function rememberProtected(chat: ChatRecord): void {
  if (chat.parent) rememberProtectedChannel(chat.id);
  if (chat.updates_channel_id) rememberProtectedChannel(chat.updates_channel_id);
}

const HISTORY_SETTINGS = ['mixed-history:', 'changed:', 'history-cursor:'];

/**
 * Deletes history that the user may no longer see: everything with `full`, otherwise the private
 * messages that the new chat record hides.
 */
export function purgeHistory(chatId: string, chat: ChatRecord | undefined, full = false): void {
  const myId = state().me?.id;
  const isVisible = (message: Parameters<typeof hasPrivateVisibility>[1]) =>
    !full && hasPrivateVisibility(chat, message, myId);
  invalidateHistory(chatId);
  historyPurged.emit(chatId, full ? null : isVisible);
  if (full) {
    orderHistoryStorage(() => clearMessages(chatId)).catch(logStorageFailure);
    forgetMentions(chatId);
    forgetMixedHistory(chatId);
    publicEdge.delete(chatId);
    privateArrivals.delete(chatId);
    for (const prefix of HISTORY_SETTINGS) {
      if (kvGet(prefix + chatId) !== null) kvSet(prefix + chatId, null);
    }
  } else {
    purgePrivateHistory(chatId).catch(logStorageFailure);
  }
  const msgs = (state().msgs[chatId] ?? []).filter(isVisible);
  publish(
    forChat(
      chatId,
      full ? { msgs, hasOlder: false, hasNewer: false, pins: [], unreadMentionSeqs: [] } : { msgs },
    ),
  );
}

/** Drops what was cleared from the history on another device. Unsent messages stay. */
function dropCleared(chatId: string, clearedSeq: number): void {
  invalidateHistory(chatId);
  forgetMentions(chatId);
  const { msgs, pins, unreadMentionSeqs } = state();
  const isAfter = (seq: number) => seq > clearedSeq;
  publish(
    forChat(chatId, {
      msgs: (msgs[chatId] ?? []).filter((message) => {
        const accepted = sentAhead(chatId, message.id) ?? message;
        return accepted.seq == null || (!isPrivateMessage(accepted) && isAfter(accepted.seq));
      }),
      pins: (pins[chatId] ?? []).filter(isAfter),
      unreadMentionSeqs: (unreadMentionSeqs[chatId] ?? []).filter(isAfter),
    }),
  );
}

/**
 * Deletes what the user may no longer see after a change of the chat record. Returns whether the
 * held history became invalid.
 */
export function reconcileAccess(
  held: ChatRecord | undefined,
  incoming: ChatRecord | undefined,
  chatId: string,
): boolean {
  if (incoming) rememberProtected(incoming);
  if (!held?.role) return false;
  const lostProtection = isProtectedChat(held, chatId) && !isProtectedChat(incoming, chatId);
  if (!incoming?.role || lostProtection) {
    purgeHistory(chatId, incoming, true);
    return true;
  }
  if ((incoming.cleared_seq || 0) > (held.cleared_seq || 0)) {
    dropCleared(chatId, incoming.cleared_seq);
    return true;
  }
  const seesTheSame =
    isPrivateStaff(held) === isPrivateStaff(incoming) &&
    (held.private_to ?? 'staff') === (incoming.private_to ?? 'staff');
  if (seesTheSame) return false;
  purgeHistory(chatId, incoming);
  return true;
}
