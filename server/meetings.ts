/**
 * Stands in for the hosted audio service: keeps who is in a meeting, on its stage and unmuted. It
 * carries no sound.
 */
import type { WebSocket } from 'ws';
import type {
  LocalDecision,
  LocalDeed,
  LocalNews,
  LocalPerson,
} from '../src/platform/meeting/local-frames';
import { inWorld, type World } from './world';

interface Ticket {
  meeting: string;
  account: string;
  isHost: boolean;
}

interface Seat {
  person: LocalPerson;
  socket: WebSocket;
  /** The speaker last announced to them. */
  speaker?: string;
}

const ticketsOf = inWorld(() => new Map<string, Ticket>());
const seatsOf = inWorld(() => new Map<string, Seat[]>());

/** The token for a meeting: here, the URL of the account's socket. */
export function ticketFor(world: World, ticket: Ticket): string {
  const id = world.newId('rtk_');
  ticketsOf(world).set(id, ticket);
  return `${world.api.replace(/^http/, 'ws').replace(/\/api$/, '')}/meeting/${id}`;
}

/** The people in a meeting, for tests. */
export const peopleIn = (world: World, meeting: string): LocalPerson[] =>
  (seatsOf(world).get(meeting) ?? []).map(({ person }) => person);

const tell = ({ socket }: Seat, news: LocalNews) => socket.send(JSON.stringify(news));

/** Adds the ticket's owner to the meeting until the socket closes. */
export function takeSeat(world: World, id: string, socket: WebSocket) {
  const ticket = ticketsOf(world).get(id);
  if (!ticket) return socket.close(4001, 'unauthorized');
  const { meeting, account, isHost: host } = ticket;
  const name = world.accounts.get(account)?.name ?? '';
  const person: LocalPerson = {
    rtkId: id,
    uid: account,
    name,
    muted: true,
    host,
    stageStatus: 'OFF_STAGE',
  };
  const mine: Seat = { person, socket };
  const seats = () => seatsOf(world).get(meeting) ?? [];
  const change = (next: Seat[], { about, type }: Answer = { about: [] }) => {
    seatsOf(world).set(meeting, next);
    const people = next.map((seat) => seat.person);
    for (const seat of next) {
      const answer = about.includes(seat) ? type : undefined;
      tell(seat, { type: 'people', you: seat.person.rtkId, people, answer });
    }
  };

  change([...seats(), mine]);
  socket.on('close', () => change(seats().filter((seat) => seat !== mine)));
  socket.on('message', (data) => {
    const wish = JSON.parse((data as Buffer).toString()) as LocalDeed | LocalDecision;
    if (wish.do === 'speak') {
      // The service reports only changes of the speaker.
      for (const seat of seats()) {
        if (seat.speaker !== id) tell(seat, { type: 'activeSpeaker', rtkId: id });
        seat.speaker = id;
      }
    } else if (!('ids' in wish)) {
      act(wish.do, person);
      change(seats());
    } else if (host) {
      const about = seats().filter((seat) => wish.ids.includes(seat.person.rtkId));
      for (const seat of about) decide(wish.do, seat.person);
      change(seats(), { about, type: ANSWERS[wish.do] });
    }
  });
  return undefined;
}

/** What the affected people are told, besides the new list. */
const ANSWERS = {
  grant: 'stageRequestApproved',
  deny: 'stageRequestRejected',
  kick: undefined,
} as const;
interface Answer {
  about: Seat[];
  type?: (typeof ANSWERS)[keyof typeof ANSWERS];
}

function act(wish: LocalDeed['do'], person: LocalPerson) {
  if (wish === 'mute' || wish === 'unmute') {
    person.muted = wish === 'mute';
  } else if (wish === 'joinStage') {
    if (person.host || person.stageStatus === 'ACCEPTED_TO_JOIN_STAGE')
      person.stageStatus = 'ON_STAGE';
  } else if (wish === 'raiseHand') {
    if (person.stageStatus === 'OFF_STAGE') person.stageStatus = 'REQUESTED_TO_JOIN_STAGE';
  } else takeOff(person);
}

function takeOff(person: LocalPerson) {
  person.stageStatus = 'OFF_STAGE';
  person.muted = true;
}

function decide(what: LocalDecision['do'], person: LocalPerson) {
  if (what !== 'grant') takeOff(person);
  else if (person.stageStatus !== 'ON_STAGE') person.stageStatus = 'ACCEPTED_TO_JOIN_STAGE';
}
