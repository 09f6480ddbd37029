/*
 * Passes notifications between expo-notifications and the app's own `Notice` and `NoticeTap`
 * shapes. `noticeOf` reduces a request to its id and data, and `tapOf` adds the chosen action, so
 * shown notices, the last tap and live taps carry the same form. The id is what `dismissNotice`
 * takes. The two listeners return a function that ends their subscription.
 */
import * as Notifications from 'expo-notifications';
import type { Notice, NoticeChannel, NoticeTap } from './push';

export type { Notice, NoticeChannel, NoticeTap };

/** Creates or updates a channel; phones without channels ignore it. */
export async function setChannel(channel: NoticeChannel): Promise<void> {
  await Notifications.setNotificationChannelAsync(channel.id, {
    name: channel.name,
    importance: channel.urgent
      ? Notifications.AndroidImportance.MAX
      : Notifications.AndroidImportance.HIGH,
    vibrationPattern: channel.vibration,
    lockscreenVisibility: channel.isPublic
      ? Notifications.AndroidNotificationVisibility.PUBLIC
      : Notifications.AndroidNotificationVisibility.PRIVATE,
    bypassDnd: false,
  });
}

/** Asks the user if permission isn't granted yet. */
export async function mayNotify(): Promise<boolean> {
  const held = await Notifications.getPermissionsAsync();
  if (held.status === 'granted') return true;
  return (await Notifications.requestPermissionsAsync()).status === 'granted';
}

/**
 * The token of the device's own push service (FCM or APNs), not an Expo push token.
 */
export const pushToken = async (): Promise<string> =>
  String((await Notifications.getDevicePushTokenAsync()).data);

export function onPushToken(listener: (token: string) => void): () => void {
  const subscription = Notifications.addPushTokenListener((token) => listener(String(token.data)));
  return () => subscription.remove();
}

export const showNothingInForeground = (): void =>
  Notifications.setNotificationHandler({
    handleNotification: async () => ({
      shouldShowBanner: false,
      shouldShowList: false,
      shouldPlaySound: false,
      shouldSetBadge: false,
    }),
  });

/** iOS delivers the server's data as the trigger's payload. */
function noticeOf({ identifier, content, trigger }: Notifications.NotificationRequest): Notice {
  const payload = trigger && 'payload' in trigger ? trigger.payload : undefined;
  // The payload counts only if `content.data` is null or undefined: an empty object there would
  // hide it.
  return { id: identifier, data: content.data ?? payload };
}

export const shownNotices = async (): Promise<Notice[]> =>
  (await Notifications.getPresentedNotificationsAsync()).map(({ request }) => noticeOf(request));

export const dismissNotice = (id: string): Promise<void> =>
  Notifications.dismissNotificationAsync(id);

export const dismissAllNotices = (): Promise<void> => Notifications.dismissAllNotificationsAsync();

/**
 * A tap on the notice itself, rather than on one of its buttons, gives the library's default
 * action identifier.
 */
const tapOf = (response: Notifications.NotificationResponse): NoticeTap => ({
  ...noticeOf(response.notification.request),
  action: response.actionIdentifier,
});

/** The tap that launched the app, or the newest since. */
export function lastTap(): NoticeTap | null {
  // The library keeps this response until `forgetLastTap` clears it, so without that call the same
  // tap can be handled twice.
  const response = Notifications.getLastNotificationResponse();
  return response ? tapOf(response) : null;
}

export const forgetLastTap = (): void => Notifications.clearLastNotificationResponse();

export function onTap(listener: (tap: NoticeTap) => void): () => void {
  const subscription = Notifications.addNotificationResponseReceivedListener((response) =>
    listener(tapOf(response)),
  );
  return () => subscription.remove();
}
