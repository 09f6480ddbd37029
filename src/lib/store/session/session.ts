import { desktop } from '@/platform/desktop';
import { deleteFolder } from '@/platform/files';
import { forgetShownPictures } from '@/platform/pictures';
import { reloadTab } from '@/platform/tab-news';
import { dateNow } from '@/platform/time';
import { dropToken, getToken, loadToken, setToken, setUnauthorizedHandler } from '../../api';
import { send, ask, inTime } from '../../ask';
import {
  clearAll,
  holdsAccount,
  kvGet,
  kvSet,
  loadChats,
  outboxAll,
  type StoredChats,
} from '../../db';
import { clearViewedMediaCache } from '../../media-cache';
import { expireChatMute } from '../../mute';
import { closeMuteOptions } from '../../mute-target';
import { PREF_DEFAULTS, usePrefs } from '../../prefs';
import { stopPrivateRequestSession } from '../../private-requests';
import type {
  AcademyMembershipRecord,
  DeviceRecord,
  Given,
  MeRecord,
  SignInAnswer,
} from '../../records';
import { sharedFolder } from '../../share/folder';
import { rememberProtected } from '../chats/chat-access';
import { EMPTY_CHAT_INDEX, indexChats } from '../chats/chat-index';
import { scheduleMuteExpiry, stopMuteTimer } from '../chats/mute-expiry';
import { forgetAllReads, restorePendingReads } from '../chats/read-receipts';
import { restartSyncClock, sync } from '../chats/sync';
import { purgeQueue } from '../delivery/purge-queue';
import { sessionRevoked } from '../events';
import { startRealtime, stopRealtime } from '../live/realtime';
import { NO_SESSION, publish, type SignOutReason, state, type StoreState } from '../state';
import { logStorageFailure } from '../storage-failure';
import { orderHistoryStorage } from '../window/history-cache';
import { warmChats } from '../window/warm-up';
import { lacksProfile, refreshMe, startRequestSession } from './account';
import { afterPaint } from './after-paint';
import { deviceRecord } from './device-record';
import { forgetSession } from './session-memory';
import { keptSwitches } from './switches';

/** Links opened before signing in: they are followed afterwards. */
const PENDING_LINKS = ['pending_join', 'pending_invite'];

/** Set if the last session's token could not be deleted, so that the next start doesn't use it. */
const TOKEN_LEFT_KEY = 'tokenLeft';

/** Long enough for a slow connection, short enough for the user to wait. */
const FAREWELL_MS = 3_000;

/** The number of unread chats that are not muted. */
export const selectUnreadChats = (store: StoreState): number => store.unreadChatIds.length;

/** Deletes data left by a sign-out that failed to clear the storage. */
async function clearLeft(reading: Promise<StoredChats>): Promise<void> {
  const { chats } = await reading;
  if (getToken() !== null || (chats.length === 0 && outboxAll().length === 0 && !kvGet('me')))
    return;
  await orderHistoryStorage(() => clearAll(PENDING_LINKS)).catch(logStorageFailure);
}

async function rememberedToken(): Promise<string | null> {
  if (!kvGet(TOKEN_LEFT_KEY)) return loadToken();
  await setToken(null);
  kvSet(TOKEN_LEFT_KEY, null);
  return null;
}

/** Shows the stored session at once; requests start after the first paint. */
export async function bootstrap(): Promise<void> {
  setUnauthorizedHandler((code) => {
    void logout(code === 'session_revoked' ? 'new_device' : 'ended');
  });
  const reading = loadChats().catch(() => ({ chats: [], academies: {} })); // while the token loads
  let isUnknown = false;
  const token = await rememberedToken().catch(() => {
    isUnknown = true; // the device may only be locked
    return null;
  });
  if (token === null) {
    publish({ ready: true, authed: false });
    if (!isUnknown) void clearLeft(reading);
    return;
  }
  const { chats, academies } = await reading;
  const isCurrent = () => getToken() === token;
  if (!isCurrent()) return;
  restorePendingReads();
  chats.forEach(rememberProtected);
  const me = kvGet<MeRecord>('me');
  const now = dateNow();
  publish({
    ready: true,
    authed: true,
    me,
    ...keptSwitches(),
    myAcademies: kvGet<AcademyMembershipRecord[]>('myAcademies') ?? [],
    ...indexChats(chats.map((chat) => expireChatMute(chat, now))),
    academies,
    needsProfile: me !== null && lacksProfile(me),
  });
  scheduleMuteExpiry();
  afterPaint(() => {
    if (!isCurrent()) return;
    if (me) startRequestSession(me.id);
    startRealtime();
    refreshMe().catch(() => undefined);
    void sync();
    warmChats();
  });
}

/** Mails a sign-in code. */
export const requestOtp = (email: string): Promise<unknown> =>
  ask('POST /auth/otp', { body: { email } });

export const verifyOtp = (email: string, code: string): Promise<void> =>
  loginWith('/auth/verify', { email, code });

type SignInPath = '/auth/verify' | '/auth/google' | '/auth/apple';
type SignInCall<Path extends SignInPath> = Given<`POST ${Path}`>;

/** Signs in with `body` and this device's data. */
export async function loginWith<Path extends SignInPath>(
  authPath: Path,
  body: Omit<SignInCall<Path>['body'], keyof DeviceRecord>,
): Promise<void> {
  const device = await deviceRecord();
  const given = { body: { ...body, ...device } } as SignInCall<Path>;
  await finishDeviceLogin(await send(`POST ${authPath}`, given));
}

/** Starts the session of a sign-in answer, after deleting the data of an earlier account. */
export async function finishDeviceLogin(answer: SignInAnswer): Promise<void> {
  stopPrivateRequestSession();
  restartSyncClock();
  forgetAllReads();
  await orderHistoryStorage(() => clearAll(PENDING_LINKS)).catch(async (error: unknown) => {
    // Without room or storage the app works from memory, unless another account's data remain.
    if (await holdsAccount()) throw error;
  });
  await setToken(answer.token).catch((error: unknown) => {
    if (getToken() !== answer.token) throw error; // having it in memory is enough for this session
  });
  publish({
    authed: true,
    needsProfile: answer.needs_profile,
    revokedReason: null,
    ...EMPTY_CHAT_INDEX,
    msgs: {},
    pins: {},
  });
  try {
    await refreshMe();
  } finally {
    // Runs even if the account couldn't be loaded: the session needs its sockets.
    if (getToken() === answer.token) {
      startRealtime();
      void sync(true);
    }
  }
}

/** Least important first: with several reasons, the most important one is shown. */
const REASONS: readonly SignOutReason[] = [null, 'ended', 'new_device', 'deleted'];

let leaving: Promise<void> | undefined;
let leavingFor: SignOutReason = null;

/** Signs out. `reason`: why the server ended the session; null if the user signs out. */
export function logout(reason: SignOutReason = null): Promise<void> {
  if (!leaving) {
    leavingFor = reason;
    leaving = leave(reason).finally(() => {
      leaving = undefined;
    });
  } else if (REASONS.indexOf(reason) > REASONS.indexOf(leavingFor)) {
    leavingFor = reason;
    if (!state().authed) publish({ revokedReason: reason });
  }
  return leaving;
}

sessionRevoked.on((reason) => void logout(reason));

async function leave(reason: SignOutReason): Promise<void> {
  void Promise.resolve(desktop?.clearNotices?.()).catch(() => undefined);
  void Promise.resolve(desktop?.clearStreams?.()).catch(() => undefined);
  stopRealtime();
  stopPrivateRequestSession();
  stopMuteTimer();
  closeMuteOptions();
  // Imported lazily: on phones it loads the whole notification service.
  void import('../../shell/push').then(({ forgetPush }) => forgetPush());
  // Sent with the old token. Awaited last: once the token is dropped, late answers are ignored.
  const farewell =
    reason === null && inTime(ask('POST /auth/logout'), FAREWELL_MS).catch(() => undefined);
  const isOwnDevice = await dropToken().catch(() => {
    kvSet(TOKEN_LEFT_KEY, true);
    return true; // the rest must be deleted all the same
  });
  if (!isOwnDevice) return reloadTab(); // another account has signed in since; its data stay
  purgeQueue(undefined, () => true);
  void clearViewedMediaCache();
  void forgetShownPictures().catch(() => undefined);
  const cleared = orderHistoryStorage(() => clearAll([TOKEN_LEFT_KEY]));
  forgetSession();
  publish({ ...NO_SESSION, revokedReason: leavingFor });
  usePrefs.setState(PREF_DEFAULTS, true);
  void deleteFolder(sharedFolder()).catch(() => undefined);
  await cleared.catch(logStorageFailure); // the next start tries again
  await farewell;
}
