/*
 * Runs two features: direct calls between two people, and the live room of a chat. A call sits in
 * `world.calls` and goes from ringing to active to over; `ring` creates it, the accept route
 * activates it, and declining, ending and the timeout all finish it through `hangUp`. A room is
 * the chat's `room` value, null while none is live; the routes replace that value and then call
 * `tellRoom`, which reads the new one. Clients get into either with a token from `ticketFor`, made
 * for the call's id or for the name from `roomMeeting`.
 */
import type { IncomingCallRecord } from '../../src/lib/records';
import { demandOwner, entered } from '../access';
import { flag, one, text } from '../checks';
import { ticketFor } from '../meetings';
import { post, without } from '../posting';
import { refuse, route } from '../router';
import { callText, roomEndedText, TEXTS } from '../texts';
import { type Chat, inWorld, type VoiceCall, type World } from '../world';
import { logged } from './log';

/**
 * A call that began to ring at 100_000 is missed from 160_000 on, at the next run of
 * `endUnanswered`.
 */
const RING_MS = 60_000;
const callToken = (world: World, { id }: VoiceCall, account: string) =>
  ticketFor(world, { meeting: id, account, isHost: false });
/**
 * Ringing counts too, for both sides, so an unanswered call already makes both people busy.
 */
const isOn = (call: VoiceCall, account: string) =>
  call.state !== 'over' && (call.from === account || call.to === account);

export const isInCall = (world: World, account: string) =>
  [...world.calls.values()].some((call) => isOn(call, account));

/**
 * An unknown id and a call between other people get the same refusal. The state isn't checked, so
 * a finished call passes and the callers have to deal with it.
 */
function ownCall(world: World, id: string, me: string): VoiceCall {
  const call = world.calls.get(id);
  return call && (call.from === me || call.to === me) ? call : refuse(404, 'call_over');
}

/** Ends a call and posts a line about it in the chat. `by` isn't notified. */
function hangUp(world: World, call: VoiceCall, reason: string, by?: string) {
  // Both sides may hang up at nearly the same time; without this the chat would get two lines
  // about one call.
  if (call.state === 'over') return;
  // Read before the state changes, because it decides between the call's length and the text for a
  // missed call.
  const talked = call.state === 'active';
  call.state = 'over';
  for (const account of [call.from, call.to].filter((id) => id !== by))
    world.hub.toAccount(account, { type: 'call_end', call_id: call.id, reason });
  // Accepting resets `startedAt`, so ringing isn't counted: accepted at 10_000 and ended at 75_000
  // gives 65 seconds.
  const written = talked ? callText((world.now() - call.startedAt) / 1000) : TEXTS.missedCall;
  post(world, world.chats.get(call.chat)!, { kind: 'system', sender: call.from, text: written });
}

/**
 * Ringing sets no timer, so calls time out only when this runs. No `by` is passed, so both sides
 * are told.
 */
export function endUnanswered(world: World) {
  for (const call of world.calls.values())
    if (call.state === 'ringing' && call.startedAt + RING_MS <= world.now())
      hangUp(world, call, 'missed');
}

/** Starts a call, as if `from` had pressed a button. */
export function ring(world: World, chat: Chat, from: string): VoiceCall {
  // Takes the first member who isn't the caller; a chat without one is refused. The chat's kind is
  // checked by the route, not here.
  const to = [...chat.members.keys()].find((id) => id !== from) ?? refuse(403, 'dm_only');
  // Comes before anything is stored or sent, so a refused call leaves nothing to undo.
  if (isInCall(world, from) || isInCall(world, to)) refuse(409, 'busy');
  const id = world.newId('call_');
  const call: VoiceCall = { id, chat: chat.id, from, to, state: 'ringing', startedAt: world.now() };
  world.calls.set(id, call);
  world.hub.toAccount(to, { type: 'call', ...incoming(world, call) });
  return call;
}

/**
 * Which ringing calls `GET /calls/incoming` names; of several, the newest. The contract promises
 * none, so tests can switch it off.
 */
export const callNaming = inWorld(() => ({ isNamed: (_call: VoiceCall): boolean => true }));

/**
 * A caller without an account record gets an empty name instead of making the answer fail.
 */
const incoming = (world: World, call: VoiceCall): IncomingCallRecord => ({
  call_id: call.id,
  chat_id: call.chat,
  from: { name: world.accounts.get(call.from)?.name ?? '' },
});

/**
 * The start time makes a restarted room in the same chat a different meeting.
 */
export const roomMeeting = (chat: Chat): string => `${chat.id} ${chat.roomStartedAt}`;

export const roomToken = (world: World, chat: Chat, account: string, isHost: boolean): string =>
  ticketFor(world, { meeting: roomMeeting(chat), account, isHost });

/**
 * Sends the room's full state to the chat, but to each member's account only whether a room is
 * live. Call it after changing `chat.room`.
 */
const tellRoom = (world: World, chat: Chat) => {
  world.hub.inChat(chat.id, () => ({ type: 'room', room: chat.room }));
  for (const account of chat.members.keys())
    world.hub.toAccount(account, { type: 'room', chat_id: chat.id, live: chat.room !== null });
};

function liveRoom(world: World, id: string, me: string) {
  const { chat, member } = entered(world, id, me);
  return { chat, member, room: chat.room ?? refuse(409, 'room_not_live') };
}

export const voiceRoutes = [
  route('POST', '/calls', { body: { chat_id: text(1, 64) } }, ({ world, me, body }) => {
    const { chat } = entered(world, body.chat_id, me);
    // A feature that isn't set counts as off. This check precedes the one for the chat's kind, so
    // it decides which code is sent when both fail.
    if (world.features.direct_calls !== true) refuse(403, 'calls_disabled');
    if (chat.kind !== 'dm') refuse(403, 'dm_only');
    const call = ring(world, chat, me);
    return { call_id: call.id, token: callToken(world, call, me) };
  }),

  route('GET', '/calls/incoming', {}, ({ world, me }) => {
    const { isNamed } = callNaming(world);
    // A Map keeps insertion order, so this runs from oldest to newest, as `findLast` needs.
    const ringing = [...world.calls.values()].filter((c) => c.to === me && c.state === 'ringing');
    const call = ringing.findLast(isNamed);
    if (!call) return {};
    return { call: incoming(world, call) };
  }),

  route('POST', '/calls/:id/accept', {}, ({ world, me, at }) => {
    const call = ownCall(world, at.id, me);
    // The caller can't accept their own call, and a second accept is refused as well.
    if (call.to !== me || call.state !== 'ringing') refuse(409, 'call_over');
    call.state = 'active';
    call.startedAt = world.now();
    world.hub.toAccount(call.from, { type: 'call_accepted', call_id: call.id });
    return { token: callToken(world, call, me) };
  }),

  route('POST', '/calls/:id/decline', {}, ({ world, me, at }) => {
    hangUp(world, ownCall(world, at.id, me), 'declined', me);
  }),

  route('POST', '/calls/:id/end', {}, ({ world, me, at }) => {
    const call = ownCall(world, at.id, me);
    // Ending a call before it is answered reaches the other side as missed.
    hangUp(world, call, call.state === 'ringing' ? 'missed' : 'ended', me);
  }),

  route('POST', '/chats/:id/room/start', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    // Starting a live room again succeeds without effect, so its mode, bans and start time stay.
    if (!chat.room) {
      chat.room = { live: true, mode: 'raise_hand', banned: [] };
      chat.roomStartedAt = world.now();
      logged(world, chat, member, 'room_start');
      post(world, chat, { kind: 'system', sender: me, text: TEXTS.roomStarted });
      tellRoom(world, chat);
    }
  }),

  route('POST', '/chats/:id/room/join', {}, ({ world, me, at }) => {
    const { chat, member } = liveRoom(world, at.id, me);
    const isHost = member.role === 'owner';
    return { role: isHost ? 'host' : 'listener', token: roomToken(world, chat, me, isHost) };
  }),

  route(
    'POST',
    '/chats/:id/room/mode',
    { body: { mode: one('host_only', 'raise_hand', 'open') } },
    ({ world, me, at, body }) => {
      const { chat, member, room } = liveRoom(world, at.id, me);
      demandOwner(member);
      chat.room = { ...room, mode: body.mode };
      tellRoom(world, chat);
    },
  ),

  route(
    'POST',
    '/chats/:id/room/ban',
    { body: { user_id: text(3, 40), banned: flag } },
    ({ world, me, at, body }) => {
      const { chat, member, room } = liveRoom(world, at.id, me);
      demandOwner(member);
      // The id is taken out first, so a repeated ban doesn't list it twice: with a and b banned,
      // banning a gives b, a.
      const others = without(room.banned ?? [], body.user_id);
      chat.room = { ...room, banned: body.banned ? [...others, body.user_id] : others };
      tellRoom(world, chat);
    },
  ),

  route('POST', '/chats/:id/room/end', {}, ({ world, me, at }) => {
    const { chat, member } = liveRoom(world, at.id, me);
    demandOwner(member);
    // Rounded to the nearest minute but at least 1: 20 seconds give 1, 150 seconds give 3.
    const minutes = Math.max(1, Math.round((world.now() - chat.roomStartedAt) / 60_000));
    chat.room = null;
    post(world, chat, { kind: 'system', sender: me, text: roomEndedText(minutes) });
    tellRoom(world, chat);
  }),
];
