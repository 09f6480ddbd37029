/*
 * Turns the data of a tapped notification into at most one move in the app. The payload is first
 * reduced to a target, without asking the server or touching the router. A call is the exception:
 * the server is asked whether one is coming in, and the answer goes to the hub listeners, or the
 * target becomes the chat. `isCurrent` is asked again after these waits and is also handed to
 * `router.run`.
 */
import type { Href } from 'expo-router';
import { ask } from '../ask';
import { goToChat, router } from '../navigation';
import { hubListeners } from '../store/live/hub-events';
import { refreshMe } from '../store/session/account';
import { state } from '../store/state';

/** The fields read from a notification. Anybody may have sent them: check each before use. */
export interface PushPayloadRecord {
  type?: unknown;
  chat_id?: unknown;
  seq?: unknown;
  id?: unknown;
  request_id?: unknown;
  support_chat_id?: unknown;
}

type PushTarget =
  | { open: 'route'; href: Href }
  | { open: 'chat'; chatId: string; seq?: number }
  | { open: 'incoming call'; chatId?: string }
  | { open: 'nothing' };

const text = (value: unknown): string | undefined =>
  typeof value === 'string' && value !== '' ? value : undefined;

/**
 * Both 42 and '42' give 42; 0, '-1', '4.2' and unsafe integers give undefined, so the chat opens
 * without a message number.
 */
function messageNumber(value: unknown): number | undefined {
  const number = typeof value === 'string' && /^\d+$/.test(value) ? Number(value) : value;
  return Number.isSafeInteger(number) && (number as number) > 0 ? (number as number) : undefined;
}

const route = (pathname: string, params?: Record<string, string>): PushTarget => ({
  open: 'route',
  href: (params ? { pathname, params } : pathname) as Href,
});

/** Where a tapped notification leads. */
function pushTarget(data: PushPayloadRecord | null | undefined): PushTarget {
  const type = text(data?.type);
  if (!data || !type) return { open: 'nothing' };
  const chatId = text(data.chat_id);
  const requestId = text(data.request_id);
  const id = text(data.id);
  const supportChatId = text(data.support_chat_id);

  // An id of another form falls through to the last line, where a `chat_id` can still open a chat.
  if (type === 'device_link' && id && /^dl_[A-Za-z0-9_-]{22}$/.test(id)) {
    return route('/device-link/[id]', { id });
  }
  if (type === 'call') return { open: 'incoming call', chatId };
  if (type === 'requests' && chatId) return route('/chat/info/[id]', { id: chatId });
  if (type === 'private_request_accepted' && supportChatId) {
    return { open: 'chat', chatId: supportChatId };
  }
  // Needs both ids for the single request; with one missing, the list opens instead.
  if (type === 'private_request' || type === 'private_request_updated') {
    return chatId && requestId
      ? route('/message-request/[id]', { id: chatId, request: requestId, reviewer: 'pending' })
      : route('/private-requests');
  }
  if (type === 'private_request_rejected' && chatId) {
    return route('/message-request/[id]', {
      id: chatId,
      ...(requestId && { request: requestId }),
    });
  }
  if (type === 'invites') return route('/invites');
  // Unknown types end here too, as do known ones that lacked an id above.
  return chatId ? { open: 'chat', chatId, seq: messageNumber(data.seq) } : { open: 'nothing' };
}

/** Opens the target of a tapped notification, while `isCurrent` returns true. */
export async function openFromNotification(
  data: PushPayloadRecord | null | undefined,
  isCurrent: () => boolean = () => true,
): Promise<void> {
  if (!isCurrent()) return;
  let target = pushTarget(data);
  if (target.open === 'incoming call') {
    const { chatId } = target;
    // A failed request counts as no call.
    const answer = await ask('GET /calls/incoming').catch(() => null);
    // After a cold start, the store may not know yet that calls are switched on.
    if (answer?.call && state().features.direct_calls !== true) {
      // A failed refresh doesn't hold back the call.
      await refreshMe().catch(() => undefined);
    }
    if (!isCurrent()) return;
    if (answer?.call) {
      // `type` comes after the spread, so it wins over a `type` in the answer.
      for (const listener of hubListeners) listener({ ...answer.call, type: 'call' });
      return;
    }
    // With no call coming in, a payload with `chat_id` 'c1' opens chat 'c1', without its `seq`.
    target = chatId ? { open: 'chat', chatId } : { open: 'nothing' };
  }
  if (target.open === 'route') {
    const { href } = target;
    router.run((bound) => bound.push(href), isCurrent);
  } else if (target.open === 'chat') {
    const { chatId, seq } = target;
    router.run((bound) => goToChat(bound, chatId, seq), isCurrent);
  }
}
