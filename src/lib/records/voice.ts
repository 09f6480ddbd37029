/** Direct calls and voice rooms. */
import type { Done } from './contract';
import type { Need, Needs } from './needs';

/**
 * Shared by two routes: the `call` frame of the account's socket and the answer to `GET
 * /calls/incoming`.
 */
export interface IncomingCallRecord {
  call_id: string;
  chat_id: string;
  /**
   * The needs of `GET /calls/incoming` list only the two ids, not this.
   */
  from: { name: string };
}

/** Gives access to the audio service. */
export interface VoiceTokenAnswer {
  token: string;
}

export interface RoomSeatAnswer extends VoiceTokenAnswer {
  /**
   * Not listed in `voiceAnswers`, where joining a room needs only `token`.
   */
  role: 'host' | 'listener';
}

export interface OutgoingCallAnswer extends VoiceTokenAnswer {
  call_id: string;
}

export interface IncomingCallAnswer {
  /**
   * Holds one call at most; null and absent both mean that the server names none.
   */
  call?: IncomingCallRecord | null;
}

/**
 * Calls between people may be repeated `'freely'`, while the room calls use `'until answered'`.
 */
export interface VoiceCalls {
  /** Can be repeated: while the first call rings, a second one gets "busy". */
  'POST /calls': { body: { chat_id: string }; answer: OutgoingCallAnswer; repeat: 'freely' };
  'GET /calls/incoming': { answer: IncomingCallAnswer };
  'POST /calls/:id/accept': { answer: VoiceTokenAnswer; repeat: 'freely' };
  'POST /calls/:id/decline': { answer: Done; repeat: 'freely' };
  'POST /calls/:id/end': { answer: Done; repeat: 'freely' };
  'POST /chats/:id/room/start': { answer: Done; repeat: 'until answered' };
  'POST /chats/:id/room/join': { answer: RoomSeatAnswer; repeat: 'until answered' };
  'POST /chats/:id/room/mode': {
    body: { mode: 'open' | 'host_only' | 'raise_hand' };
    answer: Done;
    repeat: 'until answered';
  };
  'POST /chats/:id/room/ban': {
    /**
     * The same call bans and unbans, depending on this flag.
     */
    body: { user_id: string; banned: boolean };
    answer: Done;
    repeat: 'until answered';
  };
  'POST /chats/:id/room/end': { answer: Done; repeat: 'until answered' };
}

/**
 * Both are needed: the token opens the audio, and the id names the call in later requests such as
 * `POST /calls/:id/end`.
 */
const outgoingCallNeeds = { call_id: 'text', token: 'text' } satisfies Need<OutgoingCallAnswer>;

export const voiceAnswers = {
  'POST /calls': outgoingCallNeeds,
  'GET /calls/incoming': { call: ['perhaps', { call_id: 'text', chat_id: 'text' }] },
  'POST /calls/:id/accept': { token: 'text' },
  'POST /chats/:id/room/join': { token: 'text' },
} satisfies Needs<VoiceCalls>;
