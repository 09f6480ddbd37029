/** What the host's phone decides by itself to enforce the room's rules. */
import type { VoiceRoomRecord } from '@/lib/records';
import type { RoomParticipant, StageRequest } from '@/platform/meeting';

type Rules = Pick<VoiceRoomRecord, 'mode' | 'banned'>;

const isBlocked = ({ banned = [] }: Rules, person: RoomParticipant | undefined): boolean =>
  person !== undefined && banned.includes(person.uid);

/** The raised hands that are answered at once. The others wait for the host. */
export function answerHands(
  room: Rules,
  requests: readonly StageRequest[],
  people: readonly RoomParticipant[],
): { grant: string[]; deny: string[] } {
  const grant: string[] = [];
  const deny: string[] = [];
  for (const { userId } of requests) {
    const person = people.find(({ rtkId }) => rtkId === userId);
    if (isBlocked(room, person) || room.mode === 'host_only') deny.push(userId);
    else if (room.mode === 'open') grant.push(userId);
  }
  return { grant, deny };
}

/** The people who must leave the stage after a change of the rules. */
export const silenced = (room: Rules, people: readonly RoomParticipant[]): string[] =>
  people
    .filter((person) => !person.host && person.onStage)
    .filter((person) => room.mode === 'host_only' || isBlocked(room, person))
    .map(({ rtkId }) => rtkId);
