import { WebSocket } from 'ws';
import type {
  LocalDecision,
  LocalDeed,
  LocalNews,
  LocalPerson,
} from '../../src/platform/meeting/local-frames';
import { roomToken } from '../api/voice';
import type { Chat, World } from '../world';

/** Lets a member join: the owner on the stage, others as listeners. */
function sitDown(world: World, chat: Chat, account: string, asksToSpeak: boolean) {
  const isHost = account === chat.createdBy;
  const socket = new WebSocket(roomToken(world, chat, account, isHost));
  const send = (wish: LocalDeed | LocalDecision) => socket.send(JSON.stringify(wish));
  let people: LocalPerson[] = [];
  let seen: string[] = [];

  socket.on('error', () => undefined); // the server may end before the socket opens
  socket.on('open', () => {
    if (isHost) send({ do: 'joinStage' });
    else if (asksToSpeak) send({ do: 'raiseHand' });
  });
  socket.on('message', (data) => {
    const news = JSON.parse((data as Buffer).toString()) as LocalNews;
    if (news.type !== 'people') return;
    people = news.people;
    if (news.answer === 'stageRequestApproved') send({ do: 'joinStage' });
  });

  return {
    /** The owner answers hands by the room's rules, if they were up at the previous call too. */
    answerHands() {
      if (!isHost) return;
      const hands = people.filter(({ stageStatus }) => stageStatus === 'REQUESTED_TO_JOIN_STAGE');
      for (const { rtkId, uid } of hands.filter((hand) => seen.includes(hand.rtkId))) {
        const maySpeak = chat.room?.mode !== 'host_only' && !chat.room?.banned?.includes(uid);
        send({ do: maySpeak ? 'grant' : 'deny', ids: [rtkId] });
      }
      seen = hands.map(({ rtkId }) => rtkId);
    },
    leave: () => socket.close(),
  };
}

export type Audience = ReturnType<typeof newAudience>;

/** The members in a voice room who are played by the server. */
export function newAudience(world: World, chat: Chat) {
  const seats = new Map<string, ReturnType<typeof sitDown>>();
  return {
    /**
     * Each call lets in one more of these people, and removes all others. The second asks to speak.
     */
    keep(people: readonly string[]) {
      for (const [account, seat] of seats) {
        if (people.includes(account)) {
          seat.answerHands();
        } else {
          seat.leave();
          seats.delete(account);
        }
      }
      const next = people.find((id) => !seats.has(id));
      if (next !== undefined) seats.set(next, sitDown(world, chat, next, seats.size === 1));
    },
  };
}
