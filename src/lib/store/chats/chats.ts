import { dateNow } from '@/platform/time';
import { ApiError } from '../../api-error';
import { saveChat, saveChatChanges } from '../../db';
import { expireChatMute } from '../../mute';
import {
  canSendPrivateRequest,
  invalidatePrivateRequests,
  setPrivateRequestAccess,
  useOwnPrivateRequestsStore,
} from '../../private-requests';
import type { ChatRecord } from '../../records';
import { completeChat } from '../../records/complete';
import type { Incomplete } from '../../records/incomplete';
import { sameJson } from '../../same-json';
import { chatListOutdated, windowOutdated } from '../events';
import { forgetStamps, stampChange } from '../live/live-stamps';
import { publish, state } from '../state';
import { purgeHistory, reconcileAccess } from './chat-access';
import { updateChatIndex } from './chat-index';
import { scheduleMuteExpiry } from './mute-expiry';
import { forgetPrefChanges } from './pref-changes';
import { reconcileRead } from './reconcile-read';

/** Whether two records differ in who may write requests to the group's team, or review them. */
export const requestRightsDiffer = (a: ChatRecord, b: ChatRecord | undefined): boolean =>
  a.role !== b?.role || a.private_chat !== b?.private_chat || a.private_to !== b?.private_to;

/** Changes some fields of a held chat. Does nothing if the chat isn't held or nothing changes. */
export function patchChat(chatId: string, patch: Partial<Incomplete<ChatRecord>>): void {
  const held = state().chats[chatId];
  let merged = held && completeChat({ ...held, ...patch });
  if (!held || !merged) return;
  if (merged.last_seq > held.last_seq) {
    stampChange(chatId, 'newest');
    // `preview_rev` belongs to the previous newest message.
    if (!('preview_rev' in patch)) merged.preview_rev = null;
  }
  if ('last_read_seq' in patch || 'last_seq' in patch) merged = reconcileRead(merged, held);
  if (patch.role === null) {
    merged = { ...merged, last_text: '', last_sender: '', unread: 0, unread_mentions: 0 };
  }
  merged = expireChatMute(merged, dateNow());
  if (sameJson(held, merged)) return;

  const invalidated = reconcileAccess(held, merged, chatId);
  saveChat(merged);
  publish(updateChatIndex(state(), [merged]));
  if (requestRightsDiffer(held, merged)) {
    setPrivateRequestAccess(state().chats);
    invalidatePrivateRequests(chatId);
    if (canSendPrivateRequest(held) || canSendPrivateRequest(merged)) {
      void useOwnPrivateRequestsStore.getState().refresh();
    }
  }
  if (held.muted !== merged.muted || held.mute?.until !== merged.mute?.until) scheduleMuteExpiry();
  if (invalidated && merged.role) windowOutdated.emit(chatId);
}

/**
 * Adds or replaces a chat that was fetched alone: the synced list may lag behind, or have that
 * entry damaged.
 */
export function holdChat(chat: ChatRecord): void {
  saveChat(chat);
  publish(updateChatIndex(state(), [chat]));
  setPrivateRequestAccess(state().chats);
}

/** Removes a chat and everything held for it. */
export function forgetChat(chatId: string): void {
  forgetPrefChanges(chatId);
  forgetStamps(chatId);
  purgeHistory(chatId, undefined, true);
  saveChatChanges([], [chatId]);
  publish(updateChatIndex(state(), [], [chatId]));
  setPrivateRequestAccess(state().chats);
  invalidatePrivateRequests(chatId);
  scheduleMuteExpiry();
}

const DENIED_STATUS = [403, 404, 410];
const DENIED_CODES = [
  'not_member',
  'banned',
  'chat_not_found',
  'private',
  'dm_disabled',
  'support_cap_required',
];

/** Deletes a chat's history from the device if `error` says that the user has no access to it. */
export function forgetDeniedChat(chatId: string, error: unknown): void {
  if (!(error instanceof ApiError)) return;
  if (!DENIED_STATUS.includes(error.status) || !DENIED_CODES.includes(error.code)) return;
  if (state().chats[chatId]?.role) patchChat(chatId, { role: null });
  else purgeHistory(chatId, undefined, true);
  chatListOutdated.emit();
}
