/*
 * Types the frames of two sockets, one for the account and one for the open chat, as unions told
 * apart by `type`. From each union it derives a looser event record, in which every field except
 * `type` is optional and unknown. A field added to a frame therefore appears in the event record
 * too, but its value still has to be checked. Nothing here exists at run time.
 */
import type { VoiceRoomRecord } from './chat';
import type { MentionSnapshot } from './history';
import type { Incomplete } from './incomplete';
import type { MessageRecord } from './message';
import type { IncomingCallRecord } from './voice';

/**
 * Joined to the hub frames that concern one chat. The frames of `ChatFrame` have no `chat_id`,
 * since their socket belongs to the open chat.
 */
interface AboutChat {
  chat_id: string;
}

interface AboutRequest extends AboutChat {
  request_id: string;
}

/** Frames of the account's socket. */
export type HubFrame =
  | { type: 'revoked'; reason: 'new_device' | 'deleted' }
  | ({
      type: 'chat';
      seq: number;
      /**
       * Optional here but required in `chat_preview`, so code that compares the two must handle
       * its absence.
       */
      rev?: number;
      preview: string;
      sender: string;
      sender_id: string;
      at: number;
      unread_mention: boolean;
    } & AboutChat)
  | ({
      type: 'chat_preview';
      seq: number;
      rev: number;
      preview: string;
      sender: string;
    } & AboutChat)
  | ({ type: 'read'; last_read_seq: number } & AboutChat)
  | ({ type: 'mentions_read' } & MentionSnapshot & AboutChat)
  | ({ type: 'mentions_changed' | 'private_message' | 'security_capture' } & AboutChat)
  | ({ type: 'room'; live: boolean } & AboutChat)
  | ({
      type: 'private_request' | 'private_request_updated' | 'private_request_decided';
    } & AboutRequest)
  | ({
      type: 'private_request_accepted' | 'private_request_rejected' | 'private_request_cancelled';
      /**
       * Declared for all three outcomes, so the type alone doesn't tell which of them carries it.
       */
      support_chat_id?: string;
    } & AboutRequest)
  | ({ type: 'call' } & IncomingCallRecord)
  | { type: 'call_accepted'; call_id: string }
  | { type: 'call_end'; call_id: string; reason: string }
  | { type: 'invite' | 'joined' | 'declined' | 'request' };

/** Frames of the open chat's socket. */
export type ChatFrame =
  | { type: 'msg' | 'update'; message: Incomplete<MessageRecord> }
  | { type: 'pins'; pins: number[] }
  | { type: 'typing'; user: { name: string } }
  | { type: 'room'; room: VoiceRoomRecord | null }
  | { type: 'support_status'; status: 'open' | 'closed'; closes_at: number }
  | { type: 'chat_changed' | 'kicked' };

/**
 * `Frame extends unknown` makes the type run once per union member. A bare `keyof` on the union
 * would give only the shared keys: for the `pins` and `typing` frames that is just `type`, so
 * nothing would remain, whereas this gives `pins` and `user`.
 */
type FieldOf<Frame> = Frame extends unknown ? Exclude<keyof Frame, 'type'> : never;

/** A frame as received: its values must be checked before use. */
type Unchecked<Frame> = { type: string } & { [Field in FieldOf<Frame>]?: unknown };

/**
 * `type` is any string here, so comparing it doesn't narrow the other fields: after a check for
 * `chat`, `seq` is still unknown.
 */
export type HubEventRecord = Unchecked<HubFrame>;
export type ChatSocketEventRecord = Unchecked<ChatFrame>;
