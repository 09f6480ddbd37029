import type RealtimeKitClient from '@cloudflare/realtimekit';
import type { Meeting, MeetingEvent, MeetingState, RoomParticipant } from '.';
import { MicrophoneRefused } from './microphone-refused';

const HOST = 'pondo_host';

type Person = Pick<
  RealtimeKitClient['self'],
  'userId' | 'name' | 'audioEnabled' | 'stageStatus'
> & { customParticipantId?: string; presetName?: string };

function participant(person: Person): RoomParticipant {
  const host = person.presetName === HOST;
  return {
    rtkId: person.userId,
    uid: person.customParticipantId || person.userId,
    name: person.name,
    onStage: host || person.stageStatus === 'ON_STAGE',
    muted: !person.audioEnabled,
    host,
  };
}

/**
 * States that end the meeting for the user against their will. After "disconnected", the service
 * reconnects by itself.
 */
const THROWN_OUT = new Map([
  ['failed', { isLost: true }],
  ['kicked', { isLost: false }],
  ['ended', { isLost: false }],
  ['rejected', { isLost: false }],
]);

/** Wraps the hosted service's client as a `Meeting`. */
export function adaptMeeting(client: RealtimeKitClient | undefined): Meeting {
  if (!client) throw new Error('The audio service gave no meeting');
  const { self, participants, stage } = client;
  const { joined } = participants;
  let tell: (event: MeetingEvent) => void = () => undefined;
  const changed = () => tell({ type: 'changed' });
  let isSilenced = false;

  const stageRequests = (): MeetingState['stageRequests'] => {
    try {
      return stage.getAccessRequests()?.stageRequests ?? [];
    } catch {
      return []; // only the host may ask
    }
  };
  const personOf = (peerId: string): string =>
    [self, ...joined.toArray()].find(({ id }) => id === peerId)?.userId ?? peerId;

  return {
    read: () => ({
      participants: [self, ...joined.toArray()].map(participant),
      stageRequests: stageRequests(),
      stageStatus: stage.status ?? 'OFF_STAGE',
      audioEnabled: self.audioEnabled,
      isSilenced,
    }),
    follow(listener) {
      tell = listener;
      joined.on('participantJoined', () => tell({ type: 'participantJoined' }));
      joined.on('participantLeft', () => tell({ type: 'participantLeft' }));
      joined.on('audioUpdate', changed);
      joined.on('stageStatusUpdate', changed);
      stage.on('stageStatusUpdate', changed);
      stage.on('stageAccessRequestUpdate', changed);
      stage.on('newStageRequest', changed);
      stage.on('stageRequestApproved', () => tell({ type: 'stageRequestApproved' }));
      stage.on('stageRequestRejected', () => tell({ type: 'stageRequestRejected' }));
      participants.on('activeSpeaker', ({ peerId }) =>
        tell({ type: 'activeSpeaker', rtkId: personOf(peerId) }),
      );
      self.on('audioUpdate', changed);
      self.on('autoplayError', ({ name }) => {
        if (name !== 'NotAllowedError') return; // one play attempt has only replaced another
        isSilenced = true;
        changed();
      });
      self.on('roomLeft', ({ state }) => {
        // Mutes the user: others would suddenly hear them again after the reconnect.
        if (state === 'disconnected') void self.disableAudio().then(changed, changed);
        const end = THROWN_OUT.get(state);
        if (end) tell({ type: 'roomLeft', ...end });
      });
    },
    join: () => client.join(),
    async leave() {
      tell = () => undefined;
      // Each step on its own: the service leaves only what was joined, and may fail offline.
      const releases = [
        () => self.disableAudio(),
        () => client.leave(),
        () => self.destructMediaHandler(),
      ];
      for (const release of releases) {
        try {
          await release();
        } catch {
          // go on with the next step
        }
      }
    },
    async enableAudio() {
      await self.enableAudio();
      if (!self.audioEnabled) throw new MicrophoneRefused(); // the service reports no error
    },
    disableAudio: () => self.disableAudio(),
    async playSound() {
      isSilenced = false; // the browser reports it again if it still blocks sound
      changed();
      await self.playAudio();
    },
    joinStage: () => stage.join(),
    leaveStage: () => stage.leave(),
    requestAccess: () => stage.requestAccess(),
    cancelRequestAccess: () => stage.cancelRequestAccess(),
    grantAccess: (ids) => stage.grantAccess(ids),
    denyAccess: (ids) => stage.denyAccess(ids),
    kick: async (ids) => {
      await stage.kick(ids);
    },
  };
}
