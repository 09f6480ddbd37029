/** What the pages of a meeting and the local server tell each other. */
import type { RoomParticipant, StageStatus } from '.';

export interface LocalPerson extends Omit<RoomParticipant, 'onStage'> {
  stageStatus: StageStatus;
}

/** What somebody does themselves. */
export interface LocalDeed {
  do: 'mute' | 'unmute' | 'speak' | 'joinStage' | 'leaveStage' | 'raiseHand' | 'lowerHand';
}

/** What the host decides about others. */
export interface LocalDecision {
  do: 'grant' | 'deny' | 'kick';
  ids: string[];
}

export type LocalNews =
  | {
      type: 'people';
      you: string;
      people: LocalPerson[];
      /** How the host has answered the reader, which the people show already. */
      answer?: 'stageRequestApproved' | 'stageRequestRejected';
    }
  | { type: 'activeSpeaker'; rtkId: string };
