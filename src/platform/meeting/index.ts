/** An audio meeting with a stage for speakers. A call between two people has no stage. */
import { useMeetingClient } from './client';

export type StageStatus =
  | 'OFF_STAGE'
  | 'REQUESTED_TO_JOIN_STAGE'
  | 'ACCEPTED_TO_JOIN_STAGE'
  | 'ON_STAGE';

export interface RoomParticipant {
  /** The participant's id in this meeting, used for all stage actions. */
  rtkId: string;
  /** The account's id, or the id in the meeting if the service knows no account. */
  uid: string;
  name: string;
  onStage: boolean;
  muted: boolean;
  host: boolean;
}

export interface StageRequest {
  /** The `rtkId` of the participant. */
  userId: string;
  displayName: string;
}

export interface MeetingState {
  /** The user first. */
  participants: readonly RoomParticipant[];
  stageRequests: readonly StageRequest[];
  stageStatus: StageStatus;
  /** The user's own microphone. */
  audioEnabled: boolean;
  /** The browser blocks sound until the first press, for example after a reload. */
  isSilenced: boolean;
}

export type MeetingEvent =
  /** The state has changed. All other events may have changed it too. */
  | { type: 'changed' }
  | { type: 'participantJoined' | 'participantLeft' }
  | { type: 'stageRequestApproved' | 'stageRequestRejected' }
  | { type: 'activeSpeaker'; rtkId: string }
  /** The user is out of the meeting. `isLost`: because of the connection, not by a decision. */
  | { type: 'roomLeft'; isLost: boolean };

export interface Meeting {
  read: () => MeetingState;
  /** Sets the only listener. Call it before `join`. */
  follow: (listener: (event: MeetingEvent) => void) => void;
  join: () => Promise<void>;
  /** Releases the microphone in any state. Never fails, and may be called again. */
  leave: () => Promise<void>;
  enableAudio: () => Promise<void>;
  disableAudio: () => Promise<void>;
  /** Must be called from a press. */
  playSound: () => Promise<void>;
  joinStage: () => Promise<void>;
  leaveStage: () => Promise<void>;
  requestAccess: () => Promise<void>;
  cancelRequestAccess: () => Promise<void>;
  /** For the host only. `ids` are the `rtkId`s of participants. */
  grantAccess: (ids: string[]) => Promise<void>;
  denyAccess: (ids: string[]) => Promise<void>;
  kick: (ids: string[]) => Promise<void>;
}

/** How a phone behaves during a meeting. */
export interface MeetingManner {
  /** Uses the earpiece, unless headphones are connected. */
  isAtEar: boolean;
  /** The notification that Android shows while the app may listen. */
  title: string;
  text: string;
}

/** Opens the meeting of a server's token. The user isn't in it yet, and the microphone is off. */
export type OpenMeeting = (token: string) => Promise<Meeting>;

/** Only in test builds; release builds don't contain it. */
const openLocally: OpenMeeting | null =
  process.env.EXPO_PUBLIC_LOCAL_MEETINGS === '1'
    ? async (address) => (await import('./local')).openLocalMeeting(address)
    : null;

export function useOpenMeeting(manner: MeetingManner): OpenMeeting {
  const openHosted = useMeetingClient(manner);
  return openLocally ?? openHosted;
}
