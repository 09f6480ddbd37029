import {
  canSendPrivateRequest,
  isSupportClosed,
  PRIVATE_REQUEST_MESSAGE_LIMIT,
  PRIVATE_RETRY_DELAY,
  type PrivateRequestQueueRecord,
} from '@/lib/private-requests';
import type { ChatRecord, MeRecord, PrivateRequestRecord } from '@/lib/records';
import { type ThreadRow, threadRows } from '../thread/thread-rows';

/** Which of the member's requests a thread shows. */
export interface Shown {
  /** The group whose team is written to. */
  chatId: string;
  /** The request in the route; '' for none. */
  requestId: string;
  /** Always shows the group's newest request. */
  followsLatest: boolean;
}

export function shownRequest(
  requests: readonly PrivateRequestRecord[],
  { chatId, requestId, followsLatest }: Shown,
): PrivateRequestRecord | undefined {
  const ofGroup = requests.filter((request) => request.parent_chat_id === chatId);
  const named = followsLatest ? undefined : ofGroup.find(({ id }) => id === requestId);
  return named ?? ofGroup[0];
}

export interface StudentThread {
  isPending: boolean;
  /** Unsent texts are stored on the device. */
  isWaiting: boolean;
  canSend: boolean;
  /** When a new request is allowed after a declined one; 0 if there is no wait. */
  retryAt: number;
  rows: ThreadRow[];
  /** The member can't send more texts before the team has decided. */
  isFull: boolean;
}

export function studentThread(
  request: PrivateRequestRecord | undefined,
  held: {
    group: ChatRecord | undefined;
    me: MeRecord | null;
    /** Of all groups. */
    queue: readonly PrivateRequestQueueRecord[];
    /** The private chat that is about to replace the thread. */
    target: string | null;
  },
  chatId: string,
): StudentThread {
  const { group, me } = held;
  const isPending = request?.status === 'pending';
  // Offline, the request of a stored text may be unknown: the text is shown anyway.
  const isTold = ({ requestId }: PrivateRequestQueueRecord) =>
    requestId === null || !request || (isPending && requestId === request.id);
  const queue = held.queue.filter((entry) => entry.chatId === chatId && isTold(entry));
  const isWaiting = queue.length > 0;
  const canSend = canSendPrivateRequest(group);
  const messages = request && isShown(request, isWaiting, held.target) ? request.messages : [];
  const rows = canSend && me ? threadRows(me, messages, queue) : [];
  return {
    isPending,
    isWaiting,
    canSend,
    retryAt:
      request?.status === 'rejected' && request.decided_at
        ? request.decided_at + PRIVATE_RETRY_DELAY
        : 0,
    rows,
    isFull: rows.length >= PRIVATE_REQUEST_MESSAGE_LIMIT && (isPending || isWaiting),
  };
}

/** Whether the thread shows the request's texts. A decided request makes room for the next one. */
function isShown(
  { status, support_chat_id }: PrivateRequestRecord,
  isWaiting: boolean,
  target: string | null,
): boolean {
  if (status === 'pending') return true;
  return status === 'accepted' ? !!target && support_chat_id === target : !isWaiting;
}

interface Rooms {
  /** The member's private chats with all teams. */
  chats: readonly ChatRecord[];
  /** A closed private chat that the new request follows. */
  closedRoom: string | undefined;
  /** Whether the store has the accepted request's chat, and that is open. */
  isOpen: boolean;
  /** This thread has shown the request before it was decided. */
  wasSeenPending: boolean;
}

/**
 * Returns the private chat that replaces the thread, or null. An accepted request leads to its chat
 * if that is open, or if the user watched the decision or opened this very request.
 */
export function handoffTarget(
  request: PrivateRequestRecord | undefined,
  { chatId, requestId, followsLatest }: Shown,
  { chats, closedRoom, isOpen, wasSeenPending }: Rooms,
): string | null {
  const accepted = request?.status === 'accepted' ? request.support_chat_id : undefined;
  const isMeant = wasSeenPending || (!followsLatest && request?.id === requestId);
  if (accepted && accepted !== closedRoom && (isOpen || isMeant)) return accepted;
  const open = chats.find(
    ({ id, support }) =>
      id !== closedRoom &&
      support?.parent.id === chatId &&
      support.role === 'student' &&
      !isSupportClosed(support),
  );
  return open?.id ?? null;
}
