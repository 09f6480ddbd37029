import { desktop } from '@/platform/desktop';
import { deleteFolder } from '@/platform/files';
import { forgetShownPictures } from '@/platform/pictures';
import { beginAnew } from '@/platform/sqlite-tabs';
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
import { startRealtime, stopRealtime } from '../live/realtime';
import { sessionRevoked } from '../notices';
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

/** Set when the device would not delete the last session's token: it must not come back with the next start. */
const TOKEN_LEFT_KEY = 'tokenLeft';

/** Long enough for a slow line, short enough for somebody who wants to be gone. */
const FAREWELL_MS = 3_000;

/** The number of unread chats that are not muted. */
export const selectUnreadChats = (store: StoreState): number => store.unreadChatIds.length;

/** Deletes what a sign-out had to leave behind, because the device would not clear its storage. */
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

/** Shows the session that the device remembers, at once; the network is asked after the first paint. */
export async function bootstrap(): Promise<void> {
  setUnauthorizedHandler((code) => {
    void logout(code === 'session_revoked' ? 'new_device' : 'ended');
  });
  const reading = loadChats().catch(() => ({ chats: [], academies: {} })); // beside the token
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

/** Adds to the body which device this is. */
export async function loginWith<Path extends SignInPath>(
  authPath: Path,
  body: Omit<SignInCall<Path>['body'], keyof DeviceRecord>,
): Promise<void> {
  const device = await deviceRecord();
  const given = { body: { ...body, ...device } } as SignInCall<Path>;
  await finishDeviceLogin(await send(`POST ${authPath}`, given));
}

/** Makes a sign-in answer the session. What the device held of another account is gone before. */
export async function finishDeviceLogin(answer: SignInAnswer): Promise<void> {
  stopPrivateRequestSession();
  restartSyncClock();
  forgetAllReads();
  await orderHistoryStorage(() => clearAll(PENDING_LINKS)).catch(async (error: unknown) => {
    // A full disk that holds nothing of anybody, or a page without storage: the app works from memory.
    if (await holdsAccount()) throw error;
  });
  await setToken(answer.token).catch((error: unknown) => {
    if (getToken() !== answer.token) throw error; // this session needs no more than that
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
    // A failed first look at the account must not leave the session without its sockets.
    if (getToken() === answer.token) {
      startRealtime();
      void sync(true);
    }
  }
}

/** Of several reasons, the last in this list is told. */
const REASONS: readonly SignOutReason[] = [null, 'ended', 'new_device', 'deleted'];

let leaving: Promise<void> | undefined;
let leavingFor: SignOutReason = null;

/** Signs out. `reason` names what ended the session from outside; null is the user's own wish. */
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

sessionRevoked.hear((reason) => void logout(reason));

async function leave(reason: SignOutReason): Promise<void> {
  void Promise.resolve(desktop?.clearNotices?.()).catch(() => undefined);
  void Promise.resolve(desktop?.clearStreams?.()).catch(() => undefined);
  stopRealtime();
  stopPrivateRequestSession();
  stopMuteTimer();
  closeMuteOptions();
  // Loaded when first needed: on phones it brings the system's whole notification service.
  void import('../../shell/push').then(({ forgetPush }) => forgetPush());
  // It leaves with the old token, and nothing here waits for it: from now on every late answer is a stranger's.
  const farewell =
    reason === null && inTime(ask('POST /auth/logout'), FAREWELL_MS).catch(() => undefined);
  const isOwnDevice = await dropToken().catch(() => {
    kvSet(TOKEN_LEFT_KEY, true);
    return true; // whatever the device says, the rest must go
  });
  if (!isOwnDevice) return beginAnew(); // what lies here is another's, who signed in while this tab slept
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
