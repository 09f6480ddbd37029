/** What happens only on phones, played with stand-ins that behave as the native sources do. */
import assert from 'node:assert/strict';
import { setTimeout as wait } from 'node:timers/promises';
import type { LocalServer } from '../../server';
import type { PhoneApp } from './app';
import { CAMERA_WIDTH } from './gallery';

/**
 * Also the start of a neighbouring package's path: theService appends -react-native to it.
 */
const MEETINGS = '/node_modules/@cloudflare/realtimekit';

/** The hosted service's client with a mocked connection, but its real handling of the sound. */
async function theService(app: PhoneApp) {
  const Media = app.load(`${MEETINGS}-react-native/lib/commonjs/LocalMediaHandler.js`).default;
  const media = await Media.init();
  // Starts with the microphone off; it goes on when enableAudio is called.
  await media.setupStreams({ audio: false, video: false });
  const line = { on() {}, toArray: () => [] };
  const self = {
    ...line,
    // These wrappers call the methods on media itself, so that they keep their this.
    enableAudio: () => media.enableAudio(),
    disableAudio: async () => media.audioEnabled && media.disableAudio(),
    destructMediaHandler: () => media.destruct(),
    getCurrentDevices: () => media.getCurrentDevices(),
    getSpeakerDevices: () => media.getSpeakerDevices(),
    setDevice: (device: unknown) => media.setSpeakerDevice(device),
    // A getter, because the value changes during a meeting; a plain property would keep the state
    // from the start.
    get audioEnabled() {
      return media.audioEnabled;
    },
  };
  const participants = { ...line, joined: line };
  return { self, participants, stage: line, join: async () => {}, leave: async () => {} };
}

/** Joins a meeting as a screen does. */
async function meet(app: PhoneApp, isAtEar = false) {
  // Replaces the library's init before the client is used. Each call of it builds a new client, so
  // two meetings can be open at once with separate media.
  app.load(`${MEETINGS}/dist/index.cjs.js`).init = () => theService(app);
  const { useMeetingClient } = app.load('/src/platform/meeting/client.native.ts');
  const open = await app.use(() => useMeetingClient({ isAtEar, title: 'Call', text: '' }));
  const { attend, switchMicrophone } = app.load('/src/lib/meeting/attend.ts');
  let leave = () => {};
  // Waits until the meeting is joined; a failure rejects and ends the play.
  const meeting = await new Promise<object>((onJoined, onFailed) => {
    leave = attend(open, 'token', { onJoined, onFailed, onOpen() {}, onEvent() {} });
  });
  return {
    speak: () => switchMicrophone(meeting),
    leave: async () => {
      leave();
      // The function to leave isn't awaited, so this gives the sound time to be released before a
      // play checks it.
      await wait(50);
    },
  };
}

async function record(app: PhoneApp) {
  const microphone = await app.load('/src/platform/recorder.native.ts').openMicrophone();
  await microphone.start();
  // The newest recorder is taken for the one just started, so nothing else may open one in
  // between.
  return { microphone, recorder: [...app.sound.recorders].at(-1)! };
}

/** The timers go on behind other apps for this long in any case. */
const LEAVING_MS = 6_500;

/**
 * A play fails by rejecting. The caller reports that under the play's title and goes on with the
 * next one.
 */
type Play = (app: PhoneApp, server: LocalServer) => Promise<void>;

/**
 * They run in this order in one app, so each must leave its meetings, close its microphone and
 * bring the app back to the front. The one that restarts the app has to stay last: later ones
 * would still be given the old app.
 */
export const PLAYS: Record<string, Play> = {
  async 'a voice message interrupted by a phone call is saved whole'(app) {
    const { microphone, recorder } = await record(app);
    app.sound.interrupt();
    const note = await microphone.stop();
    // The interruption comes before stop, so the note must be the very file of that recorder, and
    // already complete.
    assert(note.uri === recorder.uri && recorder.isComplete, 'its file isn’t closed');
    await microphone.close();
  },

  async 'a recording continues when an earlier player pauses'(app) {
    const { useAudio } = app.load('/src/platform/audio-player.ts');
    const { player } = await app.use(() => useAudio('file:///cache/heard.m4a'));
    player.play();
    player.pause();
    const { microphone, recorder } = await record(app);
    // Leaves time for a delayed effect of the pause, which might silence the new recording.
    await wait(200);
    assert(recorder.isRecording, 'it is silent');
    await microphone.close();
  },

  async 'a phone stays in call mode until its last meeting ends'(app) {
    const { sound } = app;
    const room = await meet(app);
    const { takeMediaFocus } = app.load('/src/lib/media-focus.ts');
    // While the room is open, a request for the focus must be refused.
    assert(!takeMediaFocus({ pause() {} }), 'something else may play');
    const call = await meet(app, true);
    await call.leave();
    // Two meetings were open and one has ended, so call mode must remain for the other. The
    // recording below tests the same with a microphone that closes.
    assert(sound.isInCall && sound.isHeard, 'the end of another one has ended it');
    const { microphone } = await record(app);
    await microphone.close();
    assert(sound.isHeard, 'a voice message has ended it');
    await room.leave();
    assert(!sound.isInCall, 'it is still in a call');
  },

  async 'a call starts on the earpiece, a room on the loudspeaker'(app) {
    for (const isAtEar of [true, false]) {
      const meeting = await meet(app, isAtEar);
      // The route is checked only after the microphone is on, as switching it on can change the
      // route.
      await meeting.speak();
      assert.equal(app.sound.route, isAtEar ? 'earpiece' : 'speaker');
      await meeting.leave();
    }
  },

  async 'photos are returned in the order chosen'(app) {
    const chosen = await app.load('/src/platform/photo-picker.ts').pickPhotos(6);
    // The gallery returns the younger photo first only if the picker asks for the order of
    // selection; otherwise the older one is first and this fails.
    assert.match(chosen[0].uri, /younger/);
  },

  async 'a video filmed upright has an upright shape'(app) {
    const { videoShape } = app.load('/src/platform/video-compressor.native.ts');
    const { width, height } = await videoShape('file:///cache/film.mp4');
    // The metadata says 1920 × 1080 but the thumbnail is 1080 × 1920, so passing the metadata on
    // unchanged would fail here.
    assert(width < height, 'it is landscape');
  },

  async 'the app reconnects when the user returns after a while'(app, server) {
    if (app.bundle.platform === 'ios') return;
    app.leave();
    await wait(5_500);
    assert(!server.world.hub.isOpen('u_sam'), 'the old ones are kept');
    app.comeBack();
    await wait(1000);
    app.leave();
    app.standStill();
    app.sockets.starve();
    await wait(5_500);
    app.comeBack();
    await wait(1000);
    // The connection is tested by its effect: a message written on the server has to show up among
    // the app's texts.
    server.write('c_photo', 'lena', 'The light is perfect');
    await wait(1000);
    assert(
      app.texts.some((text) => text.includes('The light is perfect')),
      'news don’t arrive',
    );
  },

  async 'in the background the app reconnects during a call, but not otherwise'(app, server) {
    if (app.bundle.platform === 'ios') return;
    const { realtimeHold } = app.load('/src/lib/store/index.ts');
    const changeNetwork = async () => {
      server.cutSockets(1012, 'sam');
      await wait(1500);
      return server.world.hub.isOpen('u_sam');
    };
    // The second round shows whether the first has left something behind that keeps the timers
    // running or prevents a new call from doing so.
    for (const round of ['first', 'second']) {
      const call = await meet(app, true);
      realtimeHold.call = true;
      app.leave();
      // Outlasts the time that the timers get in any case, so that from here on only the call can
      // keep them going.
      await wait(LEAVING_MS);
      assert(await changeNetwork(), `the ${round} one has no connection any more`);
      await call.leave();
      realtimeHold.call = false;
      // The same cut must now leave the user offline, since the call has ended and its hold is
      // released.
      assert(!(await changeNetwork()), 'the timers go on without it');
      app.comeBack();
      await wait(500);
    }
  },

  async 'a photo is sent even if Android has closed the app behind the camera, unless the user discarded it'(
    app,
    server,
  ) {
    if (app.bundle.platform === 'ios') return;
    // Reads the widths from the server's chat, so a photo counts only once it has been sent.
    const photos = () =>
      server
        .chat('c_photo')
        .messages.filter(({ kind, sender }) => kind === 'image' && sender === 'u_sam')
        .map(({ media }) => media?.w);
    await app.load('/src/platform/photo-picker.ts').pickPhotos(2); // for another chat
    let phone = app;
    for (const isKept of [false, true]) {
      const before = photos();
      const { choosePhotos } = phone.load('/src/ui/chat/composer/sending/send-photos.ts');
      void choosePhotos('camera', 'c_photo', { isPrivate: false, replyTo: null });
      // The camera must have opened by now, because takePhoto writes into the file of the latest
      // launch.
      await wait(300);
      phone.gallery.takePhoto(isKept);
      // From here on modules must be loaded from the new app, which the next round uses too.
      phone = phone.restart();
      await phone.settle();
      await wait(1000);
      // A discarded photo leaves the list as it was; a kept one adds the width 900, which tells it
      // from the gallery's photos with 1200.
      assert.deepEqual(photos(), isKept ? [...before, CAMERA_WIDTH] : before);
    }
    // The caller stops only the app it created, so the last restarted one is stopped here.
    phone.stop();
  },
};
