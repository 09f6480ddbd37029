/** The messages between the participants' apps and the local server. */
import type { RoomParticipant, StageStatus } from '.';

export interface LocalPerson extends Omit<RoomParticipant, 'onStage'> {
  stageStatus: StageStatus;
}

/** A participant's own action. */
export interface LocalDeed {
  do: 'mute' | 'unmute' | 'speak' | 'joinStage' | 'leaveStage' | 'raiseHand' | 'lowerHand';
}

/** The host's decision about others. */
export interface LocalDecision {
  do: 'grant' | 'deny' | 'kick';
  ids: string[];
}

export type LocalNews =
  | {
      type: 'people';
      you: string;
      people: LocalPerson[];
      /** The host's answer to this participant's request, already applied in `people`. */
      answer?: 'stageRequestApproved' | 'stageRequestRejected';
    }
  | { type: 'activeSpeaker'; rtkId: string };
