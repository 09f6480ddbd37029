import { dateNow } from '@/platform/time';
import type { ChatRecord, SupportRecord } from '../records';

/** The most messages that a member may send in a request before it is decided. */
export const PRIVATE_REQUEST_MESSAGE_LIMIT = 3;
/** Longest message, in UTF-16 units. */
export const PRIVATE_REQUEST_TEXT_LIMIT = 4_000;
/** Time until a new request is allowed after a declined one: 12 hours. */
export const PRIVATE_RETRY_DELAY = 43_200_000;

type Chat = ChatRecord | null | undefined;

/** Whether a chat of this kind can have private requests. */
export const isPrivateMessagingGroup = (chat: Chat): boolean =>
  !!chat &&
  (chat.kind === 'community' || chat.kind === 'group') &&
  chat.format !== 'channel' &&
  !chat.parent;

export const canSendPrivateRequest = (chat: Chat): boolean =>
  isPrivateMessagingGroup(chat) && chat?.role === 'member' && !!chat.private_chat;

/** Whether the user receives members' private messages, even while members can't write any. */
export const isInPrivateTeam = (chat: Chat): boolean =>
  isPrivateMessagingGroup(chat) &&
  (chat?.role === 'owner' || (chat?.role === 'admin' && chat.private_to !== 'coaches'));

/** Also true once the closing time has passed on the device's clock. */
export const isSupportClosed = (
  { status, closes_at }: SupportRecord,
  now: number = dateNow(),
): boolean => status === 'closed' || closes_at <= now;

export const canReviewPrivateRequests = (chat: Chat): boolean =>
  !!chat?.private_chat && isInPrivateTeam(chat);
