/** An audio meeting, with a stage that people ask to speak on. A call between two is one without a stage. */
import { useMeetingClient } from './client';

export type StageStatus =
  | 'OFF_STAGE'
  | 'REQUESTED_TO_JOIN_STAGE'
  | 'ACCEPTED_TO_JOIN_STAGE'
  | 'ON_STAGE';

export interface RoomParticipant {
  /** Names them in this meeting, for everything that is done on its stage. */
  rtkId: string;
  /** The account; the meeting's own id where the service knows none. */
  uid: string;
  name: string;
  onStage: boolean;
  muted: boolean;
  host: boolean;
}

export interface StageRequest {
  /** Their id in this meeting. */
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
  /** A browser keeps a page silent that nobody has pressed yet, as after a reload. */
  isSilenced: boolean;
}

export type MeetingEvent =
  /** Something of the state is different. Every other event may have changed it too. */
  | { type: 'changed' }
  | { type: 'participantJoined' | 'participantLeft' }
  | { type: 'stageRequestApproved' | 'stageRequestRejected' }
  | { type: 'activeSpeaker'; rtkId: string }
  /** The meeting goes on without the user. `isLost`: for want of a connection, not because somebody wanted it so. */
  | { type: 'roomLeft'; isLost: boolean };

export interface Meeting {
  read: () => MeetingState;
  /** One listener, from before the user joins. */
  follow: (listener: (event: MeetingEvent) => void) => void;
  join: () => Promise<void>;
  /** Lets go of the microphone whatever state the meeting is in. Never fails, and may be called again. */
  leave: () => Promise<void>;
  enableAudio: () => Promise<void>;
  disableAudio: () => Promise<void>;
  /** To be called by a press. */
  playSound: () => Promise<void>;
  joinStage: () => Promise<void>;
  leaveStage: () => Promise<void>;
  requestAccess: () => Promise<void>;
  cancelRequestAccess: () => Promise<void>;
  /** The host's, each for people by their ids in the meeting. */
  grantAccess: (ids: string[]) => Promise<void>;
  denyAccess: (ids: string[]) => Promise<void>;
  kick: (ids: string[]) => Promise<void>;
}

/** How a phone carries itself while its user is in a meeting. */
export interface MeetingManner {
  /** It is held to the ear, unless headphones are worn. */
  isAtEar: boolean;
  /** What Android shows as long as the app may listen. */
  title: string;
  text: string;
}

/** Prepares the meeting that a token of the server opens; the user is not in it yet, and nothing listens. */
export type OpenMeeting = (token: string) => Promise<Meeting>;

/** For those who build the app; the builds for everybody else don't hold it. */
const openLocally: OpenMeeting | null =
  process.env.EXPO_PUBLIC_LOCAL_MEETINGS === '1'
    ? async (address) => (await import('./local')).openLocalMeeting(address)
    : null;

export function useOpenMeeting(manner: MeetingManner): OpenMeeting {
  const openHosted = useMeetingClient(manner);
  return openLocally ?? openHosted;
}
