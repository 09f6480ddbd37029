/*
 * Checks which raised hands a room mode grants or denies and which speakers it mutes.
 */
import type { RoomParticipant } from '@/platform/meeting';
import { answerHands, silenced } from '@/ui/room/moderation';

const person = (name: string, change: Partial<RoomParticipant> = {}): RoomParticipant => ({
  rtkId: name,
  uid: `u_${name}`,
  name,
  onStage: false,
  muted: true,
  host: false,
  ...change,
});
const people = [
  person('ann', { host: true, onStage: true }),
  person('bob', { onStage: true }),
  person('cat', { onStage: true }),
  person('dan'),
  person('eve'),
];
const hands = ['dan', 'eve'].map((userId) => ({ userId, displayName: userId }));

// People are blocked by uid, such as u_eve, but the results name them by rtkId. In raise_hand mode
// dan appears in neither list, so his hand stays up for a decision. host_only mutes bob and cat,
// but not ann, who is the host.
test.each([
  ['open', ['u_eve'], { grant: ['dan'], deny: ['eve'] }, []],
  ['raise_hand', ['u_eve', 'u_bob'], { grant: [], deny: ['eve'] }, ['bob']],
  ['host_only', [], { grant: [], deny: ['dan', 'eve'] }, ['bob', 'cat']],
] as const)(
  'the room mode %s with %j blocked answers raised hands and mutes speakers',
  (mode, banned, answer, off) => {
    expect(answerHands({ mode, banned: [...banned] }, hands, people)).toEqual(answer);
    expect(silenced({ mode, banned: [...banned] }, people)).toEqual(off);
  },
);
