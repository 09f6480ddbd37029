/*
 * Routes each frame of the account socket to the part of the state it affects. Session, call and
 * invitation frames end in the first switch; the others go on with their `chat_id` to a second
 * one, whose leftovers reach the request handler. New messages and previews wait in the
 * `liveEvents` queue, while reads, mention snapshots and room ends change the state at once, so
 * these flush the queue first to keep the order of arrival. Several frames change nothing from
 * their own fields and only start a forced sync or a fetch.
 */
import { dateNow, steadyNow } from '@/platform/time';
import { isPrivateSequence } from '../../private-messages';
import {
  canSendPrivateRequest,
  invalidatePrivateRequests,
  settlePrivateRequestEvent,
  useOwnPrivateRequestsStore,
} from '../../private-requests';
import type { HubEventRecord, MentionSnapshot } from '../../records';
import { patchChat } from '../chats/chats';
import { acknowledgeRead } from '../chats/read-receipts';
import { sync } from '../chats/sync';
import {
  applyMentionSnapshot,
  fetchChatMentions,
  hasPendingMark,
  mentionState,
} from '../chats/unread-mentions';
import { sessionRevoked } from '../events';
import { refreshMe } from '../session/account';
import { publish, state } from '../state';
import { refreshWindow } from '../window/paging';
import { isChatSocketOpen } from './chat-socket';
import { liveEvents, queueLiveEvent } from './live-events';
import { stampChange } from './live-stamps';

/** They receive calls, declined join requests and detected screen recorders. */
export const hubListeners = new Set<(frame: HubEventRecord) => void>();

/** A place in a chat's ordinary history; 0 is its beginning. */
const isPublicPosition = (value: unknown): value is number =>
  Number.isSafeInteger(value) && (value as number) >= 0 && !isPrivateSequence(value);

const isText = (value: unknown): value is string => typeof value === 'string';

/** Handles a frame of the account socket. Frames with missing fields are ignored. */
export function receiveHubEvent(frame: HubEventRecord): void {
  switch (frame.type) {
    case 'revoked':
      // Any reason but 'deleted', even a missing one, is reported as a new device.
      sessionRevoked.emit(frame.reason === 'deleted' ? 'deleted' : 'new_device');
      break;
    case 'call':
    case 'call_accepted':
    case 'call_end':
    case 'security_capture':
      hubListeners.forEach((listener) => listener(frame));
      break;
    case 'invite':
      publish({ inviteTick: steadyNow() });
      break;
    case 'joined':
      void sync(true);
      refreshMe().catch(() => undefined);
      break;
    case 'declined':
      void sync(true);
      hubListeners.forEach((listener) => listener(frame));
      break;
    case 'request':
      void sync(true);
      break;
    default:
      if (isText(frame.chat_id)) receiveChatEvent(frame.chat_id, frame);
  }
}

function receiveChatEvent(chatId: string, frame: HubEventRecord): void {
  const chat = state().chats[chatId];
  switch (frame.type) {
    case 'chat':
      // `applyEvent` drops events of chats that the state doesn't hold, so an unknown chat gets a
      // forced sync instead of a queued preview.
      if (chat) announceMessage(chatId, frame);
      else void sync(true);
      break;
    case 'chat_preview': {
      const { seq, rev, preview, sender } = frame;
      // `rev` is required here, unlike in `announceMessage`, because a head event competes with
      // the chat's `preview_rev`: if that is 4, rev 3 is dropped and rev 4 still applies.
      if (!isPublicPosition(seq) || !isPublicPosition(rev)) break;
      if (!isText(preview) || !isText(sender)) break;
      queueLiveEvent(chatId, { type: 'head', data: { seq, rev, preview, sender } });
      break;
    }
    case 'read': {
      const { last_read_seq } = frame;
      if (!isPublicPosition(last_read_seq)) break;
      // Without the flush, the read position could pass `last_seq`, for example 11 read while
      // message 11 still waits in the queue and the chat stands at 10.
      liveEvents.flush();
      patchChat(chatId, { last_read_seq });
      acknowledgeRead(chatId, last_read_seq);
      break;
    }
    case 'mentions_read':
      if (!chat?.role) break;
      liveEvents.flush();
      // The snapshot is dropped, not kept for later.
      if (hasPendingMark(chatId)) break;
      mentionState(chatId).version += 1;
      applyMentionSnapshot(chatId, frame as HubEventRecord & MentionSnapshot);
      break;
    case 'mentions_changed':
      if (!chat?.role) break;
      // Mentions still in the queue raise the version before the request starts, not while it
      // runs.
      liveEvents.flush();
      fetchChatMentions(chatId, { unread: true, limit: 1 }).catch(() => undefined);
      break;
    case 'private_message':
      // Only the open chat is reloaded, and only while its own socket is down.
      if (chatId === state().openChatId && !isChatSocketOpen(chatId)) void refreshWindow(chatId);
      break;
    case 'room':
      // Only `live === true` means a running room; a known chat's room is cleared on any other
      // value.
      if (!chat || frame.live === true) {
        void sync(true);
        break;
      }
      liveEvents.flush(); // events from before the room's end are applied first
      stampChange(chatId, 'room');
      patchChat(chatId, { room: null });
      break;
    default:
      receiveRequestEvent(chatId, frame);
  }
}

function announceMessage(chatId: string, frame: HubEventRecord): void {
  const { seq, rev, preview, sender, sender_id, at, unread_mention } = frame;
  // The other fields have fallbacks. A missing `rev` ranks as -1 in `withNewest`: with seq 40 and
  // `preview_rev` 2 held, an event for 40 without `rev` is dropped, while one for 41 applies.
  if (!isPublicPosition(seq)) return;
  queueLiveEvent(chatId, {
    type: 'preview',
    mentionsMe: !!unread_mention,
    data: {
      seq,
      rev: isPublicPosition(rev) ? rev : undefined,
      preview: isText(preview) ? preview : '',
      sender: isText(sender) ? sender : '',
      sender_id: isText(sender_id) ? sender_id : '',
      at: typeof at === 'number' ? at : dateNow(),
    },
  });
}

const DECISIONS = new Map<string, 'accepted' | 'rejected' | 'cancelled'>([
  ['private_request_accepted', 'accepted'],
  ['private_request_rejected', 'rejected'],
  ['private_request_cancelled', 'cancelled'],
]);

/** A member's request to a group's team has come, changed or been decided. */
function receiveRequestEvent(chatId: string, frame: HubEventRecord): void {
  const { type, request_id, support_chat_id } = frame;
  const decision = DECISIONS.get(type);
  const isChange = type === 'private_request' || type === 'private_request_updated';
  // `private_request_decided` passes without a `decision`, so it only invalidates the chat's
  // requests.
  if (!decision && !isChange && type !== 'private_request_decided') return;

  invalidatePrivateRequests(chatId);
  const chat = state().chats[chatId];
  if (isChange && chat && canSendPrivateRequest(chat)) {
    void useOwnPrivateRequestsStore.getState().refresh();
  }
  if (decision && isText(request_id)) {
    const supportChatId = isText(support_chat_id) ? support_chat_id : undefined;
    settlePrivateRequestEvent(chatId, request_id, decision, supportChatId);
  }
  // Runs even if `request_id` was missing and nothing was settled.
  if (decision === 'accepted') void sync(true);
}
