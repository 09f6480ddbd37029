import { create } from 'zustand';
import { t } from '@/i18n';
import { haptic } from '@/platform/haptics';
import { steadyNow } from '@/platform/time';
import { getToken } from './api';
import { ApiError, isRefusal } from './api-error';
import { ask } from './ask';
import { pauseAllMedia } from './media-focus';
import { muteOthers } from './meeting/attend';
import { router } from './navigation';
import type { HubEventRecord } from './records';
import { isRinging, REACH_MS, SOON } from './ringing';
import { hubListeners, realtimeHold, useStore } from './store';
import { beforeRealtimeStops } from './store/live/realtime';
import { unclear, untilAnswered } from './until-answered';

export interface CallRecord {
  id: string;
  chatId: string;
  peerName: string;
  direction: 'in' | 'out';
  status: 'ringing' | 'connecting' | 'active' | 'ended';
  /** Opens the audio session; an incoming call has none until it is accepted. */
  token: string | null;
  /** "ended", "missed", "failed", "declined", or a reason that the server sent. */
  endReason?: string;
}

/** The one direct voice call. An ended one stays until the screen has shown its end. */
export const useCall = create<{ call: CallRecord | null }>()(() => ({ call: null }));

const RING_MS = 45_000;
/** Time for each step from answering to hearing each other. One side may hang up and never join. */
const CONNECT_MS = 30_000;
const HAPTIC_MS = 1_500;
/** How often a ringing call is checked: no event tells that another device has answered it. */
const LOOK_MS = 2_000;

const currentCall = () => useCall.getState().call;

const isLive = (call: CallRecord | null): call is CallRecord => !!call && call.status !== 'ended';

const setCall = (call: CallRecord | null) => useCall.setState({ call });

/** Changes the call unless it has ended, so that late answers affect no ended or other call. */
function changeCall(callId: string, change: Partial<CallRecord>): void {
  const call = currentCall();
  if (isLive(call) && call.id === callId) setCall({ ...call, ...change });
}

let ringTimer: ReturnType<typeof setTimeout> | undefined;
let hapticTimer: ReturnType<typeof setInterval> | undefined;
let connectTimer: ReturnType<typeof setTimeout> | undefined;
let lookTimer: ReturnType<typeof setTimeout> | undefined;

/** Until this time, only this device can have answered the call; later, another one may have. */
let ownUntil = 0;

function stopRinging(): void {
  clearTimeout(ringTimer);
  clearTimeout(lookTimer);
  clearInterval(hapticTimer);
}

useCall.subscribe(({ call }, { call: before }) => {
  realtimeHold.call = isLive(call);
  if (isLive(call) && !isLive(before)) pauseAllMedia();
  if (call?.status !== 'ringing') stopRinging();
  clearTimeout(connectTimer);
  if (call?.status === 'connecting') {
    muteOthers(); // a voice room must not hear the call
    connectTimer = setTimeout(() => void endCall('failed'), CONNECT_MS);
  }
});

function ring(call: CallRecord): void {
  stopRinging();
  setCall(call);
  ownUntil = call.direction === 'out' ? Infinity : 0;
  if (call.direction === 'in') {
    hapticTimer = setInterval(() => haptic('warning'), HAPTIC_MS);
    isRinging(call.id, steadyNow()).catch(() => undefined); // finds out if the server names it
    lookLater(call.id);
  }
  ringTimer = setTimeout(() => void endCall('missed'), RING_MS);
  showCall(call.id);
}

function lookLater(callId: string): void {
  const look = async () => {
    const ringing = await isRinging(callId).catch(() => 'unclear');
    const call = currentCall();
    if (call?.id !== callId || call.status !== 'ringing') return;
    if (ringing === 'no') changeCall(callId, { status: 'ended', endReason: 'ended' });
    else lookLater(callId);
  };
  lookTimer = setTimeout(() => void look(), LOOK_MS);
}

const showCall = (callId: string) =>
  router.run(
    (screens) => screens.push('/call'),
    () => {
      const call = currentCall();
      return isLive(call) && call.id === callId;
    },
  );

/** Gives up after this many errors, or about 90 seconds: a temporary fault is over by then. */
const MOST_FAULTS = 15;

/**
 * Repeats "decline" or "end" until the server has heard it: until then the caller waits, and
 * neither side can be called. The user may have answered on another device, so a call that may not
 * be this device's own is ended only while the server names it as ringing. Where the server doesn't
 * name the call, "decline" is still sent, because the user asked for it.
 */
function tell(callId: string, what: 'decline' | 'end', isOwnUntil = ownUntil): Promise<unknown> {
  const session = getToken();
  let faults = 0;
  const say = async () => {
    if (steadyNow() >= isOwnUntil) {
      const ringing = await isRinging(callId);
      const isMeant = ringing === 'yes' || (ringing === 'untold' && what === 'decline');
      if (!isMeant || getToken() !== session) return;
    }
    await ask(`POST /calls/:id/${what}`, { id: callId }, SOON).catch((error: unknown) => {
      if (error instanceof ApiError && error.status > 0) faults += 1;
      throw faults < MOST_FAULTS ? error : unclear();
    });
  };
  return untilAnswered(say).catch(() => undefined);
}

/** Calls the other member of a direct chat. With a call in progress, shows that one. */
export async function startCall(chatId: string): Promise<void> {
  const running = currentCall();
  if (isLive(running)) {
    showCall(running.id);
    return;
  }
  const session = getToken();
  const answer = await ask('POST /calls', { body: { chat_id: chatId } });
  if (getToken() !== session) return;
  if (isLive(currentCall())) {
    void tell(answer.call_id, 'end', Infinity); // another call came first
    return;
  }
  ring({
    id: answer.call_id,
    chatId,
    peerName: useStore.getState().chats[chatId]?.title || t('calls.user'),
    direction: 'out',
    status: 'ringing',
    token: answer.token,
  });
}

function receiveCall(frame: HubEventRecord): void {
  const { call_id: id, chat_id: chatId, from } = frame;
  if (typeof id !== 'string' || typeof chatId !== 'string') return;
  if (useStore.getState().features.direct_calls !== true) return;
  const running = currentCall();
  if (isLive(running)) {
    if (running.id === id) showCall(id); // known already: a tapped notification announces it again
    else void tell(id, 'decline', steadyNow() + REACH_MS);
    return;
  }
  const caller = from as { name?: string } | null | undefined;
  ring({
    id,
    chatId,
    peerName: caller?.name || t('calls.user'),
    direction: 'in',
    status: 'ringing',
    token: null,
  });
}

hubListeners.add((frame) => {
  const { type, call_id: id, reason } = frame;
  if (type === 'call') {
    receiveCall(frame);
  } else if (typeof id !== 'string') {
    return;
  } else if (type === 'call_accepted' && currentCall()?.status === 'ringing') {
    const isMine = currentCall()?.direction === 'out';
    // An incoming call that still rings here was answered on another device.
    changeCall(id, isMine ? { status: 'connecting' } : { status: 'ended', endReason: 'ended' });
  } else if (type === 'call_end') {
    changeCall(id, { status: 'ended', endReason: typeof reason === 'string' ? reason : 'ended' });
  }
});

/** Answers the ringing call. */
export async function acceptCall(): Promise<void> {
  const call = currentCall();
  if (call?.status !== 'ringing') return;
  changeCall(call.id, { status: 'connecting' });
  ownUntil = steadyNow() + REACH_MS;
  const session = getToken();
  let tries = 0;
  const accept = async () => {
    // Stops if the user hangs up meanwhile.
    if (currentCall()?.id !== call.id || !isLive(currentCall())) throw unclear();
    tries += 1;
    return ask('POST /calls/:id/accept', { id: call.id });
  };
  try {
    const { token } = await untilAnswered(accept, { patience: CONNECT_MS });
    const now = currentCall();
    if (isLive(now) && now.id === call.id) {
      ownUntil = Infinity;
      changeCall(call.id, { token });
    } else if (getToken() === session) {
      void tell(call.id, 'end', Infinity); // the caller is connected, but the user has hung up
    }
  } catch (error) {
    if (currentCall()?.id !== call.id) return;
    // Refused at the first try: another device was quicker. After a lost answer, the server may
    // have connected the caller to this device.
    if (tries === 1 && isRefusal(error)) ownUntil = 0;
    void endCall('failed');
  }
}

/** The other side is in the audio session. */
export function connectedCall(): void {
  const call = currentCall();
  if (call) changeCall(call.id, { status: 'active' });
}

export async function declineCall(): Promise<void> {
  const call = currentCall();
  if (!isLive(call)) return;
  changeCall(call.id, { status: 'ended', endReason: 'declined' });
  await tell(call.id, 'decline');
}

export async function endCall(endReason = 'ended'): Promise<void> {
  const call = currentCall();
  if (!isLive(call)) return;
  changeCall(call.id, { status: 'ended', endReason });
  await tell(call.id, 'end');
}

export const clearCall = (): void => setCall(null);

beforeRealtimeStops(() => {
  void endCall();
  clearCall();
});
