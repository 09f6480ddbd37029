/** Calls between two, and voice rooms. */
import type { Done } from './calls';
import type { VoiceRoomRecord } from './chat';

export interface IncomingCallRecord {
  call_id: string;
  chat_id: string;
  from: { name: string };
}

/** Opens the line of the audio service. */
export interface VoiceTokenAnswer {
  token: string;
}

export interface RoomSeatAnswer extends VoiceTokenAnswer {
  role: 'host' | 'listener';
}

export interface OutgoingCallAnswer extends VoiceTokenAnswer {
  call_id: string;
}

export interface IncomingCallAnswer {
  call?: IncomingCallRecord;
}

export interface VoiceCalls {
  'POST /calls': OutgoingCallAnswer;
  'GET /calls/incoming': IncomingCallAnswer;
  'POST /calls/:id/accept': VoiceTokenAnswer;
  'POST /calls/:id/decline': Done;
  'POST /calls/:id/end': Done;
  'POST /chats/:id/room/start': { room: VoiceRoomRecord };
  'POST /chats/:id/room/join': RoomSeatAnswer;
  'POST /chats/:id/room/mode': Done;
  'POST /chats/:id/room/ban': Done;
  'POST /chats/:id/room/end': Done;
}
