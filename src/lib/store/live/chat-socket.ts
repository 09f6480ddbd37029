import { steadyNow } from '@/platform/time';
import { path } from '../../api';
import { isProtectedChat } from '../../private-messages';
import { invalidatePrivateRequests, useOwnPrivateRequestsStore } from '../../private-requests';
import type { ChatSocketEventRecord, VoiceRoomRecord } from '../../records';
import { completeMessage } from '../../records/complete';
import { sameJson } from '../../same-json';
import { forgetChat, patchChat } from '../chats/chats';
import { refetchChat } from '../chats/refetch-chat';
import { chatListOutdated, historyPurged } from '../events';
import { forChat, publish, state } from '../state';
import { provenEnds } from '../window/history-revision';
import { refreshWindow } from '../window/paging';
import { type AcceptedMessage, wholeUpTo } from '../window/window-arrivals';
import { isSafeSeq } from '../window/window-rules';
import { liveEvents, queueLiveEvent } from './live-events';
import { stampChange } from './live-stamps';
import { reconnectDelay, type SocketLine, socketLine } from './socket-line';

/** The close code that ends the user's access to the chat. */
const NO_ACCESS = 4003;

/** Time for events still on their way on the account socket when the chat's socket opened. */
const SETTLED_MS = 1_000;

/** The open chat has its own socket. A lost one stays here until it reconnects or is closed. */
const lines = new Map<string, SocketLine>();

export const hasChatSocket = (chatId: string): boolean => lines.has(chatId);

export const isChatSocketOpen = (chatId: string): boolean => lines.get(chatId)?.isOpen() ?? false;

export function connectChat(chatId: string): void {
  if (!state().chats[chatId]?.role) return;
  const line = lines.get(chatId) ?? chatLine(chatId);
  lines.set(chatId, line);
  line.connect();
}

export function disconnectChat(chatId: string): void {
  lines.get(chatId)?.close();
  lines.delete(chatId);
}

historyPurged.on((chatId, isKept) => {
  if (!isKept) disconnectChat(chatId);
});

export const disconnectAllChats = (): void => [...lines.keys()].forEach(disconnectChat);

export const sendTyping = (chatId: string): void => lines.get(chatId)?.send({ type: 'typing' });

function chatLine(chatId: string): SocketLine {
  // While connections close right after opening, the history is fetched less and less often.
  let catchUps = 0;
  let caughtUpAt = -Infinity;
  let standing: ReturnType<typeof setTimeout> | undefined;
  return socketLine(path`/chats/${chatId}/ws`, {
    finalCode: NO_ACCESS,
    isWanted: () => state().openChatId === chatId,
    onOpen(again) {
      const isDue = steadyNow() - caughtUpAt >= reconnectDelay(catchUps - 1);
      if (!again) fetchMissing(chatId);
      else if (isDue) {
        catchUps += 1;
        caughtUpAt = steadyNow();
        void refreshWindow(chatId);
      }
      setTimeout(() => fetchMissing(chatId), SETTLED_MS);
      standing = setTimeout(() => {
        catchUps = 0;
        if (!isDue) void refreshWindow(chatId);
      }, SETTLED_MS);
    },
    onFrame(frame) {
      if (state().chats[chatId]?.role) receiveChatFrame(chatId, frame);
    },
    onClose(code) {
      clearTimeout(standing);
      if (code !== NO_ACCESS) return;
      if (isProtectedChat(state().chats[chatId], chatId)) forgetChat(chatId);
      chatListOutdated.emit(); // a removal isn't always announced by an event of its own
    },
  });
}

/** Fetches messages that arrived after the window was read and before the socket opened. */
function fetchMissing(chatId: string): void {
  liveEvents.flush();
  const { chats, msgs, hasNewer } = state();
  const chat = chats[chatId];
  const window = msgs[chatId];
  if (!chat || !window || hasNewer[chatId]) return;
  if (provenEnds.has(chatId) || chat.last_seq > wholeUpTo(chat, window)) void refreshWindow(chatId);
}

function acceptedMessage(value: unknown): AcceptedMessage | null {
  const message = completeMessage(value);
  return message && isSafeSeq(message.seq) ? (message as AcceptedMessage) : null;
}

function receiveChatFrame(chatId: string, frame: ChatSocketEventRecord): void {
  switch (frame.type) {
    case 'msg':
    case 'update': {
      const message = acceptedMessage(frame.message);
      const type = frame.type === 'msg' ? 'message' : 'update';
      if (message) queueLiveEvent(chatId, { type, message });
      break;
    }
    case 'typing': {
      const user = frame.user as { name?: string } | undefined;
      if (user) queueLiveEvent(chatId, { type: 'typing', name: user.name ?? '', at: steadyNow() });
      break;
    }
    case 'pins':
      if (Array.isArray(frame.pins) && !sameJson(state().pins[chatId], frame.pins)) {
        publish(forChat(chatId, { pins: frame.pins as number[] }));
      }
      break;
    case 'room':
      liveEvents.flush();
      stampChange(chatId, 'room');
      patchChat(chatId, { room: (frame.room ?? null) as VoiceRoomRecord | null });
      break;
    case 'chat_changed':
      void refetchChat(chatId, true).then((isNew) => {
        if (isNew) invalidatePrivateRequests(chatId);
      });
      break;
    case 'support_status':
      changeSupportStatus(chatId, frame);
      break;
    case 'kicked':
      leaveChat(chatId);
      break;
    default:
  }
}

function changeSupportStatus(chatId: string, { status, closes_at }: ChatSocketEventRecord): void {
  const support = state().chats[chatId]?.support;
  if (!support || (status !== 'open' && status !== 'closed') || typeof closes_at !== 'number')
    return;
  stampChange(chatId, 'support');
  patchChat(chatId, { support: { ...support, status, closes_at }, can_post: status === 'open' });
  if (support.parent) invalidatePrivateRequests(support.parent.id);
  void useOwnPrivateRequestsStore.getState().refresh();
  void refreshWindow(chatId);
}

/** The team removed the user from the chat. */
function leaveChat(chatId: string): void {
  const isProtected = isProtectedChat(state().chats[chatId], chatId);
  disconnectChat(chatId);
  if (isProtected) {
    forgetChat(chatId);
  } else {
    patchChat(chatId, { role: null });
    chatListOutdated.emit();
  }
}
