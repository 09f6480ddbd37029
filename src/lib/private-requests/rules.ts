import { dateNow } from '@/platform/time';
import type { ChatRecord, SupportRecord } from '../records';

/** Messages that a member may have in one request before it is decided. */
export const PRIVATE_REQUEST_MESSAGE_LIMIT = 3;
/** Longest message, in UTF-16 units. */
export const PRIVATE_REQUEST_TEXT_LIMIT = 4_000;
/** After a request was declined, a new one waits for 12 hours. */
export const PRIVATE_RETRY_DELAY = 43_200_000;

type Chat = ChatRecord | null | undefined;

/** A chat of a shape in which private requests exist. */
export const isPrivateMessagingGroup = (chat: Chat): boolean =>
  !!chat &&
  (chat.kind === 'community' || chat.kind === 'group') &&
  chat.format !== 'channel' &&
  !chat.parent;

export const canSendPrivateRequest = (chat: Chat): boolean =>
  isPrivateMessagingGroup(chat) && chat?.role === 'member' && !!chat.private_chat;

/** The user is one of those who receive what members write in private, also while they may not write. */
export const isInPrivateTeam = (chat: Chat): boolean =>
  isPrivateMessagingGroup(chat) &&
  (chat?.role === 'owner' || (chat?.role === 'admin' && chat.private_to !== 'coaches'));

/** By the clock perhaps before the record says so. */
export const isSupportClosed = (
  { status, closes_at }: SupportRecord,
  now: number = dateNow(),
): boolean => status === 'closed' || closes_at <= now;

export const canReviewPrivateRequests = (chat: Chat): boolean =>
  !!chat?.private_chat && isInPrivateTeam(chat);
