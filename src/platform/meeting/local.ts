/*
 * Keeps the meeting as the server's latest list of people, plus this device's own microphone.
 * Actions go out as JSON and leave the list alone; it changes when the server sends a new one,
 * which `receive` turns into events. `follow` has to come before `join`, or the first events reach
 * the empty listener.
 */
import type { Meeting, MeetingEvent } from '.';
import { type Microphone, openMicrophone } from '../recorder';
import type { LocalDecision, LocalDeed, LocalNews, LocalPerson } from './local-frames';
import { MicrophoneRefused } from './microphone-refused';

const LISTEN_MS = 300;
/** In decibels, where 0 is the loudest. Anything louder than this counts as speech. */
const QUIET = -45;

/**
 * A meeting on the local server, which replaces the hosted service during development. It shares
 * who is present, on stage and speaking, and opens the real microphone, but sends no sound.
 */
export async function openLocalMeeting(address: string): Promise<Meeting> {
  let tell: (event: MeetingEvent) => void = () => undefined;
  let socket: WebSocket | undefined;
  let people: LocalPerson[] = [];
  let me: LocalPerson | undefined;
  let microphone: Microphone | null = null;
  let listening: ReturnType<typeof setInterval> | undefined;
  let isSilenced = typeof document !== 'undefined' && !navigator.userActivation.hasBeenActive;

  // Without a socket, the wish is dropped silently. Being async, it turns a throwing `send` into a
  // rejection.
  const send = async (wish: LocalDeed | LocalDecision) => socket?.send(JSON.stringify(wish));

  function receive(news: LocalNews) {
    if (news.type !== 'people') return tell(news);
    const before = new Set(people.map(({ rtkId }) => rtkId));
    const now = new Set(news.people.map(({ rtkId }) => rtkId));
    // Read before `me` is replaced: the first list reports only a change, not everyone present as
    // newly joined. Later, going from a, b to a, c, d reports one join and one leave.
    const wasIn = me !== undefined;
    if (news.answer) tell({ type: news.answer }); // first, like the hosted service
    people = news.people;
    me = people.find(({ rtkId }) => rtkId === news.you);
    tell({ type: 'changed' });
    if (!wasIn) return undefined;
    if ([...now].some((id) => !before.has(id))) tell({ type: 'participantJoined' });
    if ([...before].some((id) => !now.has(id))) tell({ type: 'participantLeft' });
    return undefined;
  }

  async function release() {
    clearInterval(listening);
    // Cleared before the wait, so that a second call meanwhile finds nothing to close.
    const open = microphone;
    microphone = null;
    await open?.close();
  }

  async function enableAudio() {
    if (microphone) return;
    const opened = await openMicrophone();
    if (!opened) throw new MicrophoneRefused();
    microphone = opened;
    listening = setInterval(() => {
      // A missing level counts as silence. With -40 the server is told, with exactly -45 it isn't.
      if ((opened.sample().decibels ?? -Infinity) > QUIET) void send({ do: 'speak' });
    }, LISTEN_MS);
    await send({ do: 'unmute' });
  }

  async function disableAudio() {
    // The microphone closes first, so it is off even if the message can't be sent.
    await release();
    await send({ do: 'mute' });
  }

  return {
    read: () => ({
      participants: (me ? [me, ...people.filter((person) => person !== me)] : []).map(
        ({ stageStatus, ...person }) => ({
          ...person,
          onStage: person.host || stageStatus === 'ON_STAGE',
        }),
      ),
      stageRequests: people
        .filter(({ stageStatus }) => stageStatus === 'REQUESTED_TO_JOIN_STAGE')
        .map(({ rtkId, name }) => ({ userId: rtkId, displayName: name })),
      stageStatus: me?.stageStatus ?? 'OFF_STAGE',
      audioEnabled: microphone !== null,
      isSilenced,
    }),
    follow(listener) {
      tell = listener;
    },
    join: () =>
      new Promise((resolve, reject) => {
        const line = new WebSocket(address);
        socket = line;
        line.onmessage = ({ data }) => {
          receive(JSON.parse(String(data)) as LocalNews);
          // Joined only once a message has been applied, so `read` already has the people. Later
          // calls change nothing.
          resolve();
        };
        line.onerror = () => undefined; // `onclose` follows and handles it
        line.onclose = () => {
          // Without effect once `join` has resolved; the event then reports the loss, after the
          // microphone has closed.
          reject(new Error('The meeting can’t be reached'));
          void release().then(() => tell({ type: 'roomLeft', isLost: true }));
        };
      }),
    async leave() {
      // Comes before closing the socket, so that `onclose` doesn't report the user's own leaving
      // as a lost connection.
      tell = () => undefined;
      socket?.close();
      await release();
    },
    enableAudio,
    disableAudio,
    async playSound() {
      isSilenced = false;
      tell({ type: 'changed' });
    },
    async joinStage() {
      // Before the first list `me` is undefined, which is refused too.
      if (!me?.host && me?.stageStatus !== 'ACCEPTED_TO_JOIN_STAGE') {
        throw new Error('[ERR1901]: {Stage} Not allowed to speak');
      }
      await send({ do: 'joinStage' });
    },
    async leaveStage() {
      await release();
      await send({ do: 'leaveStage' });
    },
    requestAccess: () => send({ do: 'raiseHand' }),
    cancelRequestAccess: () => send({ do: 'lowerHand' }),
    grantAccess: (ids) => send({ do: 'grant', ids }),
    denyAccess: (ids) => send({ do: 'deny', ids }),
    kick: (ids) => send({ do: 'kick', ids }),
  };
}
