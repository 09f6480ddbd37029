/*
 * Registers the device for push on behalf of the signed-in user, and turns a tapped notification
 * into a place in the app. Registering sets the channels, checks `mayNotify`, posts the token and
 * then listens for new tokens; `forgetPush` resets this at sign-out so that the next account
 * starts over. A tap passes through `pushTarget`, which only reads the data, and then
 * `openFromNotification`, which asks the server about calls and navigates.
 */
import type { Href } from 'expo-router';
import { Platform } from 'react-native';
import { lang, t } from '@/i18n';
import {
  dismissAllNotices,
  dismissNotice,
  mayNotify,
  type NoticeChannel,
  onPushToken,
  pushToken,
  setChannel,
  showNothingInForeground,
  shownNotices,
} from '@/platform/push';
import { api, APP_CAP } from './api';
import { kvGet, kvSet } from './db';
import { goToChat, router } from './navigation';
import { hubListeners } from './store/hub-events';

/** The server hears of an unchanged registration again after a week. */
const REPEAT_AFTER_MS = 604_800_000;

// What arrives while the app is open is shown by the app itself.
showNothingInForeground();

/**
 * A function rather than a constant, so that `t` gives the names when the device registers, not
 * when the module loads.
 */
const channels = (): NoticeChannel[] => [
  {
    id: 'messages',
    name: t('chat.insights.messagesId'),
    urgent: false,
    vibration: [0, 180],
    isPublic: false,
  },
  {
    id: 'mentions',
    name: t('settings.mentionsMentions'),
    urgent: false,
    vibration: [0, 180, 120, 180],
    isPublic: false,
  },
  {
    id: 'calls',
    name: t('push.calls'),
    urgent: true,
    vibration: [0, 600, 400, 600, 400, 600],
    isPublic: true,
  },
];

let registered = false;
let stopListening: (() => void) | undefined;

async function registerToken(token: string): Promise<void> {
  // A changed token, language or `APP_CAP` is posted at once; otherwise the age decides.
  // Registered six days ago, the device is known; after eight days it is posted again. A missing
  // `pushAt` counts as 0 and so as too old.
  const isKnown =
    kvGet('pushToken') === token &&
    kvGet('pushLang') === lang &&
    kvGet('pushCap') === APP_CAP &&
    (kvGet<number>('pushAt') ?? 0) > Date.now() - REPEAT_AFTER_MS;
  if (isKnown) return;
  const platform = Platform.OS === 'ios' ? 'ios' : 'android';
  await api('POST', '/me/push', { token, platform });
  // Stored only after the server has answered: if the call throws, the old values stay and the
  // next attempt posts again.
  kvSet('pushToken', token);
  kvSet('pushLang', lang);
  kvSet('pushCap', APP_CAP);
  kvSet('pushAt', Date.now());
}

/** Registers this device for push, once a run; never fails. */
export async function registerPush(): Promise<void> {
  if (registered) return;
  // Set before the first wait, so that a second call during registration returns at once.
  registered = true;
  try {
    for (const channel of channels()) await setChannel(channel);
    // Without permission `registered` stays true, so further calls do nothing until `forgetPush`
    // or a new run of the app.
    if (!(await mayNotify())) return;
    await registerToken(await pushToken());
    // Ends an earlier listener, so that a new token isn't posted twice.
    stopListening?.();
    stopListening = onPushToken((token) => {
      registerToken(token).catch(() => undefined);
    });
  } catch {
    registered = false; // the next call starts over
  }
}

/** For signing out: the next account registers anew, and nothing of this one stays on the screen. */
export function forgetPush(): void {
  registered = false;
  stopListening?.();
  stopListening = undefined;
  // Without a stored token `isKnown` is false, so the next account posts even if the device's
  // token is the same.
  if (kvGet('pushToken') !== null) kvSet('pushToken', null);
  dismissAllNotices().catch(() => undefined);
}

/**
 * Notices of other chats, or without data, stay. A failure ends the loop, leaves the remaining
 * ones and isn't passed to the caller.
 */
export async function clearChatNotifications(chatId: string): Promise<void> {
  try {
    for (const { id, data } of await shownNotices()) {
      if ((data as PushPayloadRecord | null)?.chat_id === chatId) await dismissNotice(id);
    }
  } catch {
    // they go when the user looks at them
  }
}

/** The data of a notification, as far as it is read; whoever sent it, each field is checked before its use. */
export interface PushPayloadRecord {
  type?: unknown;
  chat_id?: unknown;
  seq?: unknown;
  id?: unknown;
  request_id?: unknown;
  support_chat_id?: unknown;
}

/**
 * `incoming call` is provisional: `openFromNotification` asks the server whether there is still a
 * call, and `chatId` is where the tap leads if there isn't.
 */
export type PushTarget =
  | { open: 'route'; href: Href }
  | { open: 'chat'; chatId: string; seq?: number }
  | { open: 'incoming call'; chatId?: string }
  | { open: 'nothing' };

const text = (value: unknown): string | undefined =>
  typeof value === 'string' && value !== '' ? value : undefined;

/**
 * Takes a number or its digits: 42 and "42" both give 42. Zero, negatives, "4.2" and numbers
 * beyond the safe integers give undefined, and the chat then opens without a message number.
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
export function pushTarget(data: PushPayloadRecord | null | undefined): PushTarget {
  const type = text(data?.type);
  if (!data || !type) return { open: 'nothing' };
  const chatId = text(data.chat_id);
  const requestId = text(data.request_id);
  const id = text(data.id);
  const supportChatId = text(data.support_chat_id);

  // The whole id must fit the pattern before it goes into a route. Otherwise the notification
  // falls through to the last line and opens its chat, if it names one.
  if (type === 'device_link' && id && /^dl_[A-Za-z0-9_-]{22}$/.test(id)) {
    return route('/device-link/[id]', { id });
  }
  if (type === 'call') return { open: 'incoming call', chatId };
  if (type === 'requests' && chatId) return route('/chat/info/[id]', { id: chatId });
  if (type === 'private_request_accepted' && supportChatId) {
    return { open: 'chat', chatId: supportChatId };
  }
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
  // Unknown types end here, and so does `private_request_accepted` without a support chat: it
  // opens the chat in `chat_id` instead.
  return chatId ? { open: 'chat', chatId, seq: messageNumber(data.seq) } : { open: 'nothing' };
}

/** Follows a tapped notification; `isCurrent` says whether its listener and its user are still there. */
export async function openFromNotification(
  data: PushPayloadRecord | null | undefined,
  isCurrent: () => boolean = () => true,
): Promise<void> {
  if (!isCurrent()) return;
  let target = pushTarget(data);
  if (target.open === 'incoming call') {
    const { chatId } = target;
    const answer = await api<{ call?: object } | null>('GET', '/calls/incoming').catch(() => null);
    // Asked again, because the user may have signed out while the server was answering.
    if (!isCurrent()) return;
    if (answer?.call) {
      // `type` comes last so that a field of the same name in the answer can't replace it. The
      // listeners take over from here, so nothing is navigated.
      for (const listener of hubListeners) listener({ ...answer.call, type: 'call' });
      return;
    }
    // There is no call any more, or the lookup failed, so the tap leads to the chat, if one is
    // named.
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
