import type { PrivateRequestQueueRecord } from '@/lib/private-requests';
import type { PrivateRequestRecord } from '@/lib/records';

/** The fields that a request's row needs. */
export type PendingRequest = Pick<
  PrivateRequestRecord,
  'id' | 'parent_chat_id' | 'created_at' | 'messages'
>;

export const timeOf = ({ messages, created_at }: PendingRequest): number =>
  messages.at(-1)?.created_at ?? created_at;

/** What a member has written to a group's team, sent or not. */
export interface PendingRequestItem {
  chatId: string;
  request?: PendingRequest;
  queued?: PrivateRequestQueueRecord;
  /** Time of the latest text. */
  time: number;
}

/** One per group, newest first. */
export function pendingItems(
  requests: readonly PendingRequest[],
  queue: readonly PrivateRequestQueueRecord[],
): PendingRequestItem[] {
  const items = new Map<string, PendingRequestItem>();
  for (const request of requests) {
    const chatId = request.parent_chat_id;
    if (!items.has(chatId)) items.set(chatId, { chatId, request, time: timeOf(request) });
  }
  for (const queued of queue) {
    const { chatId, requestId, createdAt: time } = queued;
    const item = items.get(chatId);
    const isOfAnother = item && requestId !== null && item.request?.id !== requestId;
    if (!isOfAnother && (!item || time >= item.time)) {
      items.set(chatId, { ...item, chatId, queued, time });
    }
  }
  return [...items.values()].sort((a, b) => b.time - a.time);
}
