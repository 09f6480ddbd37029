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
import { ageOf, dateNow } from '@/platform/time';
import { APP_CAP, getToken } from '../api';
import { ask } from '../ask';
import { kvGet, kvSet } from '../db';

/** An unchanged registration is sent again after a week. */
const REPEAT_AFTER_MS = 604_800_000;

// While the app is open, it shows notices itself.
showNothingInForeground();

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

interface Registration {
  stopListening?: () => void;
}

/** This run's registration. Signing out ends it. */
let registration: Registration | undefined;

async function registerToken(token: string): Promise<void> {
  const isKnown =
    kvGet('pushToken') === token &&
    kvGet('pushLang') === lang &&
    kvGet('pushCap') === APP_CAP &&
    ageOf(kvGet<number>('pushAt') ?? 0) < REPEAT_AFTER_MS;
  if (isKnown) return;
  const session = getToken();
  const platform = Platform.OS === 'ios' ? 'ios' : 'android';
  await ask('POST /me/push', { body: { token, platform } });
  if (getToken() !== session) return; // the next account must register for itself
  kvSet('pushToken', token);
  kvSet('pushLang', lang);
  kvSet('pushCap', APP_CAP);
  kvSet('pushAt', dateNow());
}

/** Registers this device for push notifications, once per run. Never throws. */
export async function registerPush(): Promise<void> {
  if (registration) return;
  const mine: Registration = {};
  registration = mine;
  try {
    for (const channel of channels()) await setChannel(channel);
    if (!(await mayNotify())) return;
    await registerToken(await pushToken());
    if (registration !== mine) return;
    mine.stopListening = onPushToken((token) => {
      registerToken(token).catch(() => undefined);
    });
  } catch {
    if (registration === mine) registration = undefined; // the next call starts over
  }
}

/** For sign-out: removes the account's notifications, and lets the next account register anew. */
export function forgetPush(): void {
  registration?.stopListening?.();
  registration = undefined;
  if (kvGet('pushToken') !== null) kvSet('pushToken', null);
  dismissAllNotices().catch(() => undefined);
}

export async function clearChatNotifications(chatId: string): Promise<void> {
  const shown = await shownNotices().catch(() => []);
  const ofChat = shown.filter(
    ({ data }) => (data as { chat_id?: unknown } | null)?.chat_id === chatId,
  );
  await Promise.allSettled(ofChat.map(({ id }) => dismissNotice(id)));
}
