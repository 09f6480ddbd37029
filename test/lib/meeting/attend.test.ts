/*
 * Checks how the app enters and leaves a meeting and uses the microphone there, with a fake in
 * place of the hosted service's client. `aClient` builds the fake, `adaptMeeting` turns it into
 * the app's `Meeting`, and `enter` passes that to `attend` and notes each callback in `told`.
 * Steps held open by `held` let a test leave while a join or a microphone request is unfinished.
 */
import { EventEmitter } from 'node:events';
import { attend, switchMicrophone } from '@/lib/meeting/attend';
import type { Meeting, MeetingEvent } from '@/platform/meeting';
import { adaptMeeting } from '@/platform/meeting/hosted';

// Keeps the real client from loading; the tests hand their own to `adaptMeeting`.
jest.mock('@/platform/meeting/client', () => ({}));

/**
 * The hosted service's client, as far as the app uses it. Tests can delay its steps or fail them.
 */
function aClient(
  steps: Partial<Record<'join' | 'leave' | 'enableAudio', () => Promise<void>>> = {},
) {
  const pass = async () => undefined;
  const { join = pass, leave = pass, enableAudio = pass } = steps;
  const person = (id: string) => ({
    id: `peer_${id}`,
    userId: id,
    customParticipantId: `u_${id}`,
    name: id,
    presetName: '',
    audioEnabled: false,
    stageStatus: 'OFF_STAGE',
  });
  // The host has no custom id, so its `uid` must come from `userId`. It also counts as on stage
  // although its status says otherwise.
  const others = [{ ...person('host'), presetName: 'pondo_host', customParticipantId: '' }];
  const self = Object.assign(new EventEmitter(), person('me'), {
    /** Whether the microphone itself is captured. */
    isCaptured: false,
    async enableAudio() {
      // Waits before anything changes, so a test can leave while the permission question is open.
      await enableAudio();
      self.isCaptured = true;
      self.audioEnabled = true;
    },
    async disableAudio() {
      // Muting leaves `isCaptured` alone: the device is still in use until `destructMediaHandler`
      // runs.
      self.audioEnabled = false;
    },
    playAudio: pass,
    async destructMediaHandler() {
      self.isCaptured = false;
    },
  });
  const joined = Object.assign(new EventEmitter(), { toArray: () => others });
  const participants = Object.assign(new EventEmitter(), { joined });
  const stage = Object.assign(new EventEmitter(), {
    status: 'OFF_STAGE',
    getAccessRequests(): never {
      // The test user is a guest, so reading the meeting must give an empty list of requests
      // without failing.
      throw new Error('Only the host may ask');
    },
  });
  return { self, participants, stage, join, leave };
}

type Client = ReturnType<typeof aClient>;
const adapted = (client: Client): Meeting => adaptMeeting(client as never);

function held() {
  let release = () => {};
  // The promise runs its function at once, so `release` is already the real one when it is
  // returned.
  const until = new Promise<void>((done) => (release = done));
  return { until, release };
}

/**
 * `setImmediate` fires after the waiting promise callbacks, so the steps that are ready have run
 * by then.
 */
const later = () => new Promise(setImmediate);

function enter(client: Client) {
  const told: string[] = [];
  const meeting = adapted(client);
  // Joining starts right away, and the returned function leaves the meeting at any stage.
  const end = attend(async () => meeting, 'token', {
    onOpen: () => told.push('open'),
    onJoined: () => told.push('joined'),
    onFailed: () => told.push('failed'),
    onEvent: ({ type }) => told.push(type),
  });
  return { told, end, meeting };
}

test('a microphone that opens after leaving is released', async () => {
  const permission = held();
  const client = aClient({ enableAudio: () => permission.until });
  const { end, meeting } = enter(client);
  await later();
  // Not awaited yet, because it can't finish before `permission` is released.
  const switched = switchMicrophone(meeting);
  end();
  await later();
  // The client now starts capturing although the user has left, so the device has to be released
  // after this point as well.
  permission.release();
  await switched;
  expect(client.self).toMatchObject({ isCaptured: false, audioEnabled: false });
});

test('a user who leaves while joining doesn’t enter the meeting and gets no more events', async () => {
  const joining = held();
  const leave = jest.fn(async () => undefined);
  const client = aClient({ join: () => joining.until, leave });
  const { told, end } = enter(client);
  await later();
  end();
  // The join completes after the user has left, which would put them in the meeting, so leaving
  // must be repeated.
  joining.release();
  await later();
  // `told` must still hold only `open`: neither the late join nor this event may reach the app.
  client.self.emit('roomLeft', { state: 'failed' });
  expect(told).toEqual(['open']);
  expect(leave).toHaveBeenCalledTimes(2); // the first call came before the join
});

test('the microphone is released even if leaving fails; a failed join is reported', async () => {
  const fail = async () => {
    throw new Error('No connection');
  };
  const speaker = aClient({ leave: fail });
  const { end, meeting } = enter(speaker);
  await later();
  await switchMicrophone(meeting);
  // Shows that the device was in use, without which the check after leaving would prove nothing.
  expect(speaker.self.isCaptured).toBe(true);
  end();
  await later();
  expect(speaker.self.isCaptured).toBe(false);

  const { told } = enter(aClient({ join: fail }));
  await later();
  expect(told).toEqual(['open', 'failed']);
});

test('a second meeting switches off the microphone in the first', async () => {
  const [room, call] = [aClient(), aClient()];
  const first = enter(room);
  await later();
  await switchMicrophone(first.meeting);
  const second = enter(call);
  await later();
  // The room's microphone is muted although nobody has left the room.
  expect(room.self.audioEnabled).toBe(false);
  first.end();
  second.end();
});

test('the hosted service’s state and events are translated for the app', async () => {
  const client = aClient();
  const meeting = adapted(client);
  expect(meeting.read()).toMatchObject({
    participants: [
      { rtkId: 'me', uid: 'u_me', onStage: false, muted: true, host: false },
      { rtkId: 'host', uid: 'host', onStage: true, host: true },
    ],
    stageRequests: [],
  });
  const events: MeetingEvent[] = [];
  meeting.follow((event) => events.push(event));
  // The client names the speaker by peer id, while the app's `rtkId` is the user id, so
  // `peer_host` becomes `host`.
  client.participants.emit('activeSpeaker', { peerId: 'peer_host' });
  await meeting.enableAudio();
  // This mutes the microphone but isn't passed on as `roomLeft`, because the meeting isn't over.
  client.self.emit('roomLeft', { state: 'disconnected' }); // it reconnects by itself
  await later();
  expect(client.self.audioEnabled).toBe(false);
  // An aborted playback doesn't mean that the browser blocks sound; only `NotAllowedError` does.
  client.self.emit('autoplayError', new DOMException('', 'AbortError'));
  expect(meeting.read().isSilenced).toBe(false);
  client.self.emit('autoplayError', new DOMException('', 'NotAllowedError'));
  expect(meeting.read().isSilenced).toBe(true);
  await meeting.playSound();
  expect(meeting.read().isSilenced).toBe(false);
  // `failed` counts as a lost connection and `ended` as a normal end, which `isLost` tells apart.
  client.self.emit('roomLeft', { state: 'failed' });
  client.self.emit('roomLeft', { state: 'ended' });
  // The client reports no error when permission is refused, so the adapter must notice that the
  // audio is still off and reject.
  client.self.enableAudio = async () => undefined; // the user doesn't allow it
  await expect(meeting.enableAudio()).rejects.toThrow();
  expect(events).toEqual([
    { type: 'activeSpeaker', rtkId: 'host' },
    { type: 'changed' },
    { type: 'changed' },
    { type: 'changed' },
    { type: 'roomLeft', isLost: true },
    { type: 'roomLeft', isLost: false },
  ]);
});
