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
  /** The request that the address names; '' for none. */
  requestId: string;
  /** The group's newest request is shown, whichever that is. */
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

/** How the member's request stands. */
export interface StudentThread {
  isPending: boolean;
  /** Texts wait on the device. */
  isWaiting: boolean;
  canSend: boolean;
  /** From when on a new request may follow the declined one; 0 without such a wait. */
  retryAt: number;
  rows: ThreadRow[];
  /** No more texts fit in before the team has decided. */
  isFull: boolean;
}

export function studentThread(
  request: PrivateRequestRecord | undefined,
  held: {
    group: ChatRecord | undefined;
    me: MeRecord | null;
    /** Of all groups. */
    queue: readonly PrivateRequestQueueRecord[];
    /** The private chat that is about to take the thread's place. */
    target: string | null;
  },
  chatId: string,
): StudentThread {
  const { group, me } = held;
  const isPending = request?.status === 'pending';
  // Without a connection nothing is known of the request that a stored text was written for: it is shown all the same.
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

/** Whether a request's own texts stand in the thread. What was decided makes room for the next one. */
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
  /** One that is over, and that a new request is to follow. */
  closedRoom: string | undefined;
  /** Whether the app holds the accepted request's chat, and that is open. */
  isOpen: boolean;
  /** This thread saw the request before it was decided. */
  wasSeenPending: boolean;
}

/**
 * The private chat that takes the thread's place, if there is one. An accepted request leads to its own while that is
 * open, and in any case from a thread that watched the decision or was opened for this very request.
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
