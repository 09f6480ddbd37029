import { useEffect, useEffectEvent } from 'react';
import type { VoiceRoomRecord } from '@/lib/records';
import type { Meeting, MeetingState } from '@/platform/meeting';
import { answerHands, silenced } from './moderation';

/** What fails here is decided anew with the next change. */
const unheard = () => undefined;

/** Keeps the room to its rules. `meeting` is the host's; no other phone moderates. */
export function useModeration(
  meeting: Meeting | null,
  room: VoiceRoomRecord | null,
  { participants, stageRequests }: MeetingState,
): void {
  const clearStage = useEffectEvent((from: Meeting) => {
    const ids = room ? silenced(room, participants) : [];
    if (ids.length > 0) from.kick(ids).catch(unheard);
  });
  const answer = useEffectEvent((from: Meeting) => {
    if (!room) return;
    const { grant, deny } = answerHands(room, stageRequests, participants);
    if (grant.length > 0) from.grantAccess(grant).catch(unheard);
    if (deny.length > 0) from.denyAccess(deny).catch(unheard);
  });

  const rules = JSON.stringify([room?.mode, room?.banned]);
  useEffect(() => {
    // Only a change of the rules takes people off the stage: the host may still let somebody speak by hand.
    if (meeting) clearStage(meeting);
  }, [meeting, rules]);
  useEffect(() => {
    if (meeting) answer(meeting);
  }, [meeting, rules, stageRequests]);
}
