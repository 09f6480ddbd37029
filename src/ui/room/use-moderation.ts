import { useEffect, useEffectEvent } from 'react';
import type { VoiceRoomRecord } from '@/lib/records';
import type { Meeting, MeetingState } from '@/platform/meeting';
import { answerHands, silenced } from './moderation';

/** Ignores errors, since the next change decides again. */
const unheard = () => undefined;

/** Enforces the room's rules. `meeting` is set on the host's phone only; no other one moderates. */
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
    // Only a change of the rules takes people off the stage, since the host may let anybody speak.
    if (meeting) clearStage(meeting);
  }, [meeting, rules]);
  useEffect(() => {
    if (meeting) answer(meeting);
  }, [meeting, rules, stageRequests]);
}
